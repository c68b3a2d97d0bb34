/*
 * Lets an operator manage tenants, their integration and mail settings, and their first users.
 * Each route passes `operatorOnly` before its handler runs, and the id of a tenant is resolved
 * through `tenantWithId`, which refuses unknown ones. Settings with passwords sit in two
 * collections beside the tenants, under the tenant's id, so whatever removes a tenant has to clear
 * those as well. `checked` separates the fields an operator may send from those that the routes
 * fill in themselves.
 */
import type { Context, Hono, MiddlewareHandler } from 'hono'
import { defaultModuleIds } from '../../access/modules.ts'
import { isOperator } from '../../access/roles.ts'
import { createTenant, createUser, type Tenant } from '../../access/tenants.ts'
import { defineArea } from '../../areas.ts'
import type { Env, Reference, Services, User } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { forbidden, notFound, Refusal } from '../../refusal.ts'
import { activeModulesOf } from './moduleCatalogue.ts'
import { isEmail, ownerOfEmail, sendFirstPassword, withoutSecret } from './userAccounts.ts'

const tenants = 'managing-entity'
/** Both hold passwords, so they are kept apart from the record that every user of the tenant gets. */
const integrations = '#integrations'
/**
 * One record per tenant at most, since the tenant's id is the key.
 */
const mailTransports = '#mail-transports'

/**
 * The inherited `_id` is the tenant's. The id that clients see as the configuration's own is
 * `configId`.
 */
interface MailTransport extends StoredRecord {
  configId: string
  smtp: { host?: string; password?: string }
}

/**
 * What is sent for a new user. Every field is optional here because the route checks it at run
 * time; the first of `ownerIds` decides the tenant.
 */
interface SentUser {
  ownerIds?: string[]
  workDedication?: object
  properties?: object
  account?: { givenName?: string; surname?: string; email?: string; phone?: string; roleRefs?: Reference[] }
}

const malformed = () => new Refusal(400, 'MALFORMED_REQUEST')

/**
 * Throws before `next()`, so a refused request doesn't reach the handler or have its body read
 * there.
 */
const operatorOnly: MiddlewareHandler<Env> = (c, next) => {
  if (!isOperator(c.var.user)) throw forbidden()
  return next()
}

/**
 * Takes `unknown` because the id may come from a path or from a body. A missing one becomes the
 * text "undefined" and is looked up like any other.
 */
function tenantWithId(store: Store, id: unknown): Tenant {
  const tenant = store.get<Tenant>(tenants, String(id))
  if (!tenant) throw notFound()
  return tenant
}

/**
 * A user may belong to several tenants and is then found for each of them.
 */
const usersOf = (store: Store, { _id }: Tenant) =>
  store.all<User>('user').filter(({ ownerIds }) => ownerIds.includes(_id))

/** What the operator decides; modules and dates are the server's. */
function checked(sent: Partial<Tenant> = {}) {
  // These three are taken out before the record is written. Integration settings hold a password
  // and have their own collection; the other two are filled in by the routes.
  const { integrationProperties: _secret, activeModules: _modules, creationDate: _date, ...fields } = sent
  const { name = '', _class = '' } = fields
  // Keeps just the end of the class name, so a longer name ending in ".ManagingSelfOrganization"
  // is stored as ".ManagingSelfOrganization". Any other class leaves `kind` undefined and is
  // refused.
  const kind = /\.Managing(Self)?Organization$/.exec(_class)?.[0]
  // The name must hold more than blanks and at most 400 characters, and at least one role must be
  // permitted, since new users can't get a role outside that list.
  if (!name.trim() || name.length > 400 || !kind || !fields.permittedRoles?.length) throw malformed()
  return { ...fields, name, _class: kind }
}

