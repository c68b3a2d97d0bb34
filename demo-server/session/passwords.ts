import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import type { User } from '../context.ts'
import type { Store, StoredRecord } from '../records/store.ts'

const derive = promisify<string, string, number, Buffer>(scrypt)

export interface Credential extends StoredRecord {
  salt: string
  hash: string
  /** Hashes of earlier passwords, newest first, with their salts. */
  earlier: { salt: string; hash: string }[]
  /** The account also needs a one-time password sent by SMS. */
  oneTimePassword?: boolean
}

const passwordRules = { strategyType: 'STANDARD', restrictToLast: 3 }

/** The form in which a password reaches the server; what is kept is a salted hash of it. */
export const passwordForm = (password: string): string => createHash('md5').update(password).digest('hex')

const hashOf = async (form: string, salt: string) => (await derive(form, salt, 32)).toString('hex')

async function fits(form: string, kept: { salt: string; hash: string }): Promise<boolean> {
  return timingSafeEqual(Buffer.from(await hashOf(form, kept.salt)), Buffer.from(kept.hash))
}

const nobody = { salt: '00', hash: '0'.repeat(64) }

export class Passwords {
  constructor(private readonly store: Store) {}

  get(userId: string): Credential | undefined {
    return this.store.get<Credential>('#credentials', userId)
  }

  /** Takes as long for an unknown account as for a known one. */
  async check(userId: string | undefined, form: string): Promise<boolean> {
    const credential = userId ? this.get(userId) : undefined
    return (await fits(form, credential ?? nobody)) && !!credential
  }

  async set(userId: string, form: string, options: Partial<Credential> = {}): Promise<void> {
    const old = this.get(userId)
    const salt = randomBytes(16).toString('hex')
    const earlier = old ? [{ salt: old.salt, hash: old.hash }, ...old.earlier] : []
    this.store.put('#credentials', {
      ...old,
      ...options,
      _id: userId,
      salt,
      hash: await hashOf(form, salt),
      earlier: earlier.slice(0, passwordRules.restrictToLast),
    })
    const user = this.store.get<User>('user', userId)
    if (old && user?.account.passwordExpirationDate) {
      const { passwordExpirationDate: _expired, ...account } = user.account
      this.store.put('user', { ...user, account })
    }
  }

  /** Sets a password as typed, unless it breaks the rules; those come as codes that the client explains. */
  async change({ _id, account }: User, password: string) {
    const faultCodes = await this.findFaults(_id, account.email, password)
    if (faultCodes.length) return { successful: false, faultCodes, ...passwordRules }
    await this.set(_id, passwordForm(password))
    return { successful: true }
  }

  private async findFaults(userId: string, accountName: string, password: string): Promise<string[]> {
    const userName = accountName.split('@')[0]!.toLowerCase()
    const faults: [string, boolean][] = [
      ['TOO_SHORT', password.length < 8],
      ['TOO_LONG', password.length > 100],
      ['ILLEGAL_WHITESPACE', /\s/.test(password)],
      ['ILLEGAL_USERNAME', userName.length > 2 && password.toLowerCase().includes(userName)],
      ['INSUFFICIENT_UPPERCASE', !/\p{Lu}/u.test(password)],
      ['INSUFFICIENT_LOWERCASE', !/\p{Ll}/u.test(password)],
      ['INSUFFICIENT_DIGIT', !/\d/.test(password)],
      ['HISTORY_VIOLATION', await this.wasUsed(userId, passwordForm(password))],
    ]
    return faults.filter(([, present]) => present).map(([code]) => code)
  }

  private async wasUsed(userId: string, form: string): Promise<boolean> {
    const credential = this.get(userId)
    if (!credential) return false
    const kept = [credential, ...credential.earlier].slice(0, passwordRules.restrictToLast)
    return (await Promise.all(kept.map((one) => fits(form, one)))).some(Boolean)
  }
}
