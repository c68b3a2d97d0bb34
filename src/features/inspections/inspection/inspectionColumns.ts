/*
 * Defines the columns of an inspection list and the ways to start a new inspection. The columns
 * name a shared renderer or bring a small function of their own where an empty or phone-sized cell
 * needs other content. Starting an inspection turns the given fields into JSON for a route
 * parameter, which newInspection parses again when the form opens.
 */
import { deviceDetectorService } from '@/core/deviceDetector'
import { type Column, column, createButton, go, type HeaderButton, t } from '@/framework/listScreen'
import { status } from '@/framework/renderers/markup'
import { type Cell, rendererService, type RenderType } from '@/framework/renderers/rendererService'
import type { Inspection } from './inspection'

/** A phone's card has no title for it, and names what is still to be done. */
function completion(completed: boolean | undefined, type: RenderType): Cell {
  // Only what a phone displays differs. Other render types get the BOOLEAN result on every device,
  // so they don't depend on the screen.
  if (type !== 'display' || !deviceDetectorService.isPhone)
    return rendererService.Renderer('BOOLEAN')(completed, type)
  return completed ? '' : status('warning', t('INSPECTION.UNFINISHED'))
}

export function inspectionColumns({
  hideInspectedEntity = false,
  withinCompany = false,
} = {}): Column<Inspection>[] {
  // The percentage column calls this itself, so that a score of 0 or none leaves the cell empty,
  // while 85 is rendered as an integer.
  const integer = rendererService.Renderer('INTEGER')
  const inspected = { module: 'CHECKLIST_EXTENDED', when: () => !hideInspectedEntity } as const
  return [
    column('FORMS.REFERENCE', 'uniqueName', (value?: string) => value ?? '', { card: 'start' }),
    column('INSPECTION.NAME_OF', 'name', 'INSPECTION', { card: 'title' }),
    column(
      'INSPECTION.PERCENTAGE',
      'percentageScore',
      (value: number | undefined, type) => (value ? integer(value, type) : ''),
      { numeric: true },
    ),
    column('INSPECTION.COMPLETION_STATUS', 'completed', completion, { card: 'start' }),
    column('INSPECTION.SPEC', 'specRef', 'ENTITY_RELATION', { card: 'text' }),
    column('INSPECTION.INSPECTED_ENTITY_TYPE', 'inspectedEntityRef', 'CLASS_NAME', inspected),
    column('INSPECTION.INSPECTED_ENTITY', 'inspectedEntityRef', 'ENTITY_RELATION', inspected),
    column('COMPANY.LABEL', 'companyRef', 'ENTITY_RELATION', { card: 'text', when: () => !withinCompany }),
    column('LOCATION.NAME', 'locationRef', 'ENTITY_RELATION', { module: 'LOCATION' }),
    column('CREATED_BY', 'createdByRef', 'ENTITY_RELATION'),
    column('CREATION_DATE', 'creationDate', 'SORTDAY', { card: 'end', order: 'desc' }),
  ]
}

/** Opens the form of a new inspection that has these fields, in the company that they name. */
export function addNewInspection(template?: Inspection): Promise<boolean> {
  // The inspection's own company goes before that of the inspected entity. With neither, companyId
  // is left out of the parameters altogether.
  const companyId = (template?.companyRef ?? template?.inspectedEntityRef?.companyRef)?._id
  return go('company.inspection-new', {
    inspectionTemplate: template ? JSON.stringify(template) : null,
    ...(companyId && { companyId }),
  })
}

export const newInspectionButton = (template?: Inspection): HeaderButton =>
  createButton({
    label: 'INSPECTION.ACTIONS.NEW',
    permission: 'INSPECTION_CREATE',
    // The arrow passes on the template alone: an argument given to the click handler would
    // otherwise be taken for one.
    click: () => addNewInspection(template),
  })
