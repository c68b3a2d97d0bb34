import type { TulanRecord } from './types'

/** By record id, while a change is being saved. */
const states = new Map<string, object>()

/**
 * Saves a change of a record, naming what the screen had before it. A device that keeps the change for later needs
 * that: what it has stored itself may be newer than the open page.
 *
 * @example await changedFrom(answer.stored, () => entityService.update(address, answer.item))
 */
export async function changedFrom<Result>(before: TulanRecord, save: () => Promise<Result>): Promise<Result> {
  const id = before._id ?? ''
  states.set(id, before)
  try {
    return await save()
  } finally {
    states.delete(id)
  }
}

export const stateBefore = (id: string): object | undefined => states.get(id)
