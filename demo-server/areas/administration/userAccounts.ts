/*
 * Checks, creates and changes user accounts, and sends first passwords. `addUser` and `changeUser`
 * both copy sent fields from fixed lists and pass through `checkUser`, which compares tenants and
 * roles with those the acting user can reach. Neither touches passwords: callers run
 * `sendFirstPassword` once the user exists, as it needs the id.
 */
import { randomBytes } from 'node:crypto'
import { roles } from '../../access/roles.ts'
import { createUser, type Tenant } from '../../access/tenants.ts'
import type { Services, User } from '../../context.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import type { Store } from '../../records/store.ts'
import { forbidden, Refusal } from '../../refusal.ts'
import { passwordForm } from '../../session/passwords.ts'

/**
 * The index signature admits any field, so nothing of this type should reach the store without
 * going through `pick`.
 */
export interface SentUser {
  [field: string]: unknown
  ownerIds?: string[]
  managingRoles?: string[]
  account?: { givenName?: string; surname?: string; email?: string; phone?: string }
}

/** What users may change of their own record. */
const ownFields = ['preferences', 'properties', 'languageId', 'photoUrl', 'workDedication', 'cellPhone']
/**
 * The parts of `account` that may be sent. The rest, such as whether it is active, stays as
 * stored.
 */
const accountFields = ['givenName', 'surname', 'email', 'phone']

/**
 * A name missing from the record is missing from the result too, rather than undefined. That
 * matters when the result is spread over a stored record: absent fields then leave the old values
 * alone.
 */
const pick = (record: object | undefined, names: string[]) =>
  Object.fromEntries(Object.entries(record ?? {}).filter(([name]) => names.includes(name)))

export const isEmail = (text = '') => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)

/**
 * Letter case is ignored, so two accounts can't differ in that alone.
 */
export const ownerOfEmail = (store: Store, email: string): User | undefined =>
  store.all<User>('user').find(({ account }) => account.email.toLowerCase() === email.toLowerCase())

/** The password for the e-prescription system is for its owner alone. */
export function withoutSecret(user: User): User {
  // Returns a copy without the field; the stored record keeps it.
  const { medulaPassword: _secret, ...properties } = (user.properties ?? {}) as Record<string, unknown>
  return { ...user, properties }
}

/** The user's own tenants and the others of their groups. */
export function tenantsInReach(store: Store, { ownerIds }: User): Tenant[] {
  const all = store.all<Tenant>('managing-entity')
  // May hold undefined, from tenants that are in no group.
  const groups = new Set(all.filter(({ _id }) => ownerIds.includes(_id)).map(({ groupId }) => groupId))
  // The test of `groupId` is what stops that undefined from joining all ungrouped tenants
  // together. A user of tenant A in group G also reaches B in G, but not C without a group.
  return all.filter(({ _id, groupId }) => ownerIds.includes(_id) || (groupId && groups.has(groupId)))
}

/**
 * Permitted roles and default roles of every tenant in reach, so an id may occur more than once.
 */
export const permittedRoleIds = (store: Store, user: User): string[] =>
  tenantsInReach(store, user).flatMap(({ permittedRoles, defaultUserRole }) =>
    [...permittedRoles, defaultUserRole].map((role) => role?._id),
  )

/** Refuses what is sent of a user; what `known` has already is not questioned. */
export function checkUser(store: Store, records: Records, sent: SentUser, known?: User): void {
  // Sent fields go over the known ones, so changing just the phone of an existing user passes
  // without a name or address being sent.
  const { givenName, email = '' } = { ...known?.account, ...sent.account }
  if (!givenName || !isEmail(email)) throw new Refusal(400, 'MALFORMED_REQUEST')
  const owner = ownerOfEmail(store, email)
  // Users may keep their own address. For a new user `known` is undefined, so any owner at all is
  // a conflict.
  if (owner && owner._id !== known?._id) throw new Refusal(409, 'ACCOUNT_ALREADY_PRESENT')
  // The tenants the user has already are allowed too. Otherwise someone with a smaller reach
  // couldn't save that user even with `ownerIds` unchanged. Roles are treated the same way below.
  const tenantIds = [...tenantsInReach(store, records.user).map(({ _id }) => _id), ...(known?.ownerIds ?? [])]
  if (sent.ownerIds?.some((id) => !tenantIds.includes(id))) throw forbidden()
  const roleIds = [...permittedRoleIds(store, records.user), ...(known?.managingRoles ?? [])]
  if (sent.managingRoles?.some((id) => !roleIds.includes(id))) throw new Refusal(400, 'ROLE_NOT_PERMITTED')
}