function addTenantRoutes(app: Hono<Env>, { store }: Services): void {
  const asked = (c: Context<Env>) => tenantWithId(store, c.req.param('id'))
  // Undefined for a tenant without integration, so the field is then missing from the JSON.
  const integrationOf = ({ _id }: Tenant) => store.get(integrations, _id)?.properties

  app.get('/tulan/managing-entity/group-ids', operatorOnly, (c) =>
    c.json([...new Set(store.all(tenants).flatMap(({ groupId }) => groupId ?? []))]),
  )
  app.get('/admin/managingEntity', operatorOnly, (c) =>
    c.json(
      store.all<Tenant>(tenants).map((tenant) => {
        const { _id, name, countryOfOriginId, creationDate, passive } = tenant
        // Employees are counted by `ownerId`, users by membership in `ownerIds`, so a user of two
        // tenants counts in both.
        const employees = store.all('employee').filter(({ ownerId }) => ownerId === _id)
        // Archived employees are counted apart. Of five with two archived, `employeeCount` is 3
        // and `archivedEmployeeCounts` is 2. A count of zero becomes undefined and is left out of
        // the answer.
        const archived = employees.filter((employee) => employee.archived).length
        const counts = {
          userCount: usersOf(store, tenant).filter(({ account }) => account.active).length || undefined,
          employeeCount: employees.length - archived || undefined,
          archivedEmployeeCounts: archived || undefined,
        }
        return { _id, name, countryOfOriginId, creationDate, passive, ...counts }
      }),
    ),
  )
  app.get('/admin/managingEntity/:id', operatorOnly, (c) =>
    c.json({ ...asked(c), integrationProperties: integrationOf(asked(c)) }),
  )
  app.put('/admin/create-mngorg', operatorOnly, async (c) => {
    // A body without `managingOrganization` falls back to the empty default of `checked` and is
    // refused as malformed.
    const fields = checked((await c.req.json<{ managingOrganization?: Tenant }>()).managingOrganization)
    // `checked` lets just two classes through, so this choice covers both.
    const accountable =
      fields._class === '.ManagingOrganization' ? '.OutsourceAccountable' : '.SelfAccountable'
    return c.json(
      createTenant(store, {
        ...fields,
        _id: newRecordId(),
        activeModules: activeModulesOf(defaultModuleIds.filter((id) => id !== 'MFA')),
        jobAccountabilityScope: { _class: accountable },
      }),
    )
  })
  app.post('/admin/mngorg', operatorOnly, async (c) => {
    const sent = await c.req.json<Tenant>()
    const fields = checked(sent)
    // The id is taken from the body. These five fields come from the stored record, so that an
    // edit can't move the tenant, change its modules or undo a deactivation; all other fields are
    // the sent ones.
    const { _id, ownerId, activeModules, creationDate, passive } = tenantWithId(store, fields._id)
    // Saving without `hasIntegration` also drops the stored settings. Saving with it doesn't
    // create any: they arrive through the route below.
    if (!sent.hasIntegration) store.remove(integrations, _id)
    return c.json(store.put(tenants, { ...fields, _id, ownerId, activeModules, creationDate, passive }))
  })
  app.put('/admin/set-integration-props/:id', operatorOnly, async (c) => {
    // `actor` is not part of the settings and is left out of what is stored and answered.
    const { actor: _actor, ...properties } = await c.req.json<Record<string, unknown>>()
    if (!properties.readableIdentifier || !properties.password) throw malformed()
    store.put(integrations, { _id: asked(c)._id, properties })
    return c.json(properties)
  })

  // Sets a flag and leaves the users and settings in place, which is why reactivating needs no
  // more than clearing it.
  app.delete('/admin/managingEntity/deactivate/:id', operatorOnly, (c) =>
    c.json(store.put(tenants, { ...asked(c), passive: true })),
  )
  app.post('/admin/managingEntity/reactivate/:id', operatorOnly, (c) =>
    c.json(store.put(tenants, { ...asked(c), passive: false })),
  )
  app.delete('/admin/managingEntity/:id', operatorOnly, (c) => {
    // Resolved before anything is removed, so an unknown id changes nothing.
    const tenant = asked(c)
    for (const user of usersOf(store, tenant)) {
      // A user of tenants A and B stays with B when A goes. One who would be left with no tenant
      // is removed.
      const ownerIds = user.ownerIds.filter((id) => id !== tenant._id)
      if (ownerIds.length) store.put('user', { ...user, ownerIds })
      else store.remove('user', user._id)
    }
    for (const collection of [tenants, integrations, mailTransports]) store.remove(collection, tenant._id)
    return c.json({ removed: true })
  })
}

