import type { MiddlewareHandler } from 'hono'
import type { Env } from '../context.ts'
import { recordTypes } from './recordTypes.ts'
import type { Store, StoredRecord } from './store.ts'

type Fields = Record<string, unknown>

/** The fields that a kind of object has anywhere among the samples, each with those of the objects in it. */
type Shape = Map<string, Shape>

/** Other names are the keys of a map, such as ids, which a server doesn't fill up. */
const fieldName = /^(?![0-9a-f]{24}$)_?[a-z][a-zA-Z0-9]*$/

const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null

function partOf(shape: Shape, name: string): Shape {
  const part = shape.get(name) ?? new Map<string, Shape>()
  shape.set(name, part)
  return part
}

/** Objects of different classes may stand in one list. */
const shapeOf = (shape: Shape, { _class }: Fields): Shape =>
  typeof _class === 'string' ? partOf(shape, `class ${_class}`) : shape

function learn(shape: Shape, value: unknown): void {
  if (Array.isArray(value)) for (const item of value) learn(shape, item)
  else if (isObject(value)) {
    const own = shapeOf(shape, value)
    for (const [name, inner] of Object.entries(value))
      if (fieldName.test(name)) learn(partOf(own, name), inner)
  }
}

function filled(shape: Shape, value: unknown): unknown {
  if (Array.isArray(value)) return value.map((item) => filled(shape, item))
  if (!isObject(value)) return value
  const own = shapeOf(shape, value)
  const answer = { ...value }
  for (const [name, part] of own)
    if (fieldName.test(name)) answer[name] = value[name] === undefined ? null : filled(part, value[name])
  return answer
}

const pathOf = (className: string): string | undefined => {
  for (const { path, keptIn, className: whole } of recordTypes.values())
    if (whole === className || (className.startsWith('.') && whole.endsWith(className))) return keptIn ?? path
  return undefined
}

/** Longer lists are for measuring the client, not this. */
const mostFilled = 1000
const isFilled = (index: number) => index % 2 === 0 && index < mostFilled

/**
 * Writes `null` for what a record lacks and others of its type have, as many a server does: in every other
 * record of a list, so that the client meets both.
 */
export class Nulls {
  private readonly shapes = new Map<string, Shape>()
  private readonly paths = new Map<string, string | undefined>()
  private readonly known = new WeakMap<StoredRecord, StoredRecord>()

  constructor(private readonly store: Store) {}

  private shape(path: string): Shape {
    let shape = this.shapes.get(path)
    if (!shape) {
      this.shapes.set(path, (shape = new Map()))
      learn(shape, this.store.samples(path))
    }
    return shape
  }

  private pathOf(className: string): string | undefined {
    if (!this.paths.has(className)) this.paths.set(className, pathOf(className))
    return this.paths.get(className)
  }

  of(record: StoredRecord): StoredRecord {
    const path = this.pathOf(String(record._class))
    if (!path) return record
    const known = this.known.get(record) ?? (filled(this.shape(path), record) as StoredRecord)
    this.known.set(record, known)
    return known
  }

  inList = (records: StoredRecord[]): StoredRecord[] =>
    records.map((record, index) => (isFilled(index) ? this.of(record) : record))

  /** The records may stand within an answer, which has `null` for what it lacks itself. */
  inAnswer(answer: unknown, depth = 2): unknown {
    if (Array.isArray(answer))
      return answer.map((item: unknown, index) => (isFilled(index) ? this.inAnswer(item, depth) : item))
    if (!isObject(answer)) return answer
    if (answer._class) return this.of(answer as StoredRecord)
    const fields = Object.entries(answer).map(([name, value]) => [
      name,
      value === undefined ? null : depth ? this.inAnswer(value, depth - 1) : value,
    ])
    return Object.fromEntries(fields)
  }

  middleware: MiddlewareHandler<Env> = async (c, next) => {
    const json = c.json.bind(c) as (answer: unknown, ...rest: unknown[]) => Response
    c.json = ((answer: unknown, ...rest: unknown[]) => json(this.inAnswer(answer), ...rest)) as typeof c.json
    await next()
  }
}
