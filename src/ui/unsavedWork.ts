import { onScopeDispose } from 'vue'

/** Keys of texts. */
export interface LeaveQuestion {
  title: string
  message: string
  /** The button that leaves. */
  leave: string
}

interface WorkOptions {
  question?: LeaveQuestion
  /** Whoever leaves meanwhile waits for the answer, and is asked only if something is unsaved after it. */
  isSaving?(): boolean
  /** For fields that are stored as soon as they are left: does so now, as the browser's Back button leaves no field. */
  save?(): void
}

interface Work extends WorkOptions {
  isUnsaved(): boolean
}

/** Of the open page and its dialogs. The router asks about it. */
export const works = new Set<Work>()

/**
 * Asks before the user leaves the page while `isUnsaved` returns true.
 *
 * @example
 * useUnsavedWork(() => chosenFiles.length > 0)
 */
export function useUnsavedWork(isUnsaved: () => boolean, options: WorkOptions = {}): void {
  const work = { isUnsaved, ...options }
  works.add(work)
  onScopeDispose(() => works.delete(work))
}
