import { toRaw } from 'vue'
import { isRecord } from '@/core/http/calls'

const answers = new WeakMap<object, object>()

/** Remembers what the server has said of a record: pages complete it before their forms get it. */
export function keepAnswer<Kind>(record: Kind): Kind {
  if (isRecord(record) && !answers.has(record)) answers.set(record, structuredClone(record))
  return record
}

/** The record as the server has given it, where that is known. */
export const answerOf = (record: object): object => answers.get(toRaw(record)) ?? record

/** For a copy of a record that the server has given. */
export function withAnswerOf<Kind extends object>(record: object, copy: Kind): Kind {
  const answer = answers.get(toRaw(record))
  if (answer) answers.set(copy, answer)
  return copy
}
