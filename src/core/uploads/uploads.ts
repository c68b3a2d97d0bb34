import { shallowReactive, toRaw } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import { events } from '@/ui/events'
import { offline } from '@/core/http/hooks'
import { myupload, type UploadCall, uploadRequest } from './myupload'

declare module '@/ui/events' {
  interface AppEvents {
    /** New files of this record are stored, and none is on its way any more. */
    UploadFileCompleted: { ownerId: string }
  }
}

export interface FileToSend extends Omit<UploadCall, 'onProgress' | 'signal'> {
  /** What the user knows it by. */
  name: string
  /** The records that it belongs to. */
  ownerIds?: readonly string[]
  /** Gets what the server made of the file, also when that took several tries. */
  onStored?(answer: unknown): void
}

export interface Upload {
  readonly id: number
  readonly file: FileToSend
  state: 'waiting' | 'running' | 'stored' | 'failed' | 'cancelled'
  /** In percent. */
  progress: number
  stop(): void
}

/** What files belong to that are sent after a save, where it is not the saved record alone. */
export interface SendTarget {
  entityRefs?: readonly { _id: string; name?: string; type?: string }[]
  ownerId?: string
  _offlineEnabled?: boolean
}

/** Files that were chosen in a form and wait for its record to be saved. */
export interface ChosenFiles {
  record(): object | undefined
  isEmpty?(): boolean
  /** What `send` will send, as far as that is known now. */
  toSend?(record: TulanRecord, target: SendTarget): FileToSend[]
  send(record: TulanRecord, target: SendTarget): Promise<readonly Upload[]>
}

/** More would leave no connection for the page itself. */
const mostAtOnce = 3

/** Those on their way, and those that failed and can be tried again. */
const list = shallowReactive<Upload[]>([])
const runs = new Map<Upload, Promise<void>>()
const chosen = new Set<ChosenFiles>()
const changedOwners = new Set<string>()
const queue: (() => void)[] = []
let running = 0
let lastId = 0

function takeTurn(): Promise<void> | void {
  if (running === mostAtOnce) return new Promise((resolve) => queue.push(resolve))
  running++
}

function endTurn(): void {
  const next = queue.shift()
  if (next) next()
  else running--
}

async function send(upload: Upload): Promise<void> {
  const stopper = new AbortController()
  const { signal } = stopper
  Object.assign(upload, { state: 'waiting', progress: 0, stop: () => stopper.abort() })
  await takeTurn()
  upload.state = 'running'
  function onProgress(percent: number): void {
    upload.progress = percent
    // Nobody is signed out in the middle of a long one.
    events.emit('activity')
  }
  const result = !signal.aborted && (await myupload({ ...upload.file, signal, onProgress }))
  if (result && result.ok) {
    upload.state = 'stored'
    upload.file.onStored?.(result.data)
  } else upload.state = signal.aborted ? 'cancelled' : 'failed'
}

const ownersOf = ({ file }: Upload) => file.ownerIds ?? []
const runsOf = (ownerId: string) =>
  [...runs].filter(([upload]) => ownersOf(upload).includes(ownerId)).map(([, run]) => run)

function remove(upload: Upload): void {
  const index = list.indexOf(upload)
  if (index >= 0) list.splice(index, 1)
}

function tellOwners(upload: Upload): void {
  // The server may have what was stopped at its very end: the lists are read again.
  const mayBeStored = upload.state === 'stored' || (upload.state === 'cancelled' && upload.progress === 100)
  for (const ownerId of ownersOf(upload)) {
    if (mayBeStored) changedOwners.add(ownerId)
    if (!runsOf(ownerId).length && changedOwners.delete(ownerId))
      events.emit('UploadFileCompleted', { ownerId })
  }
}

function start(upload: Upload): Promise<void> {
  const letGo = offline.hold(uploadRequest(upload.file))
  const run = send(upload).finally(() => {
    letGo(upload.state === 'stored')
    endTurn()
    runs.delete(upload)
    if (upload.state !== 'failed') remove(upload)
    tellOwners(upload)
  })
  runs.set(upload, run)
  return run
}

const isSame = (one: TulanRecord | undefined, other: TulanRecord) =>
  !!one && (toRaw(one) === toRaw(other) || (!!one._id && one._id === other._id))
const chosenFor = (record: TulanRecord) => [...chosen].filter((files) => isSame(files.record(), record))

/** Files on their way to the server, whatever becomes of the page that sent them. */
export const uploads = {
  list: list as readonly Upload[],

  /** Settles when each file is stored or has failed; a failed one stays in the list. */
  async start(files: readonly FileToSend[]): Promise<readonly Upload[]> {
    const started = files.map((file): Upload =>
      shallowReactive({ id: ++lastId, file, state: 'waiting', progress: 0, stop: () => {} }),
    )
    list.push(...started)
    await Promise.all(started.map(start))
    return started
  },

  async retry(upload: Upload): Promise<void> {
    if (upload.state === 'failed') await start(upload)
  },

  /** Stops an upload, or gives up one that failed. */
  cancel(upload: Upload): void {
    upload.stop()
    remove(upload)
  },

  /** For a record that is deleted. */
  cancelOf(recordId: string): void {
    for (const upload of [...list]) if (upload.file.recordId === recordId) uploads.cancel(upload)
  },

  /** Answers with the function that forgets them. */
  choose(files: ChosenFiles): () => void {
    chosen.add(files)
    return () => chosen.delete(files)
  },

  /** Whether files wait for this record to be saved. */
  hasChosen: (record: TulanRecord): boolean => chosenFor(record).some((files) => !files.isEmpty?.()),

  /** What was chosen for a record, before it is saved. */
  toSend: (record: TulanRecord, target: SendTarget = {}): FileToSend[] =>
    chosenFor(record).flatMap((files) => files.toSend?.(record, target) ?? []),

  /** Sends what was chosen for a record, now that the server has it. */
  async send(record: TulanRecord, target: SendTarget = {}): Promise<readonly Upload[]> {
    return (await Promise.all(chosenFor(record).map((files) => files.send(record, target)))).flat()
  },

  /** Settles once no file of the record is on its way any more, whatever became of it. */
  async settled(ownerId: string): Promise<void> {
    for (let left = runsOf(ownerId); left.length; left = runsOf(ownerId)) await Promise.all(left)
  },

  /** Sends again what has failed for a record. Answers whether the server has all its files then. */
  async finish(ownerId: string): Promise<boolean> {
    const failed = () =>
      list.filter((upload) => upload.state === 'failed' && ownersOf(upload).includes(ownerId))
    await Promise.all(failed().map(uploads.retry))
    await uploads.settled(ownerId)
    return !failed().length
  },
}

// Unless the device keeps them until they are answered, their files are nowhere else.
window.addEventListener('beforeunload', (event) => {
  if (list.some(({ state }) => state === 'failed' || !offline.keepsFiles())) event.preventDefault()
})
