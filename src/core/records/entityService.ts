import type { RecordAddress } from '@/catalog'
import { isRecord } from '@/core/http/calls'
import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { newRecordId } from '@/core/recordId'
import { events } from '@/ui/events'
import { dismissMessage, myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { keepAnswer } from './answers'
import { approvals } from './approvals'
import { type IsOther, noteCreated, outcomeOf } from './findCreated'
import { copyOf, keptAnswers } from './keptAnswers'
import * as references from './references'
import { get, NoRecord, otherwise, post, put, type Path } from './requests'
import { allRevisionsOf, numberOf, type Revision } from './revisions'
import type {
  EntityQuery,
  EntityReference,
  QueryAnswer,
  ReferenceItem,
  ReportQuery,
  TulanRecord,
} from './types'

declare module '@/ui/events' {
  interface AppEvents {
    /** A save has ended. */
    SavingStatusSaved: undefined
  }
}

interface MessageOptions {
  /** False keeps back the messages for lost connections, 403 and 404. */
  showError?: boolean
}

interface QueryForm extends MessageOptions {
  /** The answer has a report beside its list. */
  report?: boolean
  /** The query is a `ReportQuery` whose `companyQuery` counts too. */
  companyQuery?: boolean
}

type Typed = Pick<EntityReference, '_id' | 'type'> & { _class?: string }

/** By entity address. Exports of a list repeat its filter. */
const lastQueries = new Map<string, object>()
const keep = keptAnswers()

function queryPath({ report, companyQuery }: QueryForm): string {
  if (report) return companyQuery ? 'query/report-with-companyquery' : 'query/report'
  return companyQuery ? 'query/with-companyquery' : 'query'
}

async function query<Kind = TulanRecord>(
  address: RecordAddress,
  query: EntityQuery | ReportQuery = {},
  form: QueryForm = {},
): Promise<QueryAnswer<Kind>> {
  lastQueries.set(address, query)
  const answer = await post<Kind[] | QueryAnswer<Kind> | null>(`${address}/${queryPath(form)}`, {
    data: (form.report && !form.companyQuery && query.entityQuery) || query,
    cacheable: false,
    showError: form.showError,
  })
  return Array.isArray(answer) ? { list: answer } : { ...answer, list: answer?.list ?? [] }
}

/** In the order of the server, which follows the query's `sort`. An empty list means that there are none. */
const queryList = async <Kind = TulanRecord>(
  address: RecordAddress,
  wanted?: EntityQuery,
  options?: MessageOptions,
): Promise<Kind[]> => (await query<Kind>(address, wanted, options)).list

/** Null when it can't be read. */
const findById = <Kind = TulanRecord>(
  address: RecordAddress,
  id?: string,
  { showError }: MessageOptions = {},
): Promise<Kind | null> =>
  get<Kind>([address, id], { cacheable: false, showError }).then(keepAnswer, otherwise(null))

async function create<Kind extends object>(
  address: RecordAddress,
  record: Kind | undefined,
  isOther?: IsOther,
): Promise<Kind> {
  if (!record) throw new NoRecord()
  const findOutcome = outcomeOf(address, record, isOther)
  const saved = await post<Kind>(address, { data: record, findOutcome })
  noteCreated(saved)
  events.emit('SavingStatusSaved')
  return saved
}

async function change<Body extends object>(
  path: Path,
  body: Body | undefined,
  findOutcome?: () => Promise<unknown>,
): Promise<Body> {
  const isStored = Array.isArray(body) || (isRecord(body) && body._id)
  if (!isStored) throw new NoRecord()
  return put<Body>(path, { data: body, findOutcome })
}

/** The revision that the user has just made of a record. */
async function findRevision(address: RecordAddress, record: Revision): Promise<Revision | undefined> {
  const revisions = await queryList<Revision>(address, allRevisionsOf(record), { showError: false })
  return revisions.find(
    (one) => !one.archived && numberOf(one) > numberOf(record) && one.createdByRef?._id === page.user?._id,
  )
}

/** The record, if it counts again. */
async function findRestored(address: RecordAddress, id?: string): Promise<TulanRecord | undefined> {
  const record = await findById(address, id, { showError: false })
  return record && !record.archived ? record : undefined
}

const stemmingCall =
  (action: string) =>
  (references: EntityReference | EntityReference[], target: EntityReference): Promise<unknown> =>
    post([`entity/${action}`, target._id, target.type], { data: [references].flat() })

const temporaryIdentifier = (address: RecordAddress) =>
  `TEMP-${address.slice(0, 3).toUpperCase()}-${1000 + Math.floor(Math.random() * 9000)}`

/**
 * The road from every screen to the server's records. An address is the path of a record type, such as
 * "incident" or "pharma/literature-scan-report". A failed request has shown its message; unless an
 * operation names another answer for it, its promise rejects. Screens read through `useRead`.
 *
 * @example const zones = await entityService.queryList<Zone>('zone', { companyIds: [companyId] })
 */
export const entityService = {
  ...references,
  ...approvals,

  /** Copies the fields onto the record. */
  addEntityReferencesToTheEntity: async <Kind extends object>(record: Kind, fields: object): Promise<Kind> =>
    Object.assign(record, fields),

  getNewIdSync: newRecordId,
  getLastQueryForAddress: (address: string): object | undefined => lastQueries.get(address),

  query,
  queryList,

  async countByQuery(address: RecordAddress, query: EntityQuery, { report = false } = {}): Promise<number> {
    const answer = await post<number | { count: number } | null>(
      `${address}/count${report ? '/report' : ''}`,
      { data: query },
    )
    if (answer === null) throw new NoRecord(true)
    return typeof answer === 'number' ? answer : answer.count
  },

  async customQuery<Answer>(address: RecordAddress, subPath: string, body?: unknown): Promise<Answer> {
    // Some bodies are a date or an id, which no export can filter by.
    if (isRecord(body)) lastQueries.set(address, body)
    return post(`${address}/${subPath}`, { data: body })
  },

  /** Undefined when they can't be read. */
  async getImmunities<Kind = TulanRecord>(
    vaccinated: boolean,
    employeeIds: string[],
  ): Promise<Kind[] | undefined> {
    const data = { employeeIds, vaccinated }
    const answer = await post<QueryAnswer<Kind> | null>('immunity/query', { data, cacheable: false }).catch(
      () => null,
    )
    return answer?.list
  },

  findById,
  getById: findById,

  queryById: async <Kind = TulanRecord>(address: RecordAddress, id?: string): Promise<Kind> =>
    keepAnswer(await get<Kind>([address, id])),

  findAnyEntityByEntityRef: <Kind = TulanRecord>({ type, _class, _id }: Typed): Promise<Kind> =>
    get(['entity/any-entity', type || _class, _id]),

  /** By the class of the server. */
  retrieveRelatedRecords: ({ _class, type, _id }: Typed): Promise<Record<string, TulanRecord[]>> =>
    get(['entity/retrieve-related-records', _class || type, _id]),

  /** Empty when the server knows none. */
  async getReferenceList<List = ReferenceItem[]>(name: Path, params?: object): Promise<List> {
    const [list, ...segments] = typeof name === 'string' ? [name] : name
    return copyOf((await get<List | null>([`reference/${list}`, ...segments], { params })) ?? ([] as List))
  },

  getEmployeeOccupationalDisease: (employeeId: string): Promise<TulanRecord[]> =>
    get<TulanRecord[]>(['occupational-disease/occupational-disease-list', employeeId]),

  /** The record that bears a QR code; the scanned text may be a link that ends with the code. */
  async queryWithQr(text = ''): Promise<EntityReference> {
    // Said of the last code, it would seem to be about this one.
    const notFound = t('SERVICE_MESSAGES.findByCode.notFound')
    dismissMessage(notFound)
    const code = text.lastIndexOf('/') > 0 ? text.split('/').at(-1) : text
    const found = await get<EntityReference | null>(['name-like/qr', code])
    if (found) return found
    myalert('pop-error', notFound)
    throw new NoRecord()
  },

  getImplementingClasses: (serverClass: string): Promise<string[]> =>
    keep(
      serverClass,
      async () => (await get<string[] | null>(['entity/implementor', serverClass])) ?? [],
    ).catch(() => []),

  countImplementors: <Answer>(address: RecordAddress, key: string): Promise<Answer> =>
    get([`${address}/count-implementors`, key]),

  async queryPhotoExistsForEntity(id?: string): Promise<boolean> {
    const path = 'resource/binary-resource/query-exists-by-owner-entity/medium'
    const answer = await get<{ exists: unknown }>([path, id]).catch(() => null)
    return answer?.exists === true || answer?.exists === 1 || answer?.exists === 'true'
  },

  /** The ids of the record's attachments. */
  getBinaryResourceIdsByOwnerEntityId: async (id?: string): Promise<string[]> =>
    id ? get<string[]>(['resource/binary-resource/get-binary-resource-ids-by-owner-entity', id]) : [],

  create,
  save: create,
  insert: create,

  /** Replaces the whole record; `storeChanges` keeps what others have saved since. */
  update: <Body extends object>(address: RecordAddress, body?: Body) => change(address, body),
  createRevision: <Body extends object>(address: RecordAddress, body?: Body) =>
    change([address, 'revision'], body, () => findRevision(address, body!)),
  rollbackRevision: <Kind extends TulanRecord>(address: RecordAddress, record?: Kind) =>
    change([address, 'revision', 'rollback'], record, () => findRestored(address, record?._id)),

  addStemmingEntity: stemmingCall('add-to-stemming'),
  removeStemmingEntity: stemmingCall('remove-from-stemming'),

  customPostRequest: <Answer>(address: RecordAddress, subPath: string, body?: unknown): Promise<Answer> =>
    post(`${address}/${subPath}`, { data: body }),
  customGetRequest: <Answer>(address: RecordAddress, subPath: string): Promise<Answer> =>
    get(`${address}/${subPath}`),

  /** A new record id; made here when the server gives none. */
  getNewId: async (): Promise<string> =>
    (!offline.isOffline() && (await get<string | null>('generate-mongo-id').catch(() => null))) ||
    newRecordId(),

  /** A readable identifier for a new record, or for a text that stands in its place. */
  async generateIdentifier(address: RecordAddress, about: string | object): Promise<string> {
    if (offline.isOffline()) return temporaryIdentifier(address)
    const path = `${address}/generate-identifier`
    const asked: Promise<string> =
      typeof about === 'string'
        ? get([`${path}/with-dummy`, about])
        : post(`${path}/with-entity`, { data: about })
    return asked.catch((failure: unknown) => {
      // The request may be the first to find the line dead.
      if (offline.isOffline()) return temporaryIdentifier(address)
      throw failure
    })
  },
}
