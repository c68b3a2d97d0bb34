import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { User } from '../../context.ts'
import { forbidden, Refusal } from '../../refusal.ts'
import { permissionsOf } from '../../access/roles.ts'

const languages = ['tr', 'en', 'ro', 'ru', 'hr', 'de', 'az', 'nl']
/** What users may change of their own record; roles and tenants are given by others. */
const ownFields = ['preferences', 'properties', 'languageId', 'photoUrl', 'workDedication']
const ownAccountFields = ['givenName', 'surname', 'email', 'phone']

const sameAccount = ({ account }: User, { email }: User['account']) =>
  account.email.toLowerCase() === email.toLowerCase()

const pick = (record: object | undefined, names: string[]) =>
  Object.fromEntries(Object.entries(record ?? {}).filter(([name]) => names.includes(name)))

export default defineArea({
  filters: {
    user: {
      roles: (wanted, user) =>
        (wanted as string[]).some((role) => (user.managingRoles as string[]).includes(role)),
      relatedEmployeeIds: (wanted, user) =>
        (wanted as string[]).includes((user.employeeRef as { _id: string } | undefined)?._id ?? ''),
    },
  },
  routes(app, { store, passwords }) {
    const change = (user: User, fields: Partial<User>) => store.put<User>('user', { ...user, ...fields })

    app.get('/tulan/user/self', (c) => {
      const { accountOverride } = c.var.session
      return c.json({ ...c.var.user, ...(accountOverride && { accountOverride }) })
    })
    app.put('/tulan/user/self', async (c) => {
      const { user } = c.var
      const sent = await c.req.json<Partial<User>>()
      const account = { ...user.account, ...pick(sent.account, ownAccountFields) }
      const taken = store
        .all<User>('user')
        .some((other) => other._id !== user._id && sameAccount(other, account))
      if (taken) throw new Refusal(409, 'ACCOUNT_ALREADY_PRESENT')
      const name = `${account.givenName} ${account.surname}`
      return c.json(change(user, { ...pick(sent, ownFields), name, account: { ...account, name } }))
    })
    app.post('/account', (c) => {
      const { account, managingRoles } = c.var.user
      return c.json({ ...account, permissionsMap: permissionsOf(managingRoles) })
    })
    app.post('/tulan/user/change-password-v2', async (c) => {
      const { value = '' } = await c.req.json<{ value?: string }>()
      return c.json(await passwords.change(c.var.user, value))
    })
    app.post('/tulan/user/update-user-preferences', async (c) => {
      const preferences = await c.req.json<object>()
      return c.json(change(c.var.user, { preferences }))
    })
    app.get('/tulan/user/add-tour/:id', (c) => {
      const preferences = (c.var.user.preferences ?? {}) as { finishedProductTours?: string[] }
      const tours = new Set([...(preferences.finishedProductTours ?? []), c.req.param('id')])
      return c.json(change(c.var.user, { preferences: { ...preferences, finishedProductTours: [...tours] } }))
    })
    app.post('/tulan/user/:id/update-language', async (c) => {
      const { records, user } = c.var
      const { value = '' } = await c.req.json<{ value?: string }>()
      if (!languages.includes(value)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const id = c.req.param('id')
      if (id !== user._id && !records.holds('USER_MODIFY_CREATEDBY_SELF')) throw forbidden()
      return c.json(change(records.get<User>('user', id), { languageId: value }))
    })
    app.get('/tulan/user/action/default-language-for-newuser', (c) => {
      const tenant = store.get('managing-entity', c.var.user.ownerIds[0]!)
      return c.json({ defaultLanguage: tenant?.languageId })
    })

    app.get('/tulan/user', (c) => {
      c.var.records.demand('USER_LIST')
      return c.json(c.var.records.query('user'))
    })
    app.post('/tulan/user/query', async (c) => {
      return c.json({ list: c.var.records.query('user', await c.req.json<EntityQuery>()) })
    })
    app.get('/tulan/user/:id{[0-9a-f]{24}}', (c) => c.json(c.var.records.get('user', c.req.param('id'))))
  },
})
