import { cooperation } from './areas/cooperation.ts'
import { health } from './areas/health.ts'
import { incidents } from './areas/incidents.ts'
import { inspections } from './areas/inspections.ts'
import { metrics } from './areas/metrics.ts'
import { organisation } from './areas/organisation.ts'
import { people } from './areas/people.ts'
import { pharmacovigilance } from './areas/pharmacovigilance.ts'
import { risks } from './areas/risks.ts'
import { subcontractors } from './areas/subcontractors.ts'
import { system } from './areas/system.ts'
import { training } from './areas/training.ts'

/** Every record class of the server that has an address, rights and interfaces. */
export const recordTypes = [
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

/** The full name of a record class, such as "com.halvestor.tulan.model.company.Zone". */
export type RecordClass = `com.halvestor.tulan.${(typeof recordTypes)[number]['class']}`
