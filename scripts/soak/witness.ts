import type { IncomingMessage } from 'node:http'
import type { Store } from '../../demo-server/records/store.ts'
import type { Passing } from '../../demo-server/testing/line.ts'
import type { SoakWrite } from '../../tests/samples/soakClient.ts'

/** A write that the user has made; unless it is untold, it was said to be saved or queued. */
export interface Made extends SoakWrite {
  email: string
  /** Typed into the form, which gives it its id. Its photo is the next write. */
  isNearMiss?: boolean
  /** The page was gone before it told whether the write is saved. */
  isUntold?: boolean
}

const writePaths = /^\/rest\/tulan\/(non-conformity|near-miss|resource\/binary-resource)$/
const findings = '/rest/tulan/non-conformity'
const idIn = (body: Buffer) => (JSON.parse(String(body)) as { _id: string })._id
/** Beside the file, in the form that carries it. */
const fileIdIn = (body: Buffer) => /"_id":"(\w{24})"/.exec(body.toString('latin1'))?.[1]
const knownHeaders = ['x-offline-enabled', 'x-entity-id', 'x-offline-sync-replay']

/** Each write carries its number in its description. */
export const markOf = (number: number) => `soak write ${number}`

/**
 * Watches what the server stores, and in whose session, without asking the client. A colleague goes on with every
 * second record once it is stored.
 */
export function createWitness(store: Store) {
  const emailsByCookie = new Map<string, string | null>()
  const stored: { number: number; email?: string | null; request: Passing }[] = []

  /** All that the colleague has entered, by record. */
  const entered = new Map<string, string>()
  /** Records that the phone has read since it last stored them. No server could keep such a save from undoing an edit. */
  const beingEdited = new Set<string>()

  function pass({ method, path, body }: Passing): void {
    const [, id] = /^\/rest\/tulan\/non-conformity\/(\w{24})$/.exec(path) ?? []
    if (id) beingEdited.add(id)
    else if (method === 'PUT' && path === findings) beingEdited.delete(idIn(body))
  }

  function editAsColleague({ path, body }: Passing): void {
    const record = path === findings && store.get('non-conformity', idIn(body))
    if (!record || beingEdited.has(record._id) || stored.length % 2) return
    const addTo = (text: unknown) => `${text ?? ''}Colleague's text ${stored.length}. `
    entered.set(record._id, addTo(entered.get(record._id)))
    store.put('non-conformity', { ...record, assessment: addTo(record.assessment) })
  }

  function see(request: Passing, answer: IncomingMessage): void {
    if (answer.statusCode !== 200) return
    const text = request.body.toString('latin1')
    if (request.path === '/rest/login')
      for (const cookie of answer.headers['set-cookie'] ?? [])
        emailsByCookie.set(cookie.split(';')[0]!, new URLSearchParams(text).get('AccountName'))
    const [, number] = (writePaths.test(request.path) && /soak write (\d+)/.exec(text)) || []
    if (!number) return
    const session = request.headers.cookie?.split('; ').find((cookie) => emailsByCookie.has(cookie))
    stored.push({ number: Number(number), email: session && emailsByCookie.get(session), request })
    editAsColleague(request)
  }

  function isKept({ kind, record, photo, isNearMiss }: Made, made: Made[], { body }: Passing): boolean {
    if (isNearMiss) return store.get('near-miss', idIn(body))?.description === record.description
    if (kind === 'photo')
      return store.get('#files', fileIdIn(body)!)?.data === Buffer.from(photo!.bytes).toString('base64')
    const states = made.filter((one) => one.record._id === record._id)
    const last = states.findLastIndex(({ isUntold }) => !isUntold)
    const description = store.get('non-conformity', record._id)?.description
    return states.slice(last).some((one) => one.record.description === description)
  }

  function isAsMade({ headers, body }: Passing, { kind, record, isNearMiss }: Made): boolean {
    if (Object.keys(headers).some((name) => name.startsWith('x-') && !knownHeaders.includes(name)))
      return false
    if (/"_(queued|offline)/.test(String(body))) return false
    if (kind === 'photo') return true
    const sent = JSON.parse(String(body)) as Record<string, unknown>
    if (isNearMiss) return sent.description === record.description
    return Object.entries(record).every(
      ([name, value]) => JSON.stringify(sent[name]) === JSON.stringify(value),
    )
  }

  /** The numbers of the writes that went wrong, by what went wrong. */
  function faultsOf(made: Made[], { isDrained }: { isDrained: boolean }) {
    const numbers = (isFaulty: (write: (typeof stored)[number], index: number) => boolean) =>
      stored.filter(isFaulty).map(({ number }) => number)
    const before = (index: number) => stored.slice(0, index)
    const requestOf = (number: number) => stored.find((one) => one.number === number)?.request
    return {
      // What the phone still holds is not lost.
      lost: [...(isDrained ? made : []).entries()].flatMap(([number, write]) => {
        const request = requestOf(number)
        return (request && isKept(write, made, request)) || write.isUntold ? [] : number
      }),
      'stored without its photo, or that without it': [...(isDrained ? made : []).entries()].flatMap(
        ([number, { isNearMiss }]) =>
          isNearMiss && !requestOf(number) !== !requestOf(number + 1) ? number : [],
      ),
      "undone, of a colleague's": [...entered]
        .filter(([id, assessment]) => store.get('non-conformity', id)?.assessment !== assessment)
        .map(([id]) => made.findIndex(({ record }) => record._id === id)),
      doubled: numbers(({ number }, index) => before(index).some((one) => one.number === number)),
      'out of order': numbers(({ number, email }, index) =>
        before(index).some((one) => one.email === email && one.number > number),
      ),
      foreign: numbers(({ number, email }) => email !== made[number]?.email),
      'sent with other fields or headers': numbers(
        ({ number, request }) => !isAsMade(request, made[number]!),
      ),
    }
  }

  return { pass, see, faultsOf, countEdits: () => entered.size }
}

/** Where the record of a write is read; a photo has no such place. */
export const readOf = ({ path, body }: Passing): string =>
  path.endsWith('/binary-resource') ? '' : `${path}/${idIn(body)}`

export const isWrite = ({ method, path }: Passing): boolean => method !== 'GET' && writePaths.test(path)
