import { type Context, Hono, type MiddlewareHandler } from 'hono'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import type { Env, Services } from '../context.ts'
import { unknownWords } from '../records/queryWords.ts'

/** What happens to requests whose path fits: a fixed answer, a delay, or no answer at all. */
export interface Rule {
  /** Path below `/rest/`, such as "tulan/incident/query"; "*" stands for anything. */
  path: string
  method?: string
  status?: number
  body?: unknown
  /** An HTML page in place of `body`, as a proxy would send it. */
  html?: string
  /** Milliseconds to wait first. */
  delay?: number
  /** The connection is closed without an answer. */
  vanish?: boolean
  /** The server does its work first: only its answer is replaced, or lost. */
  done?: boolean
  /** How many requests the rule is good for; all of them unless given. */
  times?: number
}

export interface SeenRequest {
  method: string
  path: string
  query: Record<string, string>
  headers: Record<string, string>
  body?: unknown
}

const escaped = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&')
const pathPattern = (path: string) => new RegExp(`^${path.split('*').map(escaped).join('.*')}$`)

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

function answerOf(rule: Rule, c: Context<Env>): Response | undefined {
  const { vanish, done, html, status, body } = rule
  if (vanish) {
    const { socket } = c.env.incoming
    // A browser repeats a request whose connection just closes, but not one whose answer is broken.
    if (done) socket.end('HTTP/1.1 200 OK\r\nContent-Length: 1\r\nContent-Length: 2\r\n\r\n')
    else socket.destroy()
    return RESPONSE_ALREADY_SENT
  }
  if (html) return new Response(html, { headers: { 'Content-Type': 'text/html; charset=UTF-8' } })
  if (status === undefined) return undefined
  const answer = body === undefined ? null : JSON.stringify(body)
  return new Response(answer, { status, headers: { 'Content-Type': 'application/json' } })
}

/** Switches with which a test disturbs the server and sees what was sent to it. */
export class Control {
  private rules: Rule[] = []
  readonly requests: SeenRequest[] = []
  readonly unknownWords = unknownWords

  addRule(...rules: Rule[]): void {
    this.rules.push(...rules)
  }

  clear(): void {
    this.rules = []
    this.requests.length = 0
    this.unknownWords.length = 0
  }

  private takeRule(method: string, path: string): Rule | undefined {
    const rule = this.rules.find(
      (rule) => (!rule.method || rule.method === method) && pathPattern(rule.path).test(path),
    )
    if (rule?.times !== undefined && --rule.times <= 0) this.rules.splice(this.rules.indexOf(rule), 1)
    return rule
  }

  middleware: MiddlewareHandler<Env> = async (c, next) => {
    const { method } = c.req
    const path = decodeURI(c.req.path).replace('/rest/', '')
    const isText = /json|urlencoded/.test(c.req.header('Content-Type') ?? '')
    const body = isText ? parsed(await c.req.text()) : undefined
    this.requests.push({ method, path, query: c.req.query(), headers: c.req.header(), body })

    const rule = this.takeRule(method, path)
    if (rule?.delay) await new Promise((resolve) => setTimeout(resolve, rule.delay))
    if (rule?.done) {
      await next()
      c.res = answerOf(rule, c) ?? c.res
      return
    }
    const answer = rule && answerOf(rule, c)
    if (answer) return answer
    await next()
  }
}

export function controlRoutes(control: Control, services: Services, reset: (data: boolean) => Promise<void>) {
  return new Hono<Env>()
    .post('/rules', async (c) => {
      const rules = await c.req.json<Rule | Rule[]>()
      control.addRule(...[rules].flat())
      return c.json({ value: true })
    })
    .get('/requests', (c) => c.json(control.requests))
    .get('/messages', (c) => c.json(services.outbox.messages))
    .get('/captcha/:check', (c) => c.json({ text: services.captchas.text(c.req.param('check')) }))
    .post('/info', async (c) => c.json(Object.assign(services.info, await c.req.json<object>())))
    .post('/broadcast', async (c) => {
      const message = await c.req.json<object>()
      const userId = c.req.query('userId')
      if (userId) services.push.send(userId, message)
      else services.push.broadcast(message)
      return c.json({ value: true })
    })
    .post('/reset', async (c) => {
      const { data = false } = parsed(await c.req.text()) as { data?: boolean }
      await reset(data)
      return c.json({ value: true })
    })
}
