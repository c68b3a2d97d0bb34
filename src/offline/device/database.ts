import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import type { DeviceRequest, Fields } from './requests'

/** The form of an upload: its text fields and its one file. */
export interface Upload {
  fields: Fields
  fileField: string
  fileName: string
  file: Blob
  /** Of the file itself, once it is sealed. */
  size?: number
  /** The record that it was chosen for, and goes with. */
  recordId?: string
}

/**
 * `unanswered`: the server may have done it, and would do it twice. `conflict`: it would replace what somebody else
 * has entered since.
 */
export interface Problem {
  reason: 'refused' | 'expired' | 'unanswered' | 'conflict'
  status?: number
  error?: unknown
}

/** A write that the server has not taken yet. */
export interface OfflineRequestRecord extends DeviceRequest {
  /** Gives the order in which writes are sent. */
  id: number
  headers: Record<string, string>
  entityId: string
  entityPath: string | null
  timestamp: number
  /** The user who made it; it is sent in no other session. */
  account: string
  /** The stored records as they were before this write changed them, by their ids. */
  before?: Record<string, Fields>
  upload?: Upload
  /** It was sent and no answer came. */
  mayBeStored?: boolean
  /** When it was last sent from the queue. */
  triedAt?: number
  /** Since when the server fails as it is asked about its record. */
  unclearSince?: number
  /** Why it is not sent until the user says so. */
  problem?: Problem
  /** When it first had a problem, and screens stopped showing it. */
  setAsideAt?: number
  /** The user has saved the record since, without this write's changes. */
  isOvertaken?: boolean
  /** The user has been told that it replaces what others have entered. */
  mayReplace?: boolean
  /** When the user asked to send it again. */
  resentAt?: number
  /** The lock of the page that is sending it, or about to. It is queued once somebody else gets that. */
  heldBy?: string
}

export interface OfflineQueryCacheRecord {
  cacheKey: string
  url: string
  cleanUrl: string
  method: string
  /** The body that was sent. */
  query?: unknown
  data: unknown
  timestamp: number
}

interface Schema extends DBSchema {
  requests: { key: number; value: OfflineRequestRecord }
  queryCache: { key: string; value: OfflineQueryCacheRecord }
}

/** Runs `work` on a connection of its own: a phone closes those that a page keeps while it sleeps. */
export async function withDatabase<Result>(
  work: (database: IDBPDatabase<Schema>) => Promise<Result>,
): Promise<Result> {
  const database = await openDB<Schema>('tulan-offline-queue', 2, {
    upgrade(database) {
      if (!database.objectStoreNames.contains('requests'))
        database.createObjectStore('requests', { keyPath: 'id', autoIncrement: true })
      if (!database.objectStoreNames.contains('queryCache'))
        database.createObjectStore('queryCache', { keyPath: 'cacheKey' })
    },
  })
  try {
    return await work(database)
  } finally {
    database.close()
  }
}
