import { randomUUID } from 'node:crypto'
import type { IncomingMessage, Server } from 'node:http'
import { Hono, type MiddlewareHandler } from 'hono'
import { parse } from 'hono/utils/cookie'
import { stream } from 'hono/streaming'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Env, User } from '../context.ts'

/** Half the time after which a page gives a silent connection up. */
const pingInterval = 30_000
/** A page pauses for a minute after each message that it has polled. */
const pollerLifetime = 150_000

/** The pages of one session that can't open a socket. */
interface Poller {
  user: User
  lastSeen: number
  /** What was sent while none of them was asking. */
  missed: string[]
  waiting: Set<(text: string) => void>
}

/** A page that asks for it gets its id, a heartbeat interval (none) and the heartbeat's text first. */
function handshakeFor(address = ''): string | undefined {
  const query = new URL(address, 'http://server').searchParams
  const isNew = (query.get('X-Atmosphere-tracking-id') ?? '0') === '0'
  return isNew && query.get('X-atmo-protocol') === 'true' ? `${randomUUID()}|0|X|` : undefined
}

/**
 * The channel over which the server tells open pages something, by a socket or by long polling.
 *
 * @example
 * services.push.send(user._id, { type: 'NOTIFICATION', notification })
 */
export class Push {
  private readonly sockets = new WebSocketServer({ noServer: true })
  private readonly users = new WeakMap<WebSocket, User>()
  private readonly pollers = new Map<string, Poller>()
  private readonly pings = setInterval(() => this.keepAlive(), pingInterval)

  /** Accepts the sockets of signed-in users. */
  listen(server: Server, findUser: (cookies: Record<string, string>) => User | undefined): void {
    server.on('upgrade', (request: IncomingMessage, socket, head) => {
      socket.on('error', () => socket.destroy())
      const user = findUser(parse(request.headers.cookie ?? ''))
      const known = request.url?.split('?')[0] === '/wsatmosphere'
      if (!known || !user) {
        socket.end(`HTTP/1.1 ${known ? '401 Unauthorized' : '404 Not Found'}\r\nConnection: close\r\n\r\n`)
        return
      }
      this.sockets.handleUpgrade(request, socket, head, (page) => {
        this.users.set(page, user)
        page.on('error', () => page.terminate())
        const handshake = handshakeFor(request.url)
        if (handshake) page.send(handshake)
      })
    })
  }

  /** Long polling, and the notice of a page that leaves. */
  routes(signedIn: MiddlewareHandler<Env>): Hono<Env> {
    return new Hono<Env>()
      .on(['GET', 'POST'], ['/wsatmosphere', '/httpatmosphere'], async (c, next) =>
        c.req.query('X-Atmosphere-Transport') === 'close' ? c.body(null, 204) : next(),
      )
      .get('/httpatmosphere', signedIn, (c) => {
        const poller = this.pollerOf(c.var.session._id, c.var.user)
        c.header('Content-Type', 'application/json; charset=utf-8')
        c.header('Cache-Control', 'no-store')
        const ready = handshakeFor(c.req.url) ?? poller.missed.shift()
        if (ready) return c.body(ready)
        return stream(c, async (answer) => {
          const message = new Promise<string>((resolve) => {
            poller.waiting.add(resolve)
            answer.onAbort(() => void poller.waiting.delete(resolve))
          })
          // The page counts as connected when the answer begins.
          await answer.write(' ')
          await answer.write(await message)
        })
      })
  }

  private pollerOf(sessionId: string, user: User): Poller {
    const poller = this.pollers.get(sessionId) ?? { user, lastSeen: 0, missed: [], waiting: new Set() }
    poller.lastSeen = Date.now()
    this.pollers.set(sessionId, poller)
    return poller
  }

  /** Sends a message to the open pages of one user. */
  send(userId: string, message: object): void {
    this.broadcast(message, ({ _id }) => _id === userId)
  }

  /** Sends a message to the pages of all users, or of those that are chosen. */
  broadcast(message: object, chosen: (user: User) => boolean = () => true): void {
    const text = JSON.stringify(message)
    for (const page of this.sockets.clients) if (chosen(this.users.get(page)!)) page.send(text)
    for (const poller of this.pollers.values()) {
      if (!chosen(poller.user)) continue
      if (poller.waiting.size) answerPolls(poller, text)
      else poller.missed.push(text)
    }
  }

  /** How many pages of a user would hear a message now; a test waits for one before it sends. */
  listeners(userId: string): number {
    const sockets = [...this.sockets.clients].filter((page) => this.users.get(page)!._id === userId)
    const pollers = [...this.pollers.values()].filter(({ user }) => user._id === userId)
    return pollers.reduce((sum, { waiting }) => sum + waiting.size, sockets.length)
  }

  private keepAlive(): void {
    for (const page of this.sockets.clients) page.send(JSON.stringify({ type: 'ping' }))
    for (const [sessionId, poller] of this.pollers) {
      // After an empty answer the page asks again at once.
      answerPolls(poller, '')
      if (poller.lastSeen + pollerLifetime < Date.now()) this.pollers.delete(sessionId)
    }
  }

  /** Cuts all pages off, as a restart would. */
  disconnect(): void {
    for (const page of this.sockets.clients) page.terminate()
    for (const poller of this.pollers.values()) answerPolls(poller, '')
    this.pollers.clear()
  }

  close(): void {
    clearInterval(this.pings)
    this.disconnect()
  }
}

function answerPolls({ waiting }: Poller, text: string): void {
  for (const answer of waiting) answer(text)
  waiting.clear()
}
