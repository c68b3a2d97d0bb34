/*
 * Builds the columns for importing actions from a spreadsheet. Nine fixed columns come first, then
 * those of the scoring method, then the places that the tenant's modules allow. The modules are
 * looked up through `viewer()` on each call, so the result follows the current user; without one,
 * the columns and states that depend on a module are left out.
 */
import { viewer } from '@/core/session/viewer'
import {
  type ExcelImportField,
  labelledValues,
  type ValueMapping,
} from '@/framework/imports/excelImportField'
import type { ScoringMethod } from '../scoring/riskScoring'
import { scoreImportFields } from '../scoring/scoreImport'

const description = 'IMPORT.EXCEL_VALUEMAPPING_DESC'

/**
 * `Open` gives the key `PREVENTIVE.IMPORT.STATE_OPEN`, used as both name and value, while `id`
 * keeps its spelling. `hidden` is left out entirely unless it is set.
 */
export function stateMapping(id: string, hidden?: true): ValueMapping {
  const key = `PREVENTIVE.IMPORT.STATE_${id.toUpperCase()}`
  return { id, name: key, value: key, ...(hidden && { hidden }) }
}

/** The columns that only tenants with these modules have. */
export const placeFields = (): ExcelImportField[] => [
  ...(viewer()?.isModuleEnabled('LOCATION')
    ? [{ fieldName: 'location', name: 'LOCATION.NAME', disabled: true }]
    : []),
  ...(viewer()?.isModuleEnabled('ZONE') ? [{ fieldName: 'zone', name: 'ZONE.IMPORT', disabled: true }] : []),
]

/**
 * The score columns are switched off here whatever `scoreImportFields` says, and those with value
 * mappings get the explaining description. Without a method they add nothing.
 */
export const preventiveImportFields = (method: ScoringMethod | undefined): ExcelImportField[] => [
  { fieldName: 'name', name: 'FORMS.NAME', disabled: false },
  { fieldName: 'description', name: 'IMPORT.DESCRIPTION', disabled: false },
  {
    fieldName: 'cpaType',
    name: 'PREVENTIVE.CORRECTIVE',
    description,
    disabled: true,
    valueMappings: labelledValues('PREVENTIVE.TYPES', ['CORRECTIVE', 'PREVENTIVE']),
  },
  { fieldName: 'department', name: 'DEPARTMENT.NAME', disabled: false },
  { fieldName: 'assignee', name: 'FORMS.ASSIGNEE', disabled: false },
  { fieldName: 'supervisor', name: 'FORMS.SUPERVISOR', disabled: true },
  { fieldName: 'dueDate', name: 'PREVENTIVE.IMPORT.DUE_DATE', disabled: false },
  {
    fieldName: 'state',
    name: 'IMPORT.STATUS',
    description,
    disabled: true,
    valueMappings: [
      stateMapping('Open'),
      stateMapping('Completed'),
      ...(viewer()?.isModuleEnabled('PREVENTIVE_APPROVAL')
        ? [stateMapping('Canceled', true), stateMapping('Suspended')]
        : []),
    ],
  },
  { fieldName: 'findingDate', name: 'FORMS.FINDING_DATE', disabled: true },
  ...scoreImportFields(method, {
    severity: 'FORMS.SEVERITY',
    probability: 'FORMS.PROBABILITY',
    frequency: 'FORMS.FREQUENCY',
  }).map((field) => ({ ...field, ...(field.valueMappings && { description }), disabled: true })),
  ...placeFields(),
]
