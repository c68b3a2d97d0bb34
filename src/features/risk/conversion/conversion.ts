import { type Column, column } from '@/framework/table/columns'
import { operationsOf, type Risk, riskState } from '../risk/risk'
import { rendererService } from '@/framework/renderers/rendererService'

/** The kinds of records that the server looks for under the names of an assessment's sections. */
export const sectionMappingConfig = ['ZONE', 'OPERATION', 'MACHINERY', 'LOCATION', 'TAG']

/** What else the server puts into it goes back unchanged. */
export interface Conversion {
  risks?: Risk[]
  excludedRisks?: Risk[]
}

/** The selected rows go to the top of the target, the one selected last first. */
export function moveRows<Row>(source: readonly Row[], target: readonly Row[], selected: readonly Row[]) {
  const present = new Set(source)
  const moving = new Set(selected.filter((row) => present.has(row)))
  return {
    source: source.filter((row) => !moving.has(row)),
    target: [...[...moving].toReversed(), ...target],
  }
}

const links = rendererService.Renderer('ENTITY_RELATION')

/** A column of references is there only when one of the risks that were proposed for adding fills it. */
export function proposalColumns(proposed: readonly Risk[], list: keyof Conversion): Column<Risk>[] {
  const isFilled = (field: keyof Risk) => proposed.some((risk) => [risk[field] ?? []].flat().length > 0)
  const fixed = { sortable: false } as const
  const named = list === 'risks' ? {} : fixed
  const references = (title: string, field: keyof Risk & string, isShown = isFilled(field)) =>
    isShown ? [column<Risk>(title, field, 'ENTITY_RELATION', fixed)] : []
  const operations = column<Risk>(
    'RISK.CONVERSION.OPERATION',
    'operationReferences',
    (_references, type, risk) => links(operationsOf(risk), type),
    fixed,
  )
  return [
    column('RISK.CONVERSION.NAME', 'name', 'STRING', { ...named, card: 'title' }),
    column('RISK.CONVERSION.DEFINITION', 'definition', 'STRING', named),
    column('RISK.CONVERSION.CONTROL', 'controlMeasures', 'STRING', fixed),
    column('RISK.CONVERSION.STATE', 'state', riskState, fixed),
    column('RISK.CONVERSION.HARM', 'potentialHarm', 'STRING', { ...fixed, card: 'text' }),
    ...references('RISK.CONVERSION.PREVENTIVE', 'riskResolverRefs'),
    ...references('RISK.CONVERSION.RELATION', 'stemmingEntityRefs'),
    ...(isFilled('operationReferences') ? [operations] : []),
    ...references('RISK.CONVERSION.ZONE', 'zoneRefs', list === 'risks' || isFilled('zoneRefs')),
    ...references('RISK.CONVERSION.LOCATION', 'locationRef'),
    ...references('RISK.CONVERSION.TAG', 'tags'),
  ]
}
