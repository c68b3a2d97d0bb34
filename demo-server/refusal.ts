/*
 * Turns errors into JSON replies: a thrown `Refusal` keeps its own status and message key,
 * malformed input becomes 400, and the rest become 500.
 */
import { randomBytes } from 'node:crypto'
import type { Context } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'

/** A refusal that the client can explain: `SERVICE_MESSAGES.SERVER.<Def>`, filled with `DefParams`. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly Def: string,
    readonly DefParams?: unknown[],
  ) {
    super(Def)
  }
}

export const notFound = () => new Refusal(404, 'NO_DATA_FOUND')
export const forbidden = () => new Refusal(403, 'NOT_AUTHORIZED')

export function answerFailure(error: Error, c: Context): Response {
  // Four bytes give eight hex digits.
  const identifier = randomBytes(4).toString('hex').toUpperCase()
  if (error instanceof Refusal) {
    const { status, Def, DefParams } = error
    return c.json({ Def, DefParams, identifier }, status)
  }
  // Parsing broken JSON throws the first, decoding a broken percent escape the second.
  if (error instanceof SyntaxError || error instanceof URIError)
    return c.json({ Def: 'MALFORMED_REQUEST', identifier }, 400)
  // The client receives nothing but the identifier, which leads to this line.
  console.error(`${identifier} ${c.req.method} ${c.req.path}`, error)
  return c.json({ identifier }, 500)
}
