import dayjs from 'dayjs'
import { stored } from '@/core/storage'
import { clock } from '@/ui/clock'
import { seal, unseal } from '@/core/crypto/deviceSeal'
import type { LoginData } from './loginData'

type Credential = Pick<LoginData, 'accountPassword' | 'encryptedPassword' | 'passwordTransport'>

/** Records of earlier versions hold the credential itself. */
interface StoredLogin extends LoginData {
  sealedPassword?: string
}

const storage = stored<StoredLogin>('loginData')
const lifetimeInDays = 30

const isOver = (expireDate: number | undefined): boolean =>
  expireDate !== undefined && expireDate < clock.now()

const withoutCredential = ({ accountName, oauth, accountOverride, expireDate }: LoginData): LoginData => ({
  accountName,
  oauth,
  accountOverride,
  expireDate,
})

function credentialOf(login: LoginData): Credential | undefined {
  const { accountPassword, encryptedPassword, passwordTransport } = login
  if (accountPassword) return { accountPassword }
  return encryptedPassword && passwordTransport ? { encryptedPassword, passwordTransport } : undefined
}

async function save(login: LoginData): Promise<void> {
  const credential = credentialOf(login)
  // A browser that can't seal remembers only who it was.
  const sealedPassword = credential && (await seal(JSON.stringify(credential)).catch(() => undefined))
  storage.save({ ...withoutCredential(login), sealedPassword })
}

/** The login kept on this device; its credential is readable with the device's key only. */
export const rememberedLogin = {
  /** For 30 days; an earlier login's end stays as long as it lies ahead. */
  save(login: LoginData): Promise<void> {
    const { expireDate } = login
    const end = dayjs(clock.now()).add(lifetimeInDays, 'day').valueOf()
    return save({ ...login, expireDate: expireDate === undefined || isOver(expireDate) ? end : expireDate })
  },

  /** What a form may show of it. */
  load(): LoginData {
    return withoutCredential(storage.load() ?? {})
  },

  /** The login with its credential, ready to be sent; undefined when none can sign in. */
  async open(): Promise<LoginData | undefined> {
    const record = storage.load()
    if (isOver(record?.expireDate)) storage.purge()
    else if (record?.accountName) return opened(record)
  },

  forget: storage.purge,
}

async function opened(record: StoredLogin): Promise<LoginData | undefined> {
  const login = withoutCredential(record)
  const readable = credentialOf(record)
  if (readable) {
    await save(record)
    return { ...login, ...readable }
  }
  // The provider asks for what it needs.
  if (login.oauth) return login
  if (!record.sealedPassword) return undefined
  return { ...login, ...(JSON.parse(await unseal(record.sealedPassword)) as Credential) }
}
