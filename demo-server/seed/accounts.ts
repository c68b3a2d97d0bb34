/*
 * Defines the people of the sample data and stores them as users. Some are accounts with a
 * password that one can sign in with, others are colleagues who merely appear in records. Ids,
 * e-mail addresses and references are all derived from the short account name, so other seed
 * modules can point to a person without reading the store. `seedAccounts` creates the colleagues
 * first, then the accounts with their passwords.
 */
import type { Services, Reference } from '../context.ts'
import { passwordForm } from '../session/passwords.ts'
import { namedRecordId } from '../records/recordIds.ts'
import { createUser, type NewUser } from '../access/tenants.ts'
import { pharmaId, providerId, plantId, starterId } from './tenants.ts'

/** One password for all sample accounts. */
export const samplePassword = 'Guvenli-2024'

const domain = 'karacinar.example'

/**
 * Takes over just those fields of a new user that differ between accounts; the id, e-mail address
 * and phone number are filled in by `seedAccounts`.
 */
type SampleAccount = Pick<
  NewUser,
  'givenName' | 'surname' | 'roles' | 'passwordExpirationDate' | '_class' | 'languageId'
> & {
  /** What stands before the "@" of the e-mail address. */
  account: string
  /**
   * A description for readers, which is removed before the user is stored.
   */
  about: string
  /**
   * Tenants the user belongs to. Left out, it means the service provider; an empty array is kept
   * as it is and means no tenant at all.
   */
  ownerIds?: string[]
  /**
   * Handed over with the password and not stored on the user.
   */
  oneTimePassword?: boolean
}

/**
 * The position in this list sets the phone number, so a new account belongs at the end if the
 * existing numbers are to stay. The expiry date of 'expired' is worked out when the module loads,
 * as one day (86,400,000 ms) before that moment.
 */
