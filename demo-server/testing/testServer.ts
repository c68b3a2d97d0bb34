/*
 * Gives a test file its own running server and clients that talk to it over real HTTP. useServer
 * registers the hooks: one start before the tests, a reset before each, and closing and clean-up
 * at the end. A Client sends its requests through one method, which carries the session cookie
 * forward and turns the reply into an Answer. The server exists only once beforeAll has run, so
 * clients hold a function that finds it and not the server itself.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import { parseAnswer } from '../../src/core/http/json.ts'
import { passwordForm } from '../session/passwords.ts'
import { sampleEmail, samplePassword } from '../seed/accounts.ts'
import { startServer, type RunningServer, type ServerOptions } from '../server.ts'

export interface Answer {
  status: number
  // Whatever the server sent; the tests say what they expect of it.
  data: unknown
  headers: Headers
}

/** A browser's part: keeps the session cookie between requests. */
export class Client {
  cookie = ''

  constructor(private readonly server: () => RunningServer) {}

  async send(method: string, path: string, body?: unknown): Promise<Answer> {
    // fetch names the content type of a form itself, so the JSON header is set for other bodies
    // alone.
    const isForm = body instanceof URLSearchParams
    const answer = await fetch(`${this.server().url}/${path}`, {
      method,
      redirect: 'manual',
      headers: { cookie: this.cookie, ...(body && !isForm ? { 'Content-Type': 'application/json' } : {}) },
      body: isForm || body === undefined ? body : JSON.stringify(body),
    })
    // The cookie is replaced, not added to: of several in one answer the last stays, as name=value
    // without its attributes.
    for (const cookie of answer.headers.getSetCookie()) this.cookie = cookie.split(';')[0]!
    const text = await answer.text()
    const isJson = answer.headers.get('Content-Type')?.includes('json')
    return { status: answer.status, data: isJson && text ? parseAnswer(text) : text, headers: answer.headers }
  }

  get = (path: string) => this.send('GET', `rest/${path}`)
  post = (path: string, body: unknown) => this.send('POST', `rest/${path}`, body)
  put = (path: string, body: unknown) => this.send('PUT', `rest/${path}`, body)
  delete = (path: string) => this.send('DELETE', `rest/${path}`)

  signIn(account: string, fields: Record<string, string> = {}): Promise<Answer> {
    // The given fields come last, so a test can send another Password in place of the sample one.
    const form = { AccountName: sampleEmail(account), Password: passwordForm(samplePassword), ...fields }
    return this.post('login', new URLSearchParams(form))
  }
}

/** A server with its own data for the tests of one file, and signed-in clients for it. */
export function useServer(options: Partial<ServerOptions> = {}) {
  // Made when useServer is called, with a random suffix, so test files running side by side share
  // no data.
  const folder = mkdtempSync(join(tmpdir(), 'demo-server-'))
  let server: RunningServer
  beforeAll(async () => {
    server = await startServer({ port: 0, dataFolder: folder, control: true, quiet: true, ...options })
    // The first server of the day makes the samples.
  }, 60_000)
  beforeEach(() => server.control!.reset())
  afterAll(async () => {
    await server.close()
    rmSync(folder, { recursive: true })
  })

  const newClient = () => new Client(() => server)
  return {
    get: () => server,
    newClient,
    async signIn(account: string): Promise<Client> {
      const client = newClient()
      await client.signIn(account)
      return client
    },
  }
}
