import { stored, type Stored } from '@/core/storage'
import type { TenantRecord, TenantUser } from '../tenants/managingEntity'
import type { PermissionsMap, Profile } from './sessionUser'

const profile = stored<Profile>('userProfile')
const permissionsMap = stored<PermissionsMap>('permissionsMap')
const managingEntities = stored<TenantRecord[]>('managingEntities_mine')
const users = stored<Record<string, TenantUser[]>>('managingEntities_usersMine')

/** Flags and dates that speak of passwords may stay. */
const isSecret = (name: string, value: unknown): boolean =>
  /password/i.test(name) && typeof value !== 'boolean' && typeof value !== 'number'

const withoutSecrets = <Value>(value: Value): Value =>
  JSON.parse(JSON.stringify(value, (name, inner: unknown) => (isSecret(name, inner) ? undefined : inner)))

let isForgotten = false

function copyIn<Value>(storage: Stored<Value>) {
  return {
    load: storage.load,
    /** An answer that arrives during the logout is not kept. */
    save: (value: Value) => !isForgotten && storage.save(withoutSecrets(value)),
  }
}

function purge(): void {
  for (const storage of [profile, permissionsMap, managingEntities, users]) storage.purge()
}

/** What the server last said of the signed-in user, for a start without connection. */
export const storedSession = {
  profile: {
    load: profile.load,
    /** The other copies belong to the account of this one. */
    save(value: Profile): void {
      if (profile.load()?._id !== value._id) purge()
      copyIn(profile).save(value)
    },
  },
  permissionsMap: copyIn(permissionsMap),
  managingEntities: copyIn(managingEntities),
  users: copyIn(users),
  /** For the logout: nothing is kept until the next page. */
  forget(): void {
    isForgotten = true
    purge()
  },
}