export const sampleAccounts: SampleAccount[] = [
  {
    account: 'admin',
    givenName: 'Selin',
    surname: 'Karaçınar',
    roles: ['ADMIN', 'COORDINATOR', 'SUBCONTRACTING_MANAGER'],
    about: 'administrator, who also looks after the subcontractors',
  },
  {
    account: 'safety',
    givenName: 'Emre',
    surname: 'Taşdelen',
    roles: ['SAFETY_SPECIALIST', 'DEFAULT_USER_MANAGED_MANENT'],
    about: 'OHS specialist',
  },
  {
    account: 'doctor',
    givenName: 'Defne',
    surname: 'Yalınkaya',
    roles: ['DOCTOR', 'DEFAULT_USER_MANAGED_MANENT'],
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
  { account: 'security', givenName: 'Okan', surname: '', roles: ['SECURITY'], about: 'gate guard' },
  {
    account: 'sms',
    givenName: 'Aylin',
    surname: 'Örnek',
    roles: ['MANAGER', 'DEFAULT_USER_MANAGED_MANENT'],
    oneTimePassword: true,
    about: 'manager who also needs a code sent by SMS (see the console)',
  },
  {
    account: 'expired',
    givenName: 'Kerem',
    surname: 'Uzunoğlu',
    roles: ['SAFETY_SPECIALIST', 'DEFAULT_USER_MANAGED_MANENT'],
    passwordExpirationDate: Date.now() - 86_400_000,
    about: 'OHS specialist whose password has expired',
  },
  {
    account: 'plant',
    givenName: 'Helen',
    surname: 'Brackwater',
    roles: ['ADMIN', 'DEFAULT_USER_MANAGED_MANENT'],
    ownerIds: [plantId],
    about: 'administrator of another tenant',
  },
  {
    account: 'starter',
    givenName: 'Deniz',
    surname: 'Ilgın',
    roles: ['ADMIN', 'COORDINATOR'],
    ownerIds: [starterId],
    about: 'administrator of a new service provider without companies',
  },
  {
    account: 'turkish',
    givenName: 'Zeynep',
    surname: 'Aksoy',
    roles: ['ADMIN', 'COORDINATOR'],
    languageId: 'tr',
    about: 'administrator who works in Turkish',
  },
  {
    account: 'operator',
    givenName: 'Deniz',
    surname: 'Erguvan',
    roles: ['SYSTEM_ADMIN'],
    ownerIds: [],
    about: 'operator of the service, who administers the tenants',
  },
  {
    account: 'nurse',
    givenName: 'Yasemin',
    surname: 'Dinç',
    roles: ['HEALTH_SUPPORT', 'DEFAULT_USER_MANAGED_MANENT'],
    about: 'workplace nurse, who leaves health records to be completed',
  },
  {
    account: 'pharma',
    givenName: 'Melis',
    surname: 'Tuvana',
    roles: ['ADMIN', 'COORDINATOR'],
    ownerIds: [pharmaId],
    about: 'administrator of a pharma group that watches over the safety of its drugs',
  },
]

/** People of the provider who are named in records but have no sample password. */
const colleagues = {
  gokhan: ['Gökhan', 'Alpaslan', 'SAFETY_SPECIALIST'],
  nehir: ['Nehir', 'Tuncer', 'SAFETY_SPECIALIST'],
  sophie: ['Sophie', 'Hartmann', 'DOCTOR'],
  levent: ['Levent', 'Kırca', 'TECHNICIAN'],
  tibor: ['Tibor', 'Szalai', 'MANAGER'],
} as const

function seedColleagues({ store }: Services): void {
  // `entries()` on the array adds a position to the key and person, which numbers the phones from
  // 5325561001. Accounts start at 5325551001, so the two series stay apart.
  for (const [index, [key, [givenName, surname, role]]] of Object.entries(colleagues).entries()) {
    createUser(store, {
      _id: sampleUserId(key),
      ownerIds: [providerId],
      givenName,
      surname,
      email: sampleEmail(key),
      phone: `532556${String(1001 + index)}`,
      roles: [role, 'DEFAULT_USER_MANAGED_MANENT'],
    })
  }
}

/**
 * The prefix keeps a user's id apart from that of a company or other record with the same key,
 * such as 'plant'.
 */
export const sampleUserId = (account: string) => namedRecordId(`user ${account}`)
export const sampleEmail = (account: string) => `${account}@${domain}`

/**
 * Covers accounts and colleagues alike, since records name both. The two share one set of keys: a
 * colleague with the key of an account would replace its name here.
 */
const names = new Map<string, string>([
  ...sampleAccounts.map(
    ({ account, givenName, surname }) => [account, `${givenName} ${surname}`.trim()] as const,
  ),
  ...Object.entries(colleagues).map(
    ([key, [givenName, surname]]) => [key, `${givenName} ${surname}`] as const,
  ),
])

/**
 * Does not check the account: an unknown one yields a reference with an id but an undefined name.
 */
export const userRef = (account: string): Reference => ({
  type: 'MANAGING_USER',
  _id: sampleUserId(account),
  name: names.get(account),
})

export async function seedAccounts(services: Services): Promise<void> {
  const { store, passwords } = services
  seedColleagues(services)
  // The callbacks run up to their first await one after another, so users are created in list
  // order; the passwords are then awaited together. One failure rejects the whole call.
  await Promise.all(
    sampleAccounts.map(async ({ account, about: _about, oneTimePassword, ...user }, index) => {
      const _id = sampleUserId(account)
      // Order matters in this object. The defaults come before the spread, so an account can bring
      // its own tenants or language, as 'turkish' does. The id, e-mail address and phone number
      // come after it and cannot be overridden.
      createUser(store, {
        ownerIds: [providerId],
        languageId: 'en',
        ...user,
        _id,
        email: sampleEmail(account),
        phone: `532555${String(1001 + index)}`,
      })
      await passwords.set(_id, passwordForm(samplePassword), { oneTimePassword })
    }),
  )
}
