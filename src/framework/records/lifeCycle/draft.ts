import { shallowRef } from 'vue'
import { isRecord } from '@/core/http/calls'
import { RestFailure } from '@/core/http/myrest'
import { isUnanswered } from '@/core/http/repeatable'
import { keepWork } from '@/core/leaving'
import { answerOf } from '@/core/records/answers'
import { isSameContent, type Merged, mergeRecord } from '@/core/records/mergeRecord'
import { baseOf, editAgain, type KeptEdit } from './keptEdit'

export function copyOf<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(copyOf) as Value
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, copyOf(inner)])) as Value
}

const isEmpty = (value: unknown) => value === '' || value === null || (Array.isArray(value) && !value.length)

/** An emptied field counts like one that was never filled. */
const contentOf = (record: object): string =>
  JSON.stringify(record, (_name, value: unknown) => (isEmpty(value) ? undefined : value))

type Fields = Record<string, unknown>
type Merge<Kind> = (before: Kind, edited: Kind, newest: Kind) => Merged<Kind>
/** Writes into a merged record what follows from other fields; `edited` is how the form has it, `newest` the server. */
export type Count<Kind> = (merged: Kind, edited: Readonly<Kind>, newest: Readonly<Kind>) => void

/** Gives a record other contents; it stays the same object. */
export function replaceFields(record: object, fields: object): void {
  for (const name of Object.keys(record)) if (!(name in fields)) Reflect.deleteProperty(record, name)
  Object.assign(record, fields)
}

/**
 * The `next` contents in the rows of `now`: whoever works in one of their fields goes on there. What is as it was `sent`
 * may belong to a list to choose from, and isn't written into.
 */
function inRowsOf(now: unknown, next: unknown, sent: unknown): unknown {
  if (isSameContent(now, next)) return now
  if (isSameContent(now, sent) && !isSameContent(now, undefined)) return next
  if (Array.isArray(now) && Array.isArray(next)) {
    const rows = Array.isArray(sent) ? sent : []
    const sentAs = (row: unknown, index: number) =>
      rows.find((one) => isSameContent(one, row)) ?? (rows[index] as unknown)
    return now.length === next.length
      ? next.map((row, index) => inRowsOf(now[index], row, sentAs(now[index], index)))
      : next
  }
  if (!isRecord(now) || !isRecord(next) || (now._id && now._id !== next._id)) return next
  const before = isRecord(sent) ? sent : {}
  const fields = Object.entries(next).map(([name, value]) => [name, inRowsOf(now[name], value, before[name])])
  replaceFields(now, Object.fromEntries(fields))
  return now
}

let keeping: Promise<unknown> | undefined
/** Once for all that is sent in the same moment. */
const keepSoon = () =>
  (keeping ??= Promise.resolve().then(() => {
    keeping = undefined
    return keepWork()
  }))

/** The server may have done it. */
export const isLost = (failure: unknown): boolean => failure instanceof RestFailure && isUnanswered(failure)

/** Sends a record, and notes in the drafts what is `sent`: its answer may never come. */
export async function sendKept<Kind extends object, Answer>(
  sent: Kind[],
  record: Kind,
  send: () => Promise<Answer>,
): Promise<Answer> {
  const answer = send()
  const copy = copyOf({ ...record })
  sent.push(copy)
  void keepSoon()
  try {
    return await answer
  } catch (failure) {
    if (!isLost(failure)) sent.splice(sent.indexOf(copy), 1)
    throw failure
  }
}

/**
 * What a record was before it was edited. The variables of a new one:
 *
 * |           | opened       | touched         | being saved  | unanswered        | stored                      |
 * | --------- | ------------ | --------------- | ------------ | ----------------- | --------------------------- |
 * | kept      | as opened    | as it was then  | unchanged    | unchanged         | the stored record           |
 * | empty     | as opened    | as it was then  | unchanged    | unchanged         | unchanged, for the next one |
 * | untouched |              | `kept` as text  | unchanged    | unchanged         |                             |
 * | sent      |              |                 | what is sent | each of its tries |                             |
 * | lastSent  |              |                 | what is sent | its last try      | its last try                |
 * | arrived   | as opened    | unchanged       | unchanged    | unchanged         | the server's answer         |
 *
 * An edit of a stored record begins with the last column: until the server's next answer, also to a read, only
 * `untouched`, `sent` and `lastSent` change, as they do above.
 */
