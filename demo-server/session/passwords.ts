/*
 * Keeps one credential per user and decides whether a password fits it. Passwords are handled in
 * the form that `passwordForm` gives, then hashed by scrypt with a fresh salt. A change first
 * gathers the broken rules of the user's tenant and, if there are none, goes on to `set`, which
 * moves the old hash into the history and updates the expiry date on the user. `set` itself checks
 * no rules.
 */
import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import type { User } from '../context.ts'
import type { Store, StoredRecord } from '../records/store.ts'

/**
 * The type arguments pick the overload without options, so scrypt runs at Node's default cost.
 */
const derive = promisify<string, string, number, Buffer>(scrypt)

export interface Credential extends StoredRecord {
  salt: string
  hash: string
  /** Hashes of earlier passwords, newest first, with their salts. */
  earlier: { salt: string; hash: string }[]
  /** The account also needs a one-time password sent by SMS. */
  oneTimePassword?: boolean
}

interface PasswordConfiguration {
  strategyType?: string
  passwordExpirationInMonths?: number
  restrictChangeToLastXPasswords?: number
}

const shortest: Record<string, number> = { STANDARD: 8, STRONG: 10, UBER: 14 }
/**
 * Thirty days whatever the calendar says: three months of validity are 90 days.
 */
const month = 30 * 86_400_000

/** The form in which a password reaches the server; what is kept is a salted hash of it. */
export const passwordForm = (password: string): string => createHash('md5').update(password).digest('hex')

const hashOf = async (form: string, salt: string) => (await derive(form, salt, 32)).toString('hex')

/**
 * `timingSafeEqual` throws when the lengths differ; 32 derived bytes give 64 hex digits, and a
 * kept hash must be as long.
 */
async function fits(form: string, kept: { salt: string; hash: string }): Promise<boolean> {
  return timingSafeEqual(Buffer.from(await hashOf(form, kept.salt)), Buffer.from(kept.hash))
}

const nobody = { salt: '00', hash: '0'.repeat(64) }

export class Passwords {
  constructor(private readonly store: Store) {}

  get(userId: string): Credential | undefined {
    return this.store.get<Credential>('#credentials', userId)
  }

  /** Those of the user's first tenant. */
  private rulesFor(userId: string) {
    // A missing user or tenant is no error: the defaults below then apply, while `months` stays
    // undefined and means no expiry.
    const [tenantId = ''] = this.store.get<User>('user', userId)?.ownerIds ?? []
    const { authenticationProperties } = this.store.get('managing-entity', tenantId) ?? ({} as StoredRecord)
    const own = (authenticationProperties as { passwordConfiguration?: PasswordConfiguration } | undefined)
      ?.passwordConfiguration
    return {
      strategyType: own?.strategyType ?? 'STANDARD',
      restrictToLast: own?.restrictChangeToLastXPasswords ?? 3,
      months: own?.passwordExpirationInMonths,
    }
  }

  /** Takes as long for an unknown account as for a known one. */
  async check(userId: string | undefined, form: string): Promise<boolean> {
    const credential = userId ? this.get(userId) : undefined
    // `fits` has to stand first. With the operands swapped, an unknown account would skip scrypt
    // and be answered sooner.
    return (await fits(form, credential ?? nobody)) && !!credential
  }

  async set(userId: string, form: string, options: Partial<Credential> = {}): Promise<void> {
    const old = this.get(userId)
    const { restrictToLast, months } = this.rulesFor(userId)
    const salt = randomBytes(16).toString('hex')
    const earlier = old ? [{ salt: old.salt, hash: old.hash }, ...old.earlier] : []
    // The order of the spreads matters: `options` override old settings such as `oneTimePassword`,
    // which otherwise survive, but neither can replace the id, salt, hash or history written after
    // them.
    this.store.put('#credentials', {
      ...old,
      ...options,
      _id: userId,
      salt,
      hash: await hashOf(form, salt),
      earlier: earlier.slice(0, restrictToLast),
    })
    const user = this.store.get<User>('user', userId)
    if (user && months) {
      const passwordExpirationDate = Date.now() + months * month
      this.store.put('user', { ...user, account: { ...user.account, passwordExpirationDate } })
    } else if (old && user?.account.passwordExpirationDate) {
      // Taken off only when a password is replaced; a first password leaves a date that the user
      // already has.
      const { passwordExpirationDate: _expired, ...account } = user.account
      this.store.put('user', { ...user, account })
    }
  }

  /** Sets a password as typed, unless it breaks the rules; those come as codes that the client explains. */
  async change({ _id, account }: User, password: string) {
    const faultCodes = await this.findFaults(_id, account.email, password)
    const { strategyType, restrictToLast } = this.rulesFor(_id)
    if (faultCodes.length) return { successful: false, faultCodes, strategyType, restrictToLast }
    await this.set(_id, passwordForm(password))
    return { successful: true }
  }

  /**
   * Tests every rule instead of stopping at the first, so the client can show all faults at once.
   * "short1" under STANDARD gives TOO_SHORT (6 < 8) and INSUFFICIENT_UPPERCASE.
   */
  private async findFaults(userId: string, accountName: string, password: string): Promise<string[]> {
    const userName = accountName.split('@')[0]!.toLowerCase()
    const { strategyType } = this.rulesFor(userId)
    const faults: [string, boolean][] = [
      ['TOO_SHORT', password.length < (shortest[strategyType] ?? 8)],
      ['TOO_LONG', password.length > 100],
      ['ILLEGAL_WHITESPACE', /\s/.test(password)],
      ['ILLEGAL_USERNAME', userName.length > 2 && password.toLowerCase().includes(userName)],
      ['INSUFFICIENT_UPPERCASE', !/\p{Lu}/u.test(password)],
      ['INSUFFICIENT_LOWERCASE', !/\p{Ll}/u.test(password)],
      ['INSUFFICIENT_DIGIT', !/\d/.test(password)],
      ['INSUFFICIENT_SPECIAL', strategyType !== 'STANDARD' && !/[^\p{L}\d]/u.test(password)],
      ['HISTORY_VIOLATION', await this.wasUsed(userId, passwordForm(password))],
    ]
    return faults.filter(([, present]) => present).map(([code]) => code)
  }

  private async wasUsed(userId: string, form: string): Promise<boolean> {
    const credential = this.get(userId)
    if (!credential) return false
    // The current password counts as one of the last: with a limit of 3 it is compared along with
    // two earlier ones, and with 0 nothing is.
    const kept = [credential, ...credential.earlier].slice(0, this.rulesFor(userId).restrictToLast)
    // Each hash has its own salt, so the candidate must be derived anew for each.
    return (await Promise.all(kept.map((one) => fits(form, one)))).some(Boolean)
  }
}
