// Types only: a page that names a right or a class loads none of the tables. An id that they refuse is missing in its
// table: add it there, and never cast to them.
export type { RecordAddress } from './addresses'
export type { ModuleCondition, RightCondition } from './conditions'
export type { ModuleId } from './modules'
export type { RecordClass } from './recordTypes'
export type { RightId } from './rights'
