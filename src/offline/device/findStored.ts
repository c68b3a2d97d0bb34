import { wholeList } from './answers'
import { databaseStore } from './answerStores'
import type { OfflineRequestRecord as Queued } from './database'
import { type Answer, checkTime, isUnreachable, sendDirectly } from './direct'
import { answerKey } from './keys'
import { changesOf, queuedRecord } from './patching'
import { type Fields, type Target, targetOf } from './requests'

/** The server fills these in, whatever is sent. */
const serverFields = new Set(['_class', 'createdByRef', 'creationDate', 'ownerId', 'uniqueName'])

const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null

/** A server leaves out what is empty. */
function isSame(one: unknown, other: unknown): boolean {
  if (!isObject(one) && !isObject(other)) return (one ?? '') === (other ?? '')
  if ([one, other].some((value) => value != null && !isObject(value))) return false
  const [left, right] = [one ?? {}, other ?? {}] as [Fields, Fields]
  return Object.keys({ ...left, ...right }).every((name) => isSame(left[name], right[name]))
}

async function findRecord(
  write: Queued,
  { baseUrl, address }: Target,
  id: string,
): Promise<Answer | undefined> {
  const read = { method: 'GET', url: `${baseUrl}/tulan/${address}/${id}` }
  const answer = await sendDirectly(read, checkTime)
  if (isUnreachable(answer)) return answer
  const stored = answer.data
  if (!answer.ok || !isObject(stored)) return undefined
  // A field that the write lacks was cleared by it, unless the record is new and the server added the field.
  const before = write.method === 'PUT' ? stored : (await databaseStore.get(await answerKey(read)))?.data
  const sent = write.data as Fields
  const names = Object.keys({ ...(before as Fields), ...sent }).filter((name) => !serverFields.has(name))
  return names.every((name) => isSame(stored[name], sent[name])) ? answer : undefined
}

async function findDocument({ baseUrl }: Target, id: unknown): Promise<Answer | undefined> {
  const query = { ...wholeList({ baseUrl, address: 'resource/managed-resource' }), data: { ids: [id] } }
  const answer = await sendDirectly(query, checkTime)
  if (isUnreachable(answer)) return answer
  const found = (answer.data as { list?: Fields[] } | null)?.list?.find(({ _id }) => _id === id)
  return found && { ...answer, data: found }
}

/**
 * For a write that got no answer: the stored record if the server has done it after all, or the failure to
 * find out. Undefined when it has to be sent again, which its own id makes harmless.
 */
export async function findStored(write: Queued): Promise<Answer | undefined> {
  const target = targetOf(write.url)
  if (!target || Array.isArray(write.data) || write.method === 'DELETE') return undefined
  if (target.entityPath === 'resource')
    return write.method === 'POST' ? findDocument(target, queuedRecord(write)._id) : undefined
  const [change] = changesOf(write)
  return change && findRecord(write, target, change.id)
}