export async function sendFirstPassword({ passwords, outbox }: Services, { _id, account }: User) {
  // Six random bytes make eight base64url characters, so the password has twelve, with an
  // upper-case letter, a lower-case letter and a digit guaranteed by the fixed start.
  const secret = `Aa1-${randomBytes(6).toString('base64url')}`
  // Stored before it is sent, so that a message in hand means a password that is already set.
  await passwords.set(_id, passwordForm(secret))
  outbox.send({ kind: 'mail', to: account.email, text: 'Your password is', secret })
  if (account.phone) outbox.send({ kind: 'sms', to: account.phone, text: 'Your password is', secret })
}

export function addUser(store: Store, records: Records, sent: SentUser): User {
  records.demand('USER_CREATE')
  checkUser(store, records, sent)
  // The assertion holds because `checkUser`, called without a known user, has thrown unless the
  // sent account has a given name and a valid address.
  const { givenName = '', surname = '', email = '', phone } = sent.account!
  // With no tenants sent, or an empty list, the new user joins those of the creator. `_class`
  // isn't among the picked fields, so a sent one is dropped.
  return createUser(store, {
    ...pick(sent, [...ownFields, 'uniqueName', 'employeeRelated', 'employeeRef']),
    ownerIds: sent.ownerIds?.length ? sent.ownerIds : records.user.ownerIds,
    roles: sent.managingRoles ?? [],
    createdByRef: referenceTo(records.user),
    givenName,
    surname,
    email,
    phone,
  })
}

export function changeUser(store: Store, records: Records, known: User, whole: SentUser): User {
  const isRepresentative = known._class === '.SubcontractorUser'
  const administers = records.holds('USER_MODIFY_CREATEDBY_SELF')
  // A subcontractor's representative may also be changed by someone who may create subcontractors,
  // but with fewer fields than a user administrator may set.
  const administersFirm = isRepresentative && (administers || records.holds('SUBCONTRACTOR_CREATE'))
  if (!administers && !administersFirm && known._id !== records.user._id) throw forbidden()
  // Fields outside the caller's lists are dropped silently instead of refused. `account` is split
  // off because it is merged field by field, not replaced.
  const { account: sentAccount, ...sent }: SentUser = pick(whole, [
    'account',
    ...ownFields,
    ...(administers ? ['_class', 'ownerIds', 'managingRoles', 'employeeRelated', 'employeeRef'] : []),
    ...(administersFirm ? ['relatedContractorRefs'] : []),
  ])
  // Gets the picked fields, so a tenant or role that the caller may not set isn't a reason to
  // refuse.
  checkUser(store, records, { ...sent, account: sentAccount }, known)
  const account = { ...known.account, ...pick(sentAccount, accountFields) }
  const { givenName, surname } = account
  const name = `${givenName} ${surname ?? ''}`.trim()
  // The references are derived from the role ids on each change, so names follow the current role
  // list. Their order is that of `roles`, and an unknown id gives no reference.
  const roleRefs = roles
    .filter(({ _id }) => (sent.managingRoles ?? known.managingRoles).includes(_id))
    .map(({ _id, name }) => ({ _id, name, type: '.Role' }))
  // Later entries win. Sent properties replace the known ones as a whole, except that a stored
  // `medulaPassword` survives when it isn't sent: `withoutSecret` hides it from others, who would
  // otherwise wipe it by saving. A user no longer tied to an employee loses `employeeRef`. The
  // name is written to the record and to its account alike.
  return store.put<User>('user', {
    ...known,
    ...(sent as Partial<User>),
    ...(sent.employeeRelated === false && { employeeRef: undefined }),
    properties: {
      ...pick(known.properties as object, ['medulaPassword']),
      ...((sent.properties ?? known.properties) as object),
    },
    name,
    givenName,
    surname,
    account: { ...account, name, roleRefs },
  })
}
