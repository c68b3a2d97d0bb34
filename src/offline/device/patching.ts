import { isRecord } from '@/core/http/calls'
import { recordFilter, type Filter } from '../recordFilter'
import type { OfflineRequestRecord } from './database'
import { type DeviceRequest, type Fields, isRecordId, targetOf } from './requests'

/** What a write does to one record. */
export interface Change {
  id: string
  kind: 'create' | 'update' | 'delete'
  record: Fields
  /** The names of fields that it had before. */
  emptied?: string[]
  /** What the server will add, as far as lists filter by it. */
  implied?: Fields
}

const idOf = (record: unknown) => (isRecord(record) ? (record._id ?? record.id) : undefined)

/** The records that a write stores or deletes; none for a call such as `revision`, which only the server can tell. */
export function changesOf({
  method,
  url,
  data,
  before,
}: DeviceRequest & Pick<Partial<OfflineRequestRecord>, 'before'>): Change[] {
  const target = targetOf(url)
  if (!target) return []
  const [first = '', second] = target.rest
  const pathId = isRecordId(first) ? first : undefined
  const isOfFiles = target.entityPath === 'resource' && /^(base-64|update-)/.test(first)
  if (second || (first && !pathId && !isOfFiles)) return []
  if (method === 'DELETE') return pathId ? [{ id: pathId, kind: 'delete', record: {} }] : []
  const kind = method === 'POST' ? 'create' : 'update'
  return [data].flat().flatMap((record) => {
    const id = idOf(record) ?? (kind === 'update' && pathId)
    if (!isRecord(record) || !id) return []
    const emptied = Object.keys(before?.[String(id)] ?? {}).filter((name) => !(name in record))
    return { id: String(id), kind, record: { ...record, _id: id }, emptied }
  })
}

/** The document that a queued file will be. */
function documentOf({ data, upload }: OfflineRequestRecord): unknown {
  if (!isRecord(data)) return data
  const { resource, binaryData } = data as { resource?: Fields; binaryData?: Fields }
  const record = (binaryData && resource) || data
  const mimeType = record.mimeType || upload?.file.type || binaryData?.mimeType
  if (!mimeType) return record
  return {
    ...record,
    name: record.name || upload?.fileName || binaryData?.fileName || 'Offline File',
    size: record.size || (upload?.size ?? upload?.file.size),
    mimeType,
    image: String(mimeType).startsWith('image/'),
  }
}

/** What a queued write stores, as screens see it until the server has it. */
export function queuedRecord(write: OfflineRequestRecord): Fields {
  const record = write.entityPath === 'resource' ? documentOf(write) : write.data
  const _queuedAt = new Date(write.timestamp).toISOString()
  return { ...(record as object), _id: idOf(record) ?? write.entityId, _queued: true, _queuedAt }
}

/** One change for each record, in their order. */
export function lastOfEach(all: Change[]): Change[] {
  const changes = new Map<string, Change>()
  for (const change of all) {
    const earlier = changes.get(change.id)
    const kind = change.kind === 'update' && earlier?.kind === 'create' ? 'create' : change.kind
    const emptied = [...(earlier?.emptied ?? []), ...(change.emptied ?? [])]
    changes.set(change.id, { ...change, kind, emptied })
  }
  return [...changes.values()]
}

/** What these writes do to the records of a type. */
export const queuedChanges = (writes: OfflineRequestRecord[], entityPath: string): Change[] =>
  lastOfEach(
    writes
      .filter((write) => write.entityPath === entityPath)
      .flatMap((write) => {
        const data = Array.isArray(write.data) ? write.data : queuedRecord(write)
        const implied = { creationDate: write.timestamp, createdByRef: { _id: write.account } }
        return changesOf({ ...write, data }).map(({ record, ...change }) => ({
          ...change,
          record: { ...record, _queued: true },
          implied,
        }))
      }),
  )

const isAttachedTo: Filter = (wanted, { ownerEntityRefs }) =>
  [wanted].flat().some((one) => [ownerEntityRefs].flat().some((owner) => idOf(owner) === (idOf(one) ?? one)))
const documentFilters = { entityIds: isAttachedTo, entityRef: isAttachedTo, taskIds: isAttachedTo }

/** The test of a list's request body. Which companies a `companyQuery` means only the server knows. */
export function listFilter(body: unknown): (record: Fields) => boolean {
  const { query, entityQuery, companyQuery, ...own } = (isRecord(body) ? body : {}) as Record<string, Fields>
  const { ids: companyIds, ...unknown } = companyQuery ?? {}
  if (Object.keys(unknown).length) return () => false
  const tests = [
    { ...query, ...entityQuery, ...own },
    { companyIds, includeArchiveds: true },
  ].map((one) => recordFilter(one, documentFilters))
  return (record) => tests.every((matches) => matches(record))
}

const rowsField = (answer: Fields) => ['list', 'data'].find((name) => Array.isArray(answer[name]))

/** Changes the rows of a list answer, wherever it has them; any other answer stays as it is. */
export function withRows(answer: unknown, change: (rows: Fields[]) => Fields[]): unknown {
  if (Array.isArray(answer)) return change(answer)
  const field = isRecord(answer) && rowsField(answer)
  return field ? { ...answer, [field]: change(answer[field] as Fields[]) } : answer
}

export function rowsOf(answer: unknown): Fields[] {
  if (!isRecord(answer)) return Array.isArray(answer) ? answer : []
  return (answer[rowsField(answer) ?? ''] as Fields[] | undefined) ?? []
}

/** A list answer as it is after these changes. New records come first, if the list's query asks for them. */
export function patchList(answer: unknown, query: unknown, changes: Change[]): unknown {
  if (!changes.length) return answer
  const belongs = listFilter(query)
  return withRows(answer, (rows) => {
    const byId = new Map<unknown, Change>(changes.map((change) => [change.id, change]))
    const listed = new Set(rows.map(idOf))
    const added = changes
      .filter(({ id, kind }) => kind === 'create' && !listed.has(id))
      .filter(({ record, implied }) => belongs({ ...implied, ...record }))
      .map(({ record }) => record)
    const kept = rows.flatMap((row) => {
      const change = byId.get(idOf(row))
      if (!change) return [row]
      const others = Object.entries(row).filter(([name]) => !change.emptied?.includes(name))
      const changed: Fields = { ...Object.fromEntries(others), ...change.record }
      // A row may be listed for a reason that the device doesn't understand.
      const hasLeft = belongs(row) && !belongs(changed)
      return change.kind === 'delete' || hasLeft ? [] : [changed]
    })
    return [...added.toReversed(), ...kept]
  })
}
