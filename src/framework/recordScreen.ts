/**
 * The one import that a record page begins with.
 *
 * @example
 * import { type RecordScreenProps, useEntityDetail } from '@/framework/recordScreen'
 */
export * from './anyScreen'
export type { RecordScreenProps } from './records/entityDetail'
export { useHostRecord } from './records/hostRecord'
export { attempt } from '@/ui/attempt'
export { storeChanges } from './records/lifeCycle/newest'
export { useEntityDetail } from './records/useEntityDetail'
export { useSaveHold } from './records/useSaveHold'
export { anotherStep } from './states/anotherStep'
