import type { Parts } from '../context.ts'
import { passwordForm } from '../passwords.ts'
import { namedRecordId } from '../recordIds.ts'
import { createUser, type NewUser } from '../tenants.ts'
import { providerId, plantId } from './tenants.ts'

/** One password for all sample accounts. */
export const samplePassword = 'Guvenli-2024'

const domain = 'karacinar.example'

type SampleAccount = Pick<
  NewUser,
  'givenName' | 'surname' | 'roles' | 'passwordExpirationDate' | '_class' | 'languageId'
> & {
  /** What stands before the "@" of the e-mail address. */
  account: string
  about: string
  ownerIds?: string[]
  oneTimePassword?: boolean
}

export const sampleAccounts: SampleAccount[] = [
  {
    account: 'admin',
    givenName: 'Selin',
    surname: 'Karaçınar',
    roles: ['ADMIN', 'COORDINATOR'],
    about: 'administrator',
  },
  {
    account: 'safety',
    givenName: 'Emre',
    surname: 'Taşdelen',
    roles: ['SAFETY_SPECIALIST'],
    about: 'OHS specialist',
  },
  {
    account: 'doctor',
    givenName: 'Defne',
    surname: 'Yalınkaya',
    roles: ['DOCTOR'],
    about: 'workplace physician',
  },
  {
    account: 'employee',
    givenName: 'Burak',
    surname: 'Sezgin',
    roles: ['VELSHARE_USER'],
    about: 'employee, self-service area',
  },
  {
    account: 'subcontractor',
    givenName: 'Marek',
    surname: 'Zielonka',
    roles: ['SUBCONTRACTOR_REPRESENTATIVE'],
    _class: '.SubcontractorUser',
    about: 'representative of a subcontractor',
  },
  { account: 'security', givenName: 'Okan', surname: 'Demirbağ', roles: ['SECURITY'], about: 'gate guard' },
  {
    account: 'sms',
    givenName: 'Aylin',
    surname: 'Örnek',
    roles: ['MANAGER'],
    oneTimePassword: true,
    about: 'manager who also needs a code sent by SMS (see the console)',
  },
  {
    account: 'expired',
    givenName: 'Kerem',
    surname: 'Uzunoğlu',
    roles: ['SAFETY_SPECIALIST'],
    passwordExpirationDate: Date.now() - 86_400_000,
    about: 'OHS specialist whose password has expired',
  },
  {
    account: 'plant',
    givenName: 'Helen',
    surname: 'Brackwater',
    roles: ['ADMIN'],
    ownerIds: [plantId],
    languageId: 'en',
    about: 'administrator of another tenant',
  },
]

/** People of the provider who are named in records but have no sample password. */
const colleagues: [givenName: string, surname: string, role: string][] = [
  ['Gökhan', 'Alpaslan', 'SAFETY_SPECIALIST'],
  ['Nehir', 'Tuncer', 'SAFETY_SPECIALIST'],
  ['Sophie', 'Hartmann', 'DOCTOR'],
  ['Levent', 'Kırca', 'TECHNICIAN'],
  ['Yasemin', 'Dinç', 'HEALTH_SUPPORT'],
  ['Tibor', 'Szalai', 'MANAGER'],
]

function seedColleagues({ store }: Parts): void {
  for (const [index, [givenName, surname, role]] of colleagues.entries()) {
    createUser(store, {
      _id: namedRecordId(`colleague ${index}`),
      ownerIds: [providerId],
      givenName,
      surname,
      email: `colleague${index + 1}@${domain}`,
      phone: `532556${String(1001 + index)}`,
      roles: [role, 'DEFAULT_USER_MANAGED_MANENT'],
    })
  }
}

export const sampleUserId = (account: string) => namedRecordId(`user ${account}`)
export const sampleEmail = (account: string) => `${account}@${domain}`

export async function seedAccounts(parts: Parts): Promise<void> {
  const { store, passwords } = parts
  seedColleagues(parts)
  await Promise.all(
    sampleAccounts.map(async ({ account, about: _about, oneTimePassword, ...user }, index) => {
      const _id = sampleUserId(account)
      createUser(store, {
        ownerIds: [providerId],
        ...user,
        _id,
        email: sampleEmail(account),
        phone: `532555${String(1001 + index)}`,
      })
      await passwords.set(_id, passwordForm(samplePassword), { oneTimePassword })
    }),
  )
}
