import { createServer, type IncomingMessage, request as forward, type ServerResponse } from 'node:http'
import { type AddressInfo, connect, type Socket } from 'node:net'
import { buffer } from 'node:stream/consumers'
import { setTimeout as pause } from 'node:timers/promises'

export interface Passing {
  method: string
  /** With its parameters. */
  path: string
  headers: IncomingMessage['headers']
  body: Buffer
}

/**
 * "lost": the server never gets it. "unanswered": it does its work, and the answer is lost. The server may also be
 * "busy" (503), "failing" (500), or have "refused" it (409).
 */
export type Mishap = 'lost' | 'unanswered' | 'busy' | 'failing' | 'refused'

/** A browser repeats a request whose connection just closes, but not one whose answer is broken. */
const breakOff = (socket: Socket | null) =>
  socket?.end('HTTP/1.1 200 OK\r\nContent-Length: 1\r\nContent-Length: 2\r\n\r\n', () => socket.destroy())

/**
 * The connection between browser and server, which a test can cut: unlike the browser's own switch this
 * reaches the service worker too, and tells the page nothing.
 */
export async function openLine(serverUrl: string) {
  const { hostname: host, port } = new URL(serverUrl)
  const sockets = new Set<Socket>()
  let isUp = true

  async function pass(request: IncomingMessage, response: ServerResponse): Promise<unknown> {
    const { method = 'GET', url: path = '/', headers } = request
    const passing = { method, path, headers, body: await buffer(request) }
    const mishap = await line.disturb(passing)
    if (request.socket.destroyed) return
    if (mishap === 'lost') return breakOff(response.socket)
    if (mishap === 'busy') return response.writeHead(503).end()
    if (mishap === 'failing') return response.writeHead(500).end()
    if (mishap === 'refused') return response.writeHead(409).end()
    await pause(line.workFor(passing))
    const answer = await new Promise<IncomingMessage>((resolve, reject) =>
      forward({ host, port, method, path, headers }, resolve).on('error', reject).end(passing.body),
    )
    const body = await buffer(answer)
    line.onAnswer(passing, answer)
    if (mishap === 'unanswered') return breakOff(response.socket)
    return response.writeHead(answer.statusCode!, answer.headers).end(body)
  }

  const proxy = createServer(
    (request, response) => void pass(request, response).catch(() => response.destroy()),
  )
  proxy.on('connection', (socket) => {
    if (!isUp) return void socket.destroy()
    sockets.add(socket.on('close', () => sockets.delete(socket)))
  })
  proxy.on('upgrade', ({ url, headers }, socket) => {
    const upstream = connect(Number(port), host)
    const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}\r\n`)
    upstream.write(`GET ${url} HTTP/1.1\r\n${lines.join('')}\r\n`)
    socket.pipe(upstream).pipe(socket)
    for (const side of [socket, upstream])
      for (const ending of ['error', 'close']) side.on(ending, () => (socket.destroy(), upstream.destroy()))
  })
  await new Promise<void>((resolve) => proxy.listen(0, host, resolve))

  const line = {
    url: `http://${host}:${(proxy.address() as AddressInfo).port}`,
    /** A request is on its way until this settles; one that the browser has given up by then never arrives. */
    disturb: (_request: Passing): Mishap | undefined | Promise<Mishap | undefined> => undefined,
    /** How many milliseconds the server needs, also after the browser is gone. */
    workFor: (_request: Passing): number => 0,
    /** The server has answered, whether or not the browser learns of it. */
    onAnswer: (_request: Passing, _answer: IncomingMessage): void => {},
    /** To the browser the server is gone. */
    cut(): void {
      isUp = false
      for (const socket of sockets) breakOff(socket)
    },
    restore: (): void => void (isUp = true),
    async close(): Promise<void> {
      line.cut()
      await new Promise((resolve) => proxy.close(resolve))
    },
  }
  return line
}

export type Line = Awaited<ReturnType<typeof openLine>>
