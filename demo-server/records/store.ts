import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { open, type RootDatabase } from 'lmdb'

export interface StoredRecord {
  _id: string
  [field: string]: unknown
}

type Collection = Map<string, StoredRecord>

const texts = new WeakMap<StoredRecord, string>()

/** Stored records are never changed in place, so each is turned into JSON once. */
export function textOf(record: StoredRecord): string {
  let text = texts.get(record)
  if (text === undefined) texts.set(record, (text = JSON.stringify(record)))
  return text
}

function read(text: string): StoredRecord {
  const record = JSON.parse(text) as StoredRecord
  texts.set(record, text)
  return record
}

const compare = (a: string | number, b: string | number) => (a < b ? -1 : a > b ? 1 : 0)

/** Oldest first, and by their reference numbers those of the same time. */
const byAge = (a: StoredRecord, b: StoredRecord) =>
  compare(Number(a.creationDate ?? 0), Number(b.creationDate ?? 0)) ||
  compare(String(a.uniqueName ?? a._id), String(b.uniqueName ?? b._id))

/**
 * JSON records on disk, in collections named by their REST path, answered from memory. Collections whose
 * name begins with "#" belong to the server itself and have no address.
 */
export class Store {
  private readonly database: RootDatabase<string, string[]>
  private readonly collections = new Map<string, Collection>()
  private writes: Promise<unknown> = Promise.resolve()
  private undo?: (() => void)[]
  /** Since the checkpoint: how the collections that were written to looked before. */
  private originals?: Map<string, Collection>

  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true })
    this.database = open({ path: Store.fileIn(folder), encoding: 'string' })
  }

  static fileIn = (folder: string): string => join(folder, 'records.mdb')

  /** A copy of everything that is on disk. Writing much at once to a compacted one makes Node.js crash. */
  backup = (file: string): Promise<void> => this.database.backup(file, false)

  collection(name: string): Collection {
    let collection = this.collections.get(name)
    if (!collection) {
      const range = this.database.getRange({ start: [name], end: [name, '\uffff'] })
      const records = [...range.map(({ value }) => read(value))].toSorted(byAge)
      collection = new Map(records.map((record) => [record._id, record] as const))
      this.collections.set(name, collection)
    }
    return collection
  }

  get<Kind extends StoredRecord>(name: string, id: string): Kind | undefined {
    return this.collection(name).get(id) as Kind | undefined
  }

  all<Kind extends StoredRecord>(name: string): Kind[] {
    return [...this.collection(name).values()] as Kind[]
  }

  /** As they were at the checkpoint. */
  samples = (name: string): StoredRecord[] => [
    ...(this.originals?.get(name) ?? this.collection(name)).values(),
  ]

  put<Kind extends StoredRecord>(name: string, record: Kind): Kind {
    this.remember(name, record._id)
    this.collection(name).set(record._id, record)
    this.follow(this.database.put([name, record._id], textOf(record)))
    return record
  }

  putAll(name: string, records: StoredRecord[]): void {
    this.keepOriginal(name)
    this.database.transactionSync(() => {
      for (const record of records) {
        this.collection(name).set(record._id, record)
        this.database.putSync([name, record._id], textOf(record))
      }
    })
  }

  remove(name: string, id: string): void {
    this.remember(name, id)
    this.collection(name).delete(id)
    this.follow(this.database.remove([name, id]))
  }

  /** The next number of a sequence that begins at 1 and survives a restart. */
  next(sequence: string): number {
    const last = this.get<StoredRecord & { value: number }>('#sequences', sequence)?.value ?? 0
    return this.put('#sequences', { _id: sequence, value: last + 1 }).value
  }

  /** Reads everything from the disk again, which puts it in order. */
  refresh(): void {
    this.collections.clear()
  }

  /** Marks the state that `restore` goes back to. */
  checkpoint(): void {
    this.originals = new Map()
  }

  /** Takes back every write since the checkpoint; what was not written to costs nothing. */
  restore(): void {
    for (const [name, original] of this.originals ?? []) {
      const current = this.collection(name)
      for (const id of current.keys()) if (!original.has(id)) this.follow(this.database.remove([name, id]))
      for (const [id, record] of original)
        if (current.get(id) !== record) this.follow(this.database.put([name, id], textOf(record)))
      this.collections.set(name, original)
    }
    this.originals?.clear()
  }

  /** Settles when everything written so far is on disk. */
  async saved(): Promise<void> {
    await this.writes
  }

  async close(): Promise<void> {
    await this.saved()
    await this.database.close()
  }

  /** Takes back what `change` wrote when it fails half-way. */
  together<Result>(change: () => Result): Result {
    const undo: (() => void)[] = []
    this.undo = undo
    try {
      return change()
    } catch (error) {
      this.undo = undefined
      for (const step of undo.toReversed()) step()
      throw error
    } finally {
      this.undo = undefined
    }
  }

  private keepOriginal(name: string): void {
    if (this.originals && !this.originals.has(name)) this.originals.set(name, new Map(this.collection(name)))
  }

  private remember(name: string, id: string): void {
    this.keepOriginal(name)
    const old = this.get(name, id)
    this.undo?.push(() => (old ? this.put(name, old) : this.remove(name, id)))
  }

  private follow(write: Promise<boolean>): void {
    this.writes = Promise.all([this.writes, write])
  }
}
