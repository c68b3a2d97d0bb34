import type { RestCall } from '@/core/http/types'
import type { UploadCall } from '@/core/uploads/myupload'
import type { TulanRecord } from './types'

/** A request that belongs to a save. One that changes a stored record says what that was `before`. */
export type FollowUp = UploadCall | (RestCall & { before?: TulanRecord })

interface Save {
  record: TulanRecord
  /** The change of a stored record: it is sent only once the newest state has been read. */
  change?(): FollowUp[]
  /** What is sent after the record, as far as that is known before. */
  followUps(): FollowUp[]
  /** Settles when what goes on in the background has ended, too. */
  rest?(): Promise<unknown>
}

export interface RunningSave extends Save {
  ended: Promise<unknown>
}

const running = new Set<RunningSave>()

/**
 * Saves a record, naming what is sent after it. A phone may close the page in between: the device keeps all of it from
 * the start, and later sends what is missing.
 *
 * @example await withFollowUps({ record, followUps: () => uploads.toSend(record) }, sendBoth)
 */
export function withFollowUps<Result>(save: Save, run: () => Promise<Result>): Promise<Result> {
  const own: RunningSave = { ...save, ended: Promise.resolve() }
  running.add(own)
  const result = run().finally(() => running.delete(own))
  own.ended = result.then(save.rest, () => {})
  return result
}

export const savesOf = (id: string): RunningSave[] => [...running].filter(({ record }) => record._id === id)
