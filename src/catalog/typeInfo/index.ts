/*
 * Merges the tables of the areas into one base table of entries and aliases.
 */
import { health } from './areas/health'
import { organisation } from './areas/organisation'
import { people } from './areas/people'
import { pharmacovigilance } from './areas/pharmacovigilance'
import { system } from './areas/system'
import type { TypeInfoTable } from './typeInfoEntry'

/**
 * Order counts: when two areas hold the same key, the later one replaces the whole entry.
 */
const areas = [health, organisation, people, pharmacovigilance, system]

/** How the records that no feature declares are shown. */
export const typeInfoBaseTable: TypeInfoTable = {
  valueMap: Object.assign({}, ...areas.map((area) => area.valueMap)),
  keyMap: Object.assign({}, ...areas.map((area) => area.keyMap)),
}