function addMailRoutes(app: Hono<Env>, { store, outbox }: Services): void {
  const address = '/admin/managing-entity/:id'
  // The tenant is resolved first, so an unknown id is refused, while a known tenant without a
  // transport gives undefined.
  const transportOf = (c: Context<Env>) =>
    store.get<MailTransport>(mailTransports, tenantWithId(store, c.req.param('id'))._id)

  // Shared by reading and saving, so neither sends the password back. No stored transport is
  // answered with null.
  function answer(c: Context<Env>) {
    const stored = transportOf(c)
    if (!stored) return c.json(null)
    const { password: _secret, ...smtp } = stored.smtp
    return c.json({ _id: stored.configId, ownerId: stored._id, smtp })
  }

  app.get(`${address}/mail-transport-config`, operatorOnly, answer)
  app.put(`${address}/mail-transport-config`, operatorOnly, async (c) => {
    const { smtp } = await c.req.json<Partial<MailTransport>>()
    // The stored transport is read before the write, because its id and password are needed for
    // the new one.
    const [_id, known] = [c.req.param('id'), transportOf(c)]
    // A blank or missing host means that the tenant gives up its own transport; the record goes,
    // with its password.
    if (smtp?.host?.trim()) {
      const configId = known?.configId ?? newRecordId()
      // Clients don't get the password, so they can't send it back unchanged. The stored one
      // therefore holds when the field is missing; a password that is sent comes later in the
      // object and wins.
      store.put(mailTransports, { _id, configId, smtp: { password: known?.smtp.password, ...smtp } })
    } else store.remove(mailTransports, _id)
    return answer(c)
  })
  app.post(`${address}/mail-transport/test`, operatorOnly, async (c) => {
    const { recipientEmail: to = '' } = await c.req.json<{ recipientEmail?: string }>()
    if (!isEmail(to)) throw malformed()
    const host = transportOf(c)?.smtp.host ?? 'the default transport'
    outbox.send({ kind: 'mail', to, text: `A test, sent through ${host}`, secret: '' })
    return c.json({ successful: true })
  })
}

function addUserRoutes(app: Hono<Env>, services: Services): void {
  const { store } = services
  app.get('/admin/managing-entity/:id/users', operatorOnly, (c) =>
    c.json(usersOf(store, tenantWithId(store, c.req.param('id'))).map(withoutSecret)),
  )
  app.put('/admin/mnguser', operatorOnly, async (c) => {
    const { ownerIds = [], account = {}, workDedication, properties } = await c.req.json<SentUser>()
    // The tenant also supplies the language and the roles that may be given. Further entries of
    // `ownerIds` are ignored.
    const { _id, languageId, permittedRoles } = tenantWithId(store, ownerIds[0])
    const { givenName, surname, email = '', phone, roleRefs = [] } = account
    const roles = roleRefs.map((role) => role._id)
    if (!givenName || !surname || !isEmail(email) || !roles.length) throw malformed()
    // One role outside the tenant's list is enough to refuse the whole request.
    if (!roles.every((id) => permittedRoles.some((role) => role._id === id))) throw malformed()
    // Comes after the checks of form, so bad input gets a 400 even when its address is in use too.
    if (ownerOfEmail(store, email)) throw new Refusal(409, 'ACCOUNT_ALREADY_PRESENT')

    const person = { givenName, surname, email, phone, workDedication, properties }
    const user = createUser(store, { ...person, ownerIds: [_id], languageId, roles })
    // Follows the creation because the password is stored under the new user's id.
    await sendFirstPassword(services, user)
    return c.json(user)
  })
}

export default defineArea({
  routes(app, services) {
    // The helpers share no state except the services, and their paths are distinct.
    for (const add of [addTenantRoutes, addMailRoutes, addUserRoutes]) add(app, services)
  },
})
