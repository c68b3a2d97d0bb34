import { type ModuleId, moduleIds } from '../../src/catalog/modules.ts'

export { moduleIds }

/** Modules of the pharmaceutical edition and of other countries' law. */
const special: ModuleId[] = [
  'INCIDENT_OSHA',
  'LITERATURE_SCAN',
  'PANDEMY_DASHBOARD',
  'PHARMA',
  'PHARMACOVIGILANCE',
]

export const defaultModuleIds = moduleIds.filter((id) => !special.includes(id))
