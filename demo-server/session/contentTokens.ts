import { randomBytes } from 'node:crypto'
import type { Context } from 'hono'
import type { Env } from '../context.ts'
import type { Store, StoredRecord } from '../records/store.ts'
import { Refusal } from '../refusal.ts'
import { day } from '../seed/random.ts'
import { keyOf } from './session.ts'

/** What a content token opens to whoever has its link. */
export type TokenType =
  | 'EMPLOYEE_INFO'
  | 'EMPLOYEE_TRAINING'
  | 'SUBCONTRACTOR_EMPLOYEE_INFO'
  | 'SUBCONTRACTOR_EMPLOYEE_TRAINING'

interface ContentToken extends StoredRecord {
  type: TokenType
  personId: string
  expires: number
}

interface NewToken {
  type: TokenType
  person: StoredRecord
  expires?: number
  /** Samples have one that can be typed. */
  token?: string
}

const path = '#contentTokens'

/** Answers with the token that goes into the address of a page, such as `tokened#/employee-info/<token>`. */
export function issueToken(store: Store, { type, person, ...given }: NewToken): string {
  const { expires = Date.now() + 30 * day, token = randomBytes(24).toString('base64url') } = given
  store.put<ContentToken>(path, { _id: keyOf(token), type, personId: person._id, expires })
  return token
}

/** Where an employee, or a subcontractor's, takes their trainings without an account, as it is sent to them. */
export function trainingLink(c: Context<Env>, store: Store, person: StoredRecord): string {
  const isOfSubcontractor = String(person._class).includes('SubcontractorEmployee')
  const type = isOfSubcontractor ? 'SUBCONTRACTOR_EMPLOYEE_TRAINING' : 'EMPLOYEE_TRAINING'
  const page = isOfSubcontractor ? 'subcontractor-employee-training' : 'employee-training'
  return `${new URL(c.req.url).origin}/tokened#/${page}/${issueToken(store, { type, person })}`
}

const findPerson = (store: Store, { type, personId }: ContentToken): StoredRecord | undefined =>
  store.get(type.startsWith('SUBCONTRACTOR') ? 'subcontractor-employee' : 'employee', personId)

/** Whom a token that still counts is about, for somebody signed in who scans its link. */
export function personBehind(store: Store, token: string): StoredRecord | undefined {
  const found = store.get<ContentToken>(path, keyOf(token))
  return found && found.expires > Date.now() ? findPerson(store, found) : undefined
}

/** Whose content the request's token opens, when it is of one of these types. */
export function personOf(c: Context<Env>, store: Store, ...types: TokenType[]): StoredRecord {
  const token = store.get<ContentToken>(path, keyOf(c.req.param('tokenId')!))
  if (!token || !types.includes(token.type)) throw new Refusal(401, 'TOKEN_NOT_SUITABLE')
  if (token.expires < Date.now()) throw new Refusal(401, 'TOKEN_EXPIRED')
  const person = findPerson(store, token)
  if (!person || person.archived) throw new Refusal(401, 'TOKEN_NOT_SUITABLE')
  return person
}
