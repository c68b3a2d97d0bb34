import { isRecord } from '@/core/http/calls'

/** ".Incident" is short for the full name of a class. */
const nameOf = (className: unknown) => String(className).split('.').at(-1)

/** The client's own flags, and what the server sets. It may give another state, and colleagues go on with a record. */
const notCompared = /^(_(?!id$|class$).*|creationDate|createdByRef|state)$/

const isEmpty = (value: unknown) => !value || (Array.isArray(value) && !value.length)

/** True for what the server has made of a value: it completes records, and leaves out what is empty. */
export function isMadeOf(stored: unknown, sent: unknown): boolean {
  if (sent == null) return true
  if (isEmpty(sent)) return isEmpty(stored)
  if (Array.isArray(sent))
    return (
      Array.isArray(stored) &&
      stored.length === sent.length &&
      sent.every((entry, index) => isMadeOf(stored[index], entry))
    )
  if (!isRecord(sent)) return stored === sent
  // Of another record, such as its owner, only a reference may be kept.
  if (sent._id) return isRecord(stored) && stored._id === sent._id
  return Object.entries(sent).every(([name, value]) => {
    if (notCompared.test(name)) return true
    const own = isRecord(stored) ? stored[name] : undefined
    return name === '_class' ? !own || nameOf(own) === nameOf(value) : isMadeOf(own, value)
  })
}
