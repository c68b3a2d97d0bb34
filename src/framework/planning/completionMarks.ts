import type { CompletionState } from './planningTableService'

/** Each state has a shape of its own, for print and for those who don't tell the colours apart. */
export const completionMarks: Record<CompletionState, { icon: string; color: string }> = {
  Completed: { icon: 'fa-circle-check', color: 'success' },
  Late: { icon: 'fa-triangle-exclamation', color: 'danger' },
  Planned: { icon: 'far fa-clock', color: 'warning' },
}
