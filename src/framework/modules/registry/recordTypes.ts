/*
 * Joins the record types of all subjects into one flat list, in the order of the spreads. Nothing
 * is merged here: a class in two lists would stand twice, and the neighbouring test refuses that,
 * as it does an `itemOf` without its class.
 */
import type { RecordType } from './recordType'
import { cooperation } from './types/cooperation'
import { health } from './types/health'
import { incidents } from './types/incidents'
import { inspections } from './types/inspections'
import { metrics } from './types/metrics'
import { organisation } from './types/organisation'
import { people } from './types/people'
import { pharmacovigilance } from './types/pharmacovigilance'
import { risks } from './types/risks'
import { subcontractors } from './types/subcontractors'
import { system } from './types/system'
import { training } from './types/training'

export const recordTypes: RecordType[] = [
  ...organisation,
  ...people,
  ...incidents,
  ...risks,
  ...inspections,
  ...health,
  ...training,
  ...subcontractors,
  ...cooperation,
  ...metrics,
  ...pharmacovigilance,
  ...system,
]
