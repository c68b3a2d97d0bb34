/*
 * Answers the requests below `tulan/` for every record type from one table. The address is split
 * into the type's path and the rest, method and rest pick an entry, the right that it names is
 * demanded, and only then is the body read and handed to the entry's answer. The work on the
 * records themselves is left to Records; added here are unwrapping the query, picking fields, the
 * report and the JSON.
 */
import { Hono, type Context } from 'hono'
import type { EntityQuery } from '../../src/offline/queryMatcher.ts'
import type { Env } from '../context.ts'
import type { Nulls } from './nulls.ts'
import { pickFields } from './query.ts'
import { typeOf, type Records } from './records.ts'
import { recordTypes } from './recordTypes.ts'
import { notFound, Refusal } from '../refusal.ts'
import { reportOf } from './reports.ts'
import { textOf, type StoredRecord } from './store.ts'

type Fields = Record<string, unknown>
type Answer = (asked: { records: Records; path: string; rest: string[]; body: Fields | Fields[] }) => unknown

/** What a query asks for, whether it stands alone or beside what is said of the companies. */
export function readQuery(body: object): { whole: EntityQuery; companyQuery?: EntityQuery } {
  const { entityQuery, companyQuery, reportConfig, ...query } = body as Record<
    string,
    EntityQuery | undefined
  >
  // Later spreads win: a word beside the wrappers overrides the same word in reportConfig, which
  // overrides it in entityQuery.
  return { whole: { ...entityQuery, ...reportConfig, ...query }, companyQuery }
}

function queryAnswer(report: boolean): Answer {
  return ({ records, path, body }) => {
    const { whole, companyQuery } = readQuery(body)
    const found = records.query(path, whole, companyQuery)
    const list = pickFields(found, whole)
    // The report is made from `found`, not `list`, so it can use fields that the query didn't ask
    // to see.
    return report ? { list, report: reportOf(records, typeOf(path).name, found, whole) } : { list }
  }
}

/**
 * notPaged comes last and so overrides the body's own, which keeps a page size from cutting the
 * count.
 */
const countAnswer: Answer = ({ records, path, body }) => ({
  count: records.query(path, { ...(body as EntityQuery), notPaged: true }).length,
})

/** Changes one record or every record of a list, which is changed as a whole or not at all. */
const each =
  (change: (records: Records, path: string, record: Fields) => StoredRecord): Answer =>
  ({ records, path, body }) =>
    Array.isArray(body)
      ? records.together(() => body.map((record) => change(records, path, record)))
      : change(records, path, body)

function answerJson(c: Context<Env>, answer: object, nulls: Nulls): Response {
  // A bare array, as `GET ` gives, has no `list` key and leaves here too.
  if (!('list' in answer)) return c.json(answer)
  const { list, ...more } = answer as { list: StoredRecord[] }
  // Without its outer braces, a report leaves `"report":…`; an empty object leaves an empty
  // string, and then no comma is written.
  const rest = JSON.stringify(more).slice(1, -1)
  return c.body(`{"list":[${nulls.inList(list).map(textOf).join()}]${rest && `,${rest}`}}`, 200, {
    'Content-Type': 'application/json',
  })
}

const list = 'list' as const
const read = 'read' as const
/**
 * Keyed by method, a space and what follows the type's path, so `GET ` is the bare path. An entry
 * without `needs` demands no right before its answer runs.
 */
const answers: Record<string, { needs?: 'list' | 'read'; answer: Answer }> = {
  'GET ': { needs: list, answer: ({ records, path }) => records.query(path) },
  'GET :id': { needs: read, answer: ({ records, path, rest }) => records.get(path, rest[0]!) },
  'GET generate-identifier/with-dummy/:id': { answer: ({ records, path }) => records.newUniqueName(path) },
  'POST ': { answer: each((records, path, record) => records.create(path, record)) },
  'POST query': { needs: list, answer: queryAnswer(false) },
  'POST query/relevant': { needs: list, answer: queryAnswer(false) },
  'POST query/report': { needs: list, answer: queryAnswer(true) },
  'POST query/with-companyquery': { needs: list, answer: queryAnswer(false) },
  'POST query/report-with-companyquery': { needs: list, answer: queryAnswer(true) },
  'POST count': { needs: list, answer: countAnswer },
  'POST count/report': { needs: list, answer: countAnswer },
  'POST generate-identifier/with-entity': { answer: ({ records, path }) => records.newUniqueName(path) },
  'PUT ': { answer: each((records, path, record) => records.update(path, record)) },
  'PUT revision': { answer: each((records, path, record) => records.revise(path, record)) },
  'PUT revision/rollback': {
    answer: ({ records, path, body }) => records.rollBack(path, String((body as Fields)._id)),
  },
  'DELETE :id': { answer: ({ records, path, rest }) => records.remove(path, rest[0]!) },
}

/** Splits an address into the record type's path, which may hold a "/", and what is asked of it. */
export function readAddress(address: string): { path: string; rest: string[] } {
  // Decoded after the split, so that an encoded slash doesn't part a segment.
  const segments = address.split('/').map(decodeURIComponent)
  const length = recordTypes.has(segments.slice(0, 2).join('/')) ? 2 : 1
  const path = segments.slice(0, length).join('/')
  typeOf(path)
  return { path, rest: segments.slice(length) }
}

function findAnswer(method: string, rest: string[]) {
  const asked = rest.join('/')
  const withoutLast = [...rest.slice(0, -1), ':id'].join('/')
  // Exact words go before `:id`, so `query` isn't taken for an id. Without the length check,
  // DELETE on a bare path would match `DELETE :id` with no id to remove.
  return answers[`${method} ${asked}`] ?? (rest.length ? answers[`${method} ${withoutLast}`] : undefined)
}

async function answerRecords(c: Context<Env>, nulls: Nulls): Promise<Response> {
  const { path, rest } = readAddress(c.req.path.replace('/rest/tulan/', ''))
  const found = findAnswer(c.req.method, rest)
  if (!found) throw notFound()
  const { records } = c.var
  if (found.needs) records.demand(typeOf(path).rights[found.needs])
  const body = c.req.method === 'GET' || c.req.method === 'DELETE' ? {} : await c.req.json<Fields>()
  // A list passes, being an object; `null` or a bare number would break the answers that take the
  // body apart.
  if (typeof body !== 'object' || body === null) throw new Refusal(400, 'MALFORMED_REQUEST')
  const answer = found.answer({ records, path, rest, body })
  return typeof answer === 'string' ? c.text(answer) : answerJson(c, answer as object, nulls)
}

/** What every record type offers: see, search, count, make, change, revise and delete. */
export const recordRoutes = (nulls: Nulls) => new Hono<Env>().all('/tulan/*', (c) => answerRecords(c, nulls))
