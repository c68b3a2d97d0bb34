import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Hono } from 'hono'
import type { Env, Parts } from './context.ts'
import { recordTypes, type RecordType } from './recordTypes.ts'
import type { Records } from './records.ts'
import type { ListReport, ReportRequest } from './reports.ts'
import type { StoredRecord } from './store.ts'

/** What a word of a query means, where it is more than a field's name. */
type Filter = (wanted: unknown, record: StoredRecord, records: Records) => boolean

export interface ReferenceRequest {
  records: Records
  /** As in "tr" and "en". */
  language: string
  /** What follows the list's name in the address. */
  rest: string[]
  query: Record<string, string>
}

/** A reference list: itself, or made for who asks. Without an answer there is no such list. */
export type ReferenceList =
  | readonly unknown[]
  | Record<string, unknown>
  | ((asked: ReferenceRequest) => unknown)

/** What generic records can't do for one part of the system. */
export interface Area {
  /** Record types beside those that every server has. */
  recordTypes?: RecordType[]
  /** Routes below `/rest`, for signed-in users; they win over the generic ones. */
  routes?: (app: Hono<Env>, parts: Parts) => void
  /** By name, as in `tulan/reference/<name>`. */
  references?: Record<string, ReferenceList>
  /** What a list's report says beside the usual, by type name. */
  reports?: Record<string, (asked: ReportRequest) => Partial<ListReport>>
  /** What words of a query mean, by record path; "*" for all paths. */
  filters?: Record<string, Record<string, Filter>>
  /** Sample data by name; each is filled in once. */
  seeds?: Record<string, (parts: Parts) => void | Promise<void>>
}

const registered: Area[] = []

export function registerArea(area: Area): void {
  registered.push(area)
  for (const type of area.recordTypes ?? []) recordTypes.set(type.path, type)
}

export const areas = {
  all: registered as readonly Area[],
  filters(path: string, records: Records) {
    const found = registered.flatMap(({ filters }) => [filters?.['*'], filters?.[path]])
    const entries = found.flatMap((filters) => Object.entries(filters ?? {}))
    return Object.fromEntries(
      entries.map(([word, filter]) => [
        word,
        (wanted: unknown, record: StoredRecord) => filter(wanted, record, records),
      ]),
    )
  },
  report: (type: string) => registered.find(({ reports }) => reports?.[type])?.reports?.[type],
  reference: (name: string): ReferenceList | undefined =>
    registered.find(({ references }) => references && Object.hasOwn(references, name))?.references?.[name],
}

/** Every file of the folder `areas` registers itself when it is loaded. */
export async function loadAreas(): Promise<void> {
  const folder = join(import.meta.dirname, 'areas')
  const files = readdirSync(folder).filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
  for (const file of files.toSorted()) await import(/* @vite-ignore */ pathToFileURL(join(folder, file)).href)
}
