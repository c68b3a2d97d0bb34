import type { InjectionKey } from 'vue'
import type { TulanRecord } from '@/core/records/types'

/** What a wizard is to a record screen in its current step. */
export interface RecordStep {
  /** The wizard saves the record; the screen shows no buttons of its own. */
  readonly savesRecord: boolean
  /** Returns the function that takes the save out again. */
  register(save: () => Promise<TulanRecord>): () => void
}

export const recordStepKey: InjectionKey<RecordStep> = Symbol('record step')