export function draftOf<Kind extends object>(
  record: () => Kind,
  { prepare, merge: lay = mergeRecord }: { prepare?(record: Kind): void; merge?: Merge<Kind> } = {},
) {
  const counts = new Set<{ fields: readonly (keyof Kind)[]; count: Count<Kind> }>()
  function merge(before: Kind, edited: Kind, newest: Kind): Merged<Kind> {
    const merged = lay(before, edited, newest)
    for (const { fields, count } of counts) {
      const isNewestIn = (one: Kind) => fields.every((field) => isSameContent(one[field], newest[field]))
      if (!isNewestIn(before) && !isNewestIn(merged.record)) count(merged.record, edited, newest)
    }
    return merged
  }

  const kept = shallowRef(copyOf(record()))
  let empty = kept.value
  let untouched: string | undefined
  let sent: Kind[] = []
  let lastSent: Kind | undefined
  let arrived: Fields = {}
  /** Fields that the server's last answer left out. If the newest record has none of them either, they are gone. */
  let leftOut: string[] = []
  const baseIn = (news: Kind) => baseOf(news, { before: kept.value, sent })

  /** The record stays the same object. */
  function restore(): void {
    replaceFields(record(), copyOf(kept.value))
    untouched = undefined
  }

  /** Keeps the record as it is now. */
  function keep(): void {
    kept.value = copyOf(record())
    untouched = undefined
  }

  /** Nothing in the record is a change of this user's, and what was sent without an answer counts like that of others. */
  function settle(): void {
    sent = []
    keep()
  }

  /** The kept record with what others have changed since it arrived, and with what follows from that. */
  function withNews(newest: object): Kind | undefined {
    const changedIn = (before: Fields, now: Fields, names = { ...before, ...now }) =>
      Object.keys(names).filter((name) => !isSameContent(before[name], now[name]))
    const changed = changedIn(arrived, newest as Fields)
    changed.push(...leftOut.filter((name) => isSameContent((newest as Fields)[name], undefined)))
    if (!changed.length) return undefined
    const [before, now] = [copyOf(arrived), copyOf(newest) as Fields] as const
    for (const one of [before, now]) prepare?.(one as Kind)
    changed.push(...changedIn(before, now, now))
    return { ...copyOf(kept.value), ...Object.fromEntries(changed.map((name) => [name, now[name]])) }
  }

  return {
    /** The record as the server has it, as far as the page knows; a new one before anybody worked on it. */
    stored: (): Kind => kept.value,
    keep,
    settle,
    countFrom(fields: readonly (keyof Kind)[], count: Count<Kind>): () => void {
      const entry = { fields, count }
      counts.add(entry)
      return () => counts.delete(entry)
    },
    /** The record has come from the server, which has given these fields. */
    arrive(fields: object = answerOf(record())): void {
      const former = arrived
      arrived = copyOf(fields) as Fields
      const has = (one: object, name: string) => !isSameContent((one as Fields)[name], undefined)
      const isLeftOut = (name: string) => has(former, name) && has(record(), name) && !has(arrived, name)
      leftOut = former._id === arrived._id ? Object.keys(former).filter(isLeftOut) : []
      prepare?.(record())
      settle()
    },
    /** The last answer had less than the one before: only the newest record tells whether that is gone. */
    isUnclear: () => leftOut.length > 0,
    /** What the user has `typed` since the record was sent isn't stored: it stands there again. */
    typeOn(typed: Kind): void {
      const merged = copyOf(merge(lastSent!, typed, { ...record() }).record)
      replaceFields(record(), inRowsOf({ ...typed }, merged, lastSent) as Kind)
      untouched = contentOf(kept.value)
    },
    /** The server has by now what was sent without an answer. */
    hasArrived(newest: Kind): boolean {
      const news = withNews(newest)
      return !!news && baseIn(news) !== kept.value
    },
    /** These values were the last that was sent without an answer. */
    hasSent: (values: Partial<Kind>): boolean =>
      sent.length > 0 && isSameContent({ ...sent.at(-1)!, ...values }, sent.at(-1)),
    /** The record as edited, over a newer copy from the server; nothing if that has nothing new. */
    over(newest: Kind): Merged<Kind> | undefined {
      const news = withNews(newest)
      return news && merge(baseIn(news), { ...record() }, news)
    },
    /** Shows a newer copy from the server. What was changed here stays. Returns how to take it back. */
    renew(newest: Kind): () => void {
      const news = withNews(newest)
      if (!news) return () => {}
      const former = { arrived, leftOut, untouched, kept: kept.value, sent, typed: { ...record() } }
      const merged = copyOf(merge(baseIn(news), former.typed, news).record)
      arrived = copyOf(newest) as Fields
      leftOut = []
      kept.value = news
      sent = []
      if (untouched !== undefined) untouched = contentOf(kept.value)
      replaceFields(record(), merged)
      return () => {
        ;({ arrived, leftOut, untouched, kept: kept.value, sent } = former)
        replaceFields(record(), former.typed)
      }
    },
    /** The record without what was changed here, in the server's words. */
    before(): Kind {
      const now = record() as Fields
      const names = Object.keys({ ...arrived, ...now })
      const known = names.map((name) => [
        name,
        isSameContent((kept.value as Fields)[name], now[name]) ? now[name] : arrived[name],
      ])
      return Object.fromEntries(known) as Kind
    },
    send<Answer>(send: () => Promise<Answer>): Promise<Answer> {
      const answer = sendKept(sent, record(), send)
      lastSent = sent.at(-1)
      return answer
    },
    /** For the device. */
    edit: (isNew: boolean): KeptEdit<Kind> => ({
      before: kept.value,
      edited: { ...record() },
      ...(sent.length && { sent }),
      ...(isNew && { isNew }),
    }),
    /** From the device: the form is as it was left. True when that replaces what somebody else has changed since. */
    editAgain(edit: KeptEdit<Kind>, isNew: boolean): boolean {
      if (isNew) sent = [...(edit.sent ?? [])]
      return editAgain(record(), edit, !isNew)
    },
    restore,
    startAnew(): void {
      kept.value = empty
      restore()
    },
    /** The user's first interaction: values that the screen filled in before it don't count as changes. */
    touch(isNew: boolean): void {
      if (untouched !== undefined) return
      if (isNew) empty = kept.value = copyOf(record())
      untouched = contentOf(record())
    },
    isBegun: () => untouched !== undefined,
    isTouched: () => untouched !== undefined && contentOf(record()) !== untouched,
    /** What was sent without an answer may be stored, also once it was set back here. */
    differs: () => sent.length > 0 || contentOf(record()) !== contentOf(kept.value),
    hasChanged: (name: keyof Kind): boolean => !isSameContent(kept.value[name], record()[name]),
  }
}

export type Draft<Kind extends object = object> = ReturnType<typeof draftOf<Kind>>
