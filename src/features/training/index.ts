export { sessionColumns, sessionSheetButton } from './training/sessionList'
export type { TrainingSession } from './training/trainingSession'
