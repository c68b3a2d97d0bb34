export type { ChosenJob } from './job/subcontractorJob'
