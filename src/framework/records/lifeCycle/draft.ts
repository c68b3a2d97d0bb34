import { isRecord } from '@/core/http/calls'

export function copyOf<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(copyOf) as Value
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, copyOf(inner)])) as Value
}

const isEmpty = (value: unknown) => value === '' || value === null || (Array.isArray(value) && !value.length)

/** An emptied field counts like one that was never filled. */
const contentOf = (record: object): string =>
  JSON.stringify(record, (_name, value: unknown) => (isEmpty(value) ? undefined : value))

/** What a record was before it was edited. */
export function draftOf(record: () => object) {
  let kept = copyOf(record())
  /** A new record before anybody worked on it. */
  let empty = kept
  let untouched: string | undefined

  /** The record stays the same object. */
  function restore(): void {
    const fields = record() as Record<string, unknown>
    for (const name of Object.keys(fields)) if (!(name in kept)) delete fields[name]
    Object.assign(fields, copyOf(kept))
    untouched = undefined
  }

  return {
    /** Keeps the record as it is now. */
    keep(): void {
      kept = copyOf(record())
      untouched = undefined
    },
    restore,
    startAnew(): void {
      kept = empty
      restore()
    },
    /** The user's first interaction: values that the screen filled in before it don't count as changes. */
    touch(isNew: boolean): void {
      if (untouched !== undefined) return
      if (isNew) empty = kept = copyOf(record())
      untouched = contentOf(record())
    },
    isTouched: () => untouched !== undefined && contentOf(record()) !== untouched,
    differs: () => contentOf(record()) !== contentOf(kept),
  }
}

export type Draft = ReturnType<typeof draftOf>
