import type { IncomingMessage } from 'node:http'
import type { Store } from '../../demo-server/records/store.ts'
import type { Passing } from '../../demo-server/testing/line.ts'
import type { SoakWrite } from '../../tests/samples/soakClient.ts'

/** A write of which the user was told that it is saved or queued. */
export interface Made extends SoakWrite {
  email: string
}

const writePaths = /^\/rest\/tulan\/(non-conformity|resource\/binary-resource)$/
const knownHeaders = ['x-offline-enabled', 'x-entity-id', 'x-offline-sync-replay']

/** Each write carries its number in its description. */
export const markOf = (number: number) => `soak write ${number}`

/** Watches what the server stores, and in whose session, without asking the client. */
export function createWitness(store: Store) {
  const emailsByCookie = new Map<string, string | null>()
  const stored: { number: number; email?: string | null; request: Passing }[] = []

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
  }

  function isKept({ kind, record, photo }: Made, made: Made[]): boolean {
    if (kind === 'photo')
      return store.get('#files', record._id)?.data === Buffer.from(photo!.bytes).toString('base64')
    const last = made.findLast((one) => one.record._id === record._id)!
    return store.get('non-conformity', record._id)?.description === last.record.description
  }

  function isAsMade({ headers, body }: Passing, { kind, record }: Made): boolean {
    if (Object.keys(headers).some((name) => name.startsWith('x-') && !knownHeaders.includes(name)))
      return false
    return kind === 'photo'
      ? !/"_(queued|offline)/.test(String(body))
      : String(body) === JSON.stringify(record)
  }

  /** The numbers of the writes that went wrong, by what went wrong. */
  function faultsOf(made: Made[]) {
    const numbers = (isFaulty: (write: (typeof stored)[number], index: number) => boolean) =>
      stored.filter(isFaulty).map(({ number }) => number)
    const before = (index: number) => stored.slice(0, index)
    return {
      lost: [...made.keys()].filter(
        (number) => !stored.some((one) => one.number === number) || !isKept(made[number]!, made),
      ),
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

  return { see, faultsOf }
}

export const isWrite = ({ method, path }: Passing): boolean => method !== 'GET' && writePaths.test(path)
