import type { IncomingMessage, Server } from 'node:http'
import { parse } from 'hono/utils/cookie'
import { WebSocketServer, type WebSocket } from 'ws'
import type { User } from '../context.ts'

const pingInterval = 30_000

/** The channel over which the server tells open pages something. */
export class Push {
  private readonly sockets = new WebSocketServer({ noServer: true })
  private readonly users = new WeakMap<WebSocket, User>()
  private readonly pings = setInterval(() => this.broadcast({ type: 'ping' }), pingInterval)

  /** Accepts the pages of signed-in users. */
  listen(server: Server, findUser: (cookies: Record<string, string>) => User | undefined): void {
    server.on('upgrade', (request: IncomingMessage, socket, head) => {
      const user = findUser(parse(request.headers.cookie ?? ''))
      const known = request.url?.split('?')[0] === '/wsatmosphere'
      if (!known || !user) {
        socket.end(`HTTP/1.1 ${known ? '401 Unauthorized' : '404 Not Found'}\r\nConnection: close\r\n\r\n`)
        return
      }
      this.sockets.handleUpgrade(request, socket, head, (page) => {
        this.users.set(page, user)
        page.on('error', () => page.terminate())
      })
    })
  }

  /** Sends a message to the pages of all users, or of those that are chosen. */
  broadcast(message: object, chosen: (user: User) => boolean = () => true): void {
    const text = JSON.stringify(message)
    for (const page of this.sockets.clients) if (chosen(this.users.get(page)!)) page.send(text)
  }

  close(): void {
    clearInterval(this.pings)
    for (const page of this.sockets.clients) page.terminate()
  }
}
