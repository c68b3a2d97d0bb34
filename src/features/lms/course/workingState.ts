import { reactive, toRaw } from 'vue'

/** What the editors and the player keep about a section or an item while it is open. It is never sent. */
export interface LmsWorkingState {
  /** Its row is folded. */
  collapsed?: boolean
  /** What the author has typed for the pages of a PDF, counted from 1. */
  pdfSelectionMode?: 'full' | 'indices' | 'ranges'
  pdfPageIndicesText?: string
  pdfPageRangesText?: string
  pdfPageSelectionInvalid?: boolean
  pdfPageCountProbeInProgress?: boolean
  /** The document that a group had before its present one. */
  formerPdfId?: string
  videoSegmentMode?: 'full' | 'segment'
  attendanceCheckOptedOut?: boolean
}

const states = new WeakMap<object, LmsWorkingState>()

/** Beside the record, so that neither saving nor comparing it meets these. A copy of the record starts anew. */
export function workingStateOf(record: object): LmsWorkingState {
  const key = toRaw(record)
  let state = states.get(key)
  if (!state) states.set(key, (state = reactive({})))
  return state
}
