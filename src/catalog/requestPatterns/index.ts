import { cooperation } from './areas/cooperation'
import { health } from './areas/health'
import { incidents } from './areas/incidents'
import { inspections } from './areas/inspections'
import { metrics } from './areas/metrics'
import { organisation } from './areas/organisation'
import { people } from './areas/people'
import { pharmacovigilance } from './areas/pharmacovigilance'
import { risks } from './areas/risks'
import { subcontractors } from './areas/subcontractors'
import { system } from './areas/system'
import { training } from './areas/training'

/** Name and pattern of every call that has texts or an overlay of its own. No request may match two. */
export const requestPatterns = [
  cooperation,
  health,
  incidents,
  inspections,
  metrics,
  organisation,
  people,
  pharmacovigilance,
  risks,
  subcontractors,
  system,
  training,
].flatMap((area) => Object.entries(area))
