import type { AuthenticationProperties, Tenant } from '../tenant'

type BlockName = 'passwordConfiguration' | 'mfaProperties'
type Block<Name extends BlockName> = NonNullable<AuthenticationProperties[Name]>

/** For fields to be bound to a block that the tenant gets only once one of them is filled in. */
export const authenticationBlock = <Name extends BlockName>(tenant: Tenant, name: Name): Block<Name> =>
  new Proxy({} as Block<Name>, {
    get: (_, field) => Reflect.get(tenant.authenticationProperties?.[name] ?? {}, field),
    set(_, field, value) {
      const known = tenant.authenticationProperties
      tenant.authenticationProperties = { ...known, [name]: { ...known?.[name], [field]: value } }
      return true
    },
  })
