import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Hono } from 'hono'
import type { Env, Services } from './context.ts'
import { recordTypes, type RecordType } from './records/recordTypes.ts'
import type { Records } from './records/records.ts'
import type { ListReport, ReportRequest } from './records/reports.ts'
import type { Samples, Site } from './seed/samples.ts'
import type { StoredRecord } from './records/store.ts'

/** Whether a record fits one field of a query that the generic matcher doesn't know. */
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

export interface SeedContext extends Services {
  samples: Samples
  /** The sample companies; the first one belongs to the service provider. */
  sites: [Site, ...Site[]]
}

/** Sample records, made once. Tenants, accounts, companies and employees are there before. */
export interface Seed {
  /** Names of the seeds whose records it reads. */
  after?: string[]
  fill(context: SeedContext): void | Promise<void>
}

type Fields = Record<string, unknown>

/** What a type's import does beyond putting each cell into the field of its column. */
export interface ImportRules {
  /** By field: turns a cell's text into what is stored, or throws a `Fault`. */
  readers?(records: Records): Record<string, (text: string, row: Fields) => unknown>
  /** By field: throws a `Fault` where its value doesn't fit the rest of a row that could be read. */
  checks?: Record<string, (row: Fields, records: Records) => void>
  /** Columns that every sheet has, and that some rows leave empty. */
  mayBeEmpty?: string[]
  /** Makes the record of a row whose cells were all read; `settings` are those of the import page. */
  finish?(row: Fields, settings: Fields): Fields
  /** A reference number that a stored record has is no fault: the row changes that record. */
  updates?: boolean
  /** Joins the rows that belong to one record; a reference number may then stand in several rows. */
  merge?(rows: Fields[]): Fields[]
}

/** What a PDF is made of; `params` are those of its address. */
export interface PrintRequest {
  records: Records
  found: StoredRecord[]
  params: Record<string, string | undefined>
}

type Print = (asked: PrintRequest) => Promise<Buffer>

/** What the generic record store can't do for one subject. */
export interface Area {
  /** Record types beside those that every server has. */
  recordTypes?: RecordType[]
  /** Routes below `/rest`, for signed-in users; they win over the generic ones. */
  routes?: (app: Hono<Env>, services: Services) => void
  /** Routes below `/rest/tulan/tokened-content/<token>`, for visitors without an account; see `personOf`. */
  tokenRoutes?: Area['routes']
  /** Routes for all record types, which answer only where no area's own route does. */
  fallbackRoutes?: Area['routes']
  /** By name, as in `tulan/reference/<name>`. */
  references?: Record<string, ReferenceList>
  /** What a list's report says beside the generic charts, by type name. */
  reports?: Record<string, (asked: ReportRequest) => Partial<ListReport>>
  /**
   * Query fields that go by a field of the record, as `employeeIds` by `employeeRef`, by record path. A query with
   * a word that stands neither here nor in `filters` is refused.
   */
  queryWords?: Record<string, string[]>
  /** Query fields with a meaning of their own, by record path; "*" for all paths. */
  filters?: Record<string, Record<string, Filter>>
  /** Records that a query finds only when it asks for them, by record path. */
  hidden?: Record<string, (record: StoredRecord, query: Fields) => boolean>
  /** Fields that a new record gets unless it brings them, by record path. */
  defaults?: Record<string, (sent: Fields, records: Records) => Fields>
  /** Who changes a record as if they had made it, by record path. */
  treatsAsOwn?: Record<string, (record: StoredRecord, records: Records) => boolean>
  /** Types whose stored records are also changed by a POST with their id, by record path. */
  changedByPost?: string[]
  /** What else changes when a record is made, the record itself included, by record path. */
  afterCreate?: Record<string, (created: StoredRecord, records: Records, services: Services) => void>
  /** What else happens when a record is changed, the record itself included, by record path. */
  afterUpdate?: Record<
    string,
    (now: StoredRecord, before: StoredRecord, records: Records, services: Services) => void
  >
  /** What else changes when a record is deleted, by record path. */
  afterRemove?: Record<string, (removed: StoredRecord, services: Services) => void>
  /** By record path. */
  imports?: Record<string, ImportRules>
  /** What a record's PDF says beyond its name, company and date, by record path; `form` is what follows "pdf/". */
  printLines?: Record<string, (record: StoredRecord, records: Records, form?: string) => string[]>
  /** A record's whole PDF in place of the generic one, by record path. */
  recordPrints?: Record<string, Print>
  /** The same for the PDF of a list. */
  listPrints?: Record<string, Print>
  /** By a name that no other area uses. */
  seeds?: Record<string, Seed>
}

/**
 * The default export of any file below `areas/`, where the server finds it.
 *
 * @example
 * export default defineArea({ defaults: { incident: () => ({ state: 'OPEN' }) } })
 */
export const defineArea = (area: Area): Area => area

