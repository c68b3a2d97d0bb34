import { isRecord } from '@/core/http/calls'
import { isSameContent, mergeRecord } from '@/core/records/mergeRecord'
import { baseOf } from '@/framework/records/lifeCycle/keptEdit'
import type { FilledForm } from '../tree/form'

/** Each answer by itself: the whole tree would be one field, which is another after any correction. */
const answersOf = (value: unknown, path = ''): [path: string, answer: unknown][] =>
  isRecord(value) || Array.isArray(value)
    ? Object.entries(value).flatMap(([name, inner]) =>
        answersOf(inner, `${path}${String(Object(inner).code ?? name)}.`),
      )
    : [[path, value]]

/** Whether the server has what was sent without an answer, a part of which others may have changed since. */
export function hasArrived(known: FilledForm, sent: FilledForm, newest: FilledForm): boolean {
  if (isSameContent(mergeRecord(known, sent, newest).record, newest)) return true
  const [before, edited, now] = [known, sent, newest].map((form) => Object.fromEntries(answersOf(form)))
  return baseOf(now!, { before: before!, sent: [edited!] }) === edited
}
