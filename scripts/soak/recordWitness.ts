import type { IncomingMessage } from 'node:http'
import type { Reference } from '../../demo-server/context.ts'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import type { Passing } from '../../demo-server/testing/line.ts'

const photos = 'resource/managed-resource'
const knownPath =
  /^\/rest\/tulan\/(near-miss|non-conformity(?:-set)?|resource)(?:\/(?:binary|managed)-resource)?(?:\/(\w{24}))?$/

/** What leaves the phone in the moment of the answer may cross it. */
const crossing = 500

const refsOf = (references: unknown) => (references ?? []) as Reference[]
/** Of a photo: the form that carries it has the record beside the file. */
const recordIn = (body: Buffer) =>
  JSON.parse(/\{.*\}/.exec(body.toString('utf8'))?.[0] ?? '{}') as Partial<StoredRecord>

/** A record or photo as the user knows it, by its name. */
interface Entry {
  path: string
  /** The record that a photo was added to. */
  owner?: string
  /** Whoever has changed a field last: the user or a colleague. */
  fields: Record<string, unknown>
}

export const recordFaults = () => ({
  'never arrived': [] as string[],
  'arrived after more than a minute': [] as string[],
  'came back after it was deleted or stopped': [] as string[],
  'put an older text or state back': [] as string[],
  'stored before a record that it names': [] as string[],
  'refers to nothing': [] as string[],
  'made twice': [] as string[],
  'set aside though the server has it': [] as string[],
  'told that nothing was saved, though it was': [] as string[],
})

/**
 * Knows what a user has entered in the forms of one phone, undone or had changed by a colleague, and watches what the
 * server stores of it, without asking the client.
 */
export function createRecordWitness(store: Store, faults: ReturnType<typeof recordFaults>) {
  const entries = new Map<string, Entry>()
  const ids = new Map<string, string>()
  /** When a record was deleted, a photo stopped or a finding taken out of its inspection. */
  const undone = new Map<string, number>()
  const findings = new Map<string, string[]>()

  const nameOf = (id: string) => [...ids].find(([, one]) => one === id)?.[0] ?? id
  const isUndone = (key = '') => (undone.get(key) ?? Infinity) < Date.now() - crossing
  const exists = ({ _id }: Reference) =>
    [photos, 'near-miss', 'non-conformity', 'non-conformity-set'].some((path) => store.get(path, _id))

  function seeFindings({ _id = '', name, ncrRefs }: Partial<StoredRecord>): void {
    const now = refsOf(ncrRefs).map((reference) => reference._id)
    for (const id of findings.get(_id) ?? []) if (!now.includes(id)) undone.set(`${id} in ${_id}`, Date.now())
    if (now.some((id) => isUndone(`${id} in ${_id}`)))
      faults['came back after it was deleted or stopped'].push(`a finding of ${name}`)
    findings.set(_id, now)
  }

  function see({ method, path, body }: Passing, { statusCode }: IncomingMessage): void {
    const [, address, deleted] = (method !== 'GET' && statusCode === 200 && knownPath.exec(path)) || []
    if (!address) return
    if (deleted) return void (method === 'DELETE' && undone.set(deleted, Date.now()))
    const record = recordIn(body)
    const { _id = '' } = record
    const name = String(record.name ?? _id)
    const owners = refsOf(record.ownerEntityRefs)
    if ([_id, name, ...owners.map((owner) => owner._id)].some(isUndone))
      faults['came back after it was deleted or stopped'].push(name)
    if (method === 'POST' && ids.has(name)) faults['made twice'].push(name)
    if (method === 'POST') ids.set(name, _id)
    if ([...owners, ...refsOf(record.ncrRefs)].some((one) => !exists(one) && !undone.has(one._id)))
      faults['stored before a record that it names'].push(name)
    if (address === 'non-conformity-set') seeFindings(record)
  }

  const stored = (name: string) => {
    const id = ids.get(name)
    return id ? store.get(entries.get(name)!.path, id) : undefined
  }
  function isThere([name, { owner }]: [string, Entry]): boolean {
    const record = stored(name)
    return !!record && (!owner || refsOf(record.ownerEntityRefs).some(({ _id }) => _id === ids.get(owner)))
  }

  function isAsChanged(name: string, { fields }: Entry): boolean {
    const record = stored(name)
    return !!record && Object.keys(fields).every((field) => record[field] === fields[field])
  }
  const hasArrived = (entry: [string, Entry]) => isThere(entry) && isAsChanged(...entry)

  return {
    see,
    /** The user has saved a new record, or one with this photo. */
    expect: (path: string, name: string, fields: Entry['fields'] = {}) =>
      void entries.set(name, { path, fields }),
    expectPhoto: (name: string, owner: string) => void entries.set(name, { path: photos, owner, fields: {} }),
    isStored: (name: string) => !!stored(name),
    /** Its fields are as they were changed last. */
    hasLastWord: (name: string) => isAsChanged(name, entries.get(name)!),
    hasAll: () => [...entries].every(hasArrived),

    /** The user has given it up; of a record with all that was added to it. */
    giveUp(name: string): void {
      for (const [one, { owner }] of entries) if (owner === name) this.giveUp(one)
      entries.delete(name)
      undone.set(name, Date.now())
    },
    /** The user has saved the change of a field. */
    change: (name: string, fields: Entry['fields']) => void Object.assign(entries.get(name)!.fields, fields),
    changeAsColleague(name: string, fields: Entry['fields']): void {
      const { path, fields: last } = entries.get(name)!
      store.put(path, { ...stored(name)!, ...fields })
      Object.assign(last, fields)
    },

    /** The phone shows these records as entries that could not be sent. */
    seeSetAside(setAside: string[]): void {
      const known = setAside.filter((id) => [...ids.values()].includes(id))
      faults['set aside though the server has it'].push(...known.map(nameOf))
    },
    /** The phone has said that nothing was saved. */
    hearNothingSaved(name: string): void {
      if (stored(name)) faults['told that nothing was saved, though it was'].push(name)
    },
    seeLate: () =>
      void faults['arrived after more than a minute'].push(
        ...[...entries].filter((entry) => !hasArrived(entry)).map(([name]) => name),
      ),

    /** All that the phone still had to send has been sent. */
    close(): void {
      for (const entry of entries) {
        const [name] = entry
        const record = stored(name)
        if (!isThere(entry)) faults['never arrived'].push(name)
        else if (!isAsChanged(...entry)) faults['put an older text or state back'].push(name)
        const references = [...refsOf(record?.ncrRefs), ...refsOf(record?.ownerEntityRefs)]
        if (!references.every(exists)) faults['refers to nothing'].push(name)
      }
      entries.clear()
    },
  }
}

export type RecordWitness = ReturnType<typeof createRecordWitness>