const registered: Area[] = []

/** The entries of all areas; a name that two of them use is a mistake. */
function byUniqueName<Entry>(
  kind: string,
  tables: (Record<string, Entry> | undefined)[],
): Map<string, Entry> {
  const entries = new Map<string, Entry>()
  for (const [name, entry] of tables.flatMap((table) => Object.entries(table ?? {}))) {
    if (entries.has(name)) throw new Error(`Two areas have the ${kind} "${name}"`)
    entries.set(name, entry)
  }
  return entries
}

/** By name, each after those that it needs. */
export function orderedSeeds(all: readonly Area[]): Map<string, Seed> {
  const seeds = byUniqueName(
    'seed',
    all.map((area) => area.seeds),
  )
  const ordered = new Map<string, Seed>()
  function add(name: string, waiting: string[]): void {
    const seed = seeds.get(name)
    if (!seed) throw new Error(`The seed "${waiting.at(-1)}" comes after "${name}", which no area has`)
    if (waiting.includes(name)) throw new Error(`Seeds wait for each other: ${waiting.join(', ')}`)
    if (ordered.has(name)) return
    for (const earlier of seed.after ?? []) add(earlier, [...waiting, name])
    ordered.set(name, seed)
  }
  for (const name of [...seeds.keys()].toSorted()) add(name, [])
  return ordered
}

let references = new Map<string, ReferenceList>()
/** By record path, as far as asked for. */
const queryWords = new Map<string, Set<string>>()

const wordsOf = (path: string) =>
  registered.flatMap((area) => [
    ...Object.keys({ ...area.filters?.['*'], ...area.filters?.[path] }),
    ...(area.queryWords?.[path] ?? []),
  ])

export const areas = {
  all: registered as readonly Area[],
  /** What a query of these records may say beside the words that all have. */
  queryWords(path: string): ReadonlySet<string> {
    const words = queryWords.get(path) ?? new Set(wordsOf(path))
    queryWords.set(path, words)
    return words
  },
  isQueryWord: (word: string): boolean =>
    registered.some(({ filters, queryWords }) =>
      [...Object.values(filters ?? {}).map(Object.keys), ...Object.values(queryWords ?? {})].some((words) =>
        words.includes(word),
      ),
    ),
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
  hidden: (path: string) => registered.find(({ hidden }) => hidden?.[path])?.hidden?.[path],
  treatsAsOwn: (path: string, record: StoredRecord, records: Records): boolean =>
    registered.some(({ treatsAsOwn }) => treatsAsOwn?.[path]?.(record, records)),
  isChangedByPost: (path: string): boolean =>
    registered.some(({ changedByPost }) => changedByPost?.includes(path)),
  report: (type: string) => registered.find(({ reports }) => reports?.[type])?.reports?.[type],
  importRules: (path: string) => registered.find(({ imports }) => imports?.[path])?.imports?.[path],
  reference: (name: string): ReferenceList | undefined => references.get(name),
  defaults: (path: string, sent: Fields, records: Records): Fields =>
    Object.assign({}, ...registered.map(({ defaults }) => defaults?.[path]?.(sent, records))),
  afterCreate(path: string, created: StoredRecord, records: Records, services: Services): void {
    for (const area of registered) area.afterCreate?.[path]?.(created, records, services)
  },
  afterUpdate(
    path: string,
    now: StoredRecord,
    before: StoredRecord,
    records: Records,
    services: Services,
  ): void {
    for (const area of registered) area.afterUpdate?.[path]?.(now, before, records, services)
  },
  afterRemove(path: string, removed: StoredRecord, services: Services): void {
    for (const area of registered) area.afterRemove?.[path]?.(removed, services)
  },
  printLines: (path: string, record: StoredRecord, records: Records, form?: string): string[] =>
    registered.flatMap(({ printLines }) => printLines?.[path]?.(record, records, form) ?? []),
  print: (kind: 'recordPrints' | 'listPrints', path: string) =>
    registered.find((area) => area[kind]?.[path])?.[kind]?.[path],
  seeds: () => orderedSeeds(registered),
}

async function readAreas(): Promise<void> {
  const folder = join(import.meta.dirname, 'areas')
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  for (const file of files.filter((name) => /(?<!\.test)\.ts$/.test(name)).toSorted()) {
    const loaded: { default?: Area } = await import(/* @vite-ignore */ pathToFileURL(join(folder, file)).href)
    if (loaded.default) registered.push(loaded.default)
  }
  for (const type of registered.flatMap((area) => area.recordTypes ?? [])) recordTypes.set(type.path, type)
  references = byUniqueName(
    'reference list',
    registered.map((area) => area.references),
  )
}

let loading: Promise<void> | undefined

/** In the order of their files' paths; of two routes that fit a request, the earlier one answers. */
export const loadAreas = (): Promise<void> => (loading ??= readAreas())
