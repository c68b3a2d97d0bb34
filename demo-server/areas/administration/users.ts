/*
 * Serves the user and account routes of the demo server and fills in sample users and event logs.
 * Handlers read the signed-in user, the session and the access-checked records from the request
 * context, while plain saves go through the local change helper. Listings and other people's users
 * pass through withoutSecret before they are sent. Restricted employee users share the same
 * collection as staff and are told apart by _class alone.
 */
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { forbidden, Refusal } from '../../refusal.ts'
import { permissionsOf } from '../../access/roles.ts'
import { createUser } from '../../access/tenants.ts'
import { sampleEmail, sampleUserId, userRef } from '../../seed/accounts.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import {
  addUser,
  changeUser,
  isEmail,
  ownerOfEmail,
  sendFirstPassword,
  type SentUser,
  tenantsInReach,
  withoutSecret,
} from './userAccounts.ts'

const languages = ['tr', 'en', 'ro', 'ru', 'hr', 'de', 'az', 'nl']
const restrictedClass = '.EmployeeUser'
/**
 * Any other _class counts as staff, and so does a user with none at all.
 */
const isStaff = ({ _class }: User) => _class !== restrictedClass
const throwawayMail = /@(mailinator|yopmail|tempmail|guerrillamail)\./i

export default defineArea({
  filters: {
    user: {
      // One shared role is enough for a match; the user need not hold every wanted role.
      roles: (wanted, user) =>
        (wanted as string[]).some((role) => (user.managingRoles as string[]).includes(role)),
      relatedEmployeeIds: (wanted, user) =>
        (wanted as string[]).includes((user.employeeRef as { _id: string } | undefined)?._id ?? ''),
    },
  },
  routes(app, services) {
    const { store, passwords } = services
    // The merge is shallow: a nested object in fields replaces the stored one whole. Callers that
    // alter part of preferences or account must therefore spread the old object first, or its
    // other entries are lost.
    const change = (user: User, fields: Partial<User>) => store.put<User>('user', { ...user, ...fields })

    app.get('/tulan/user/self', (c) => {
      // The override is added only when the session holds one, so otherwise the key is absent from
      // the answer.
      const { accountOverride } = c.var.session
      return c.json({ ...c.var.user, ...(accountOverride && { accountOverride }) })
    })
    app.put('/tulan/user/self', async (c) =>
      c.json(changeUser(store, c.var.records, c.var.user, await c.req.json<SentUser>())),
    )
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
      // The set keeps the first position of each tour and drops repeats: finishing "a" again after
      // ["a", "b"] still leaves ["a", "b"]. It is turned back into an array because a Set would
      // not survive as JSON.
      const tours = new Set([...(preferences.finishedProductTours ?? []), c.req.param('id')])
      return c.json(change(c.var.user, { preferences: { ...preferences, finishedProductTours: [...tours] } }))
    })
    app.post('/tulan/user/:id/update-language', async (c) => {
      const { records, user } = c.var
      const { value = '' } = await c.req.json<{ value?: string }>()
      // A missing value also fails here, before any record is looked up.
      if (!languages.includes(value)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const id = c.req.param('id')
      // Users may always change their own language; for anybody else's the right is required.
      if (id !== user._id && !records.holds('USER_MODIFY_CREATEDBY_SELF')) throw forbidden()
      return c.json(withoutSecret(change(records.get<User>('user', id), { languageId: value })))
    })
    app.get('/tulan/user/action/default-language-for-newuser', (c) => {
      // The tenant is the first owner of the user. If it isn't found, defaultLanguage is undefined
      // and vanishes from the JSON.
      const tenant = store.get('managing-entity', c.var.user.ownerIds[0]!)
      return c.json({ defaultLanguage: tenant?.languageId })
    })

    app.get('/tulan/user', (c) => {
      c.var.records.demand('USER_LIST')
      return c.json(c.var.records.query<User>('user').filter(isStaff).map(withoutSecret))
    })
    app.post('/tulan/user/query', async (c) => {
      const query = await c.req.json<EntityQuery>()
      const found = c.var.records.query<User>('user', query)
      // Employee users stay hidden unless the query asks for them by one of these three keys. An
      // empty ids array is still truthy, so it too switches the staff filter off.
      const wantsEmployees = query.includeEmployeeUsers || query.relatedEmployeeIds || query.ids
      return c.json({ list: (wantsEmployees ? found : found.filter(isStaff)).map(withoutSecret) })
    })
    // The pattern takes exactly 24 lower-case hex digits, so words such as "self" or "query" can't
    // be mistaken for an id.
    app.get('/tulan/user/:id{[0-9a-f]{24}}', (c) =>
      c.json(withoutSecret(c.var.records.get<User>('user', c.req.param('id')))),
    )
    app.get('/tulan/managing-entity/with-group-id/:id', (c) =>
      c.json(tenantsInReach(store, c.var.user).filter(({ groupId }) => groupId === c.req.param('id'))),
    )

    app.get('/tulan/user/check-email/present-and-safe/:email', (c) => {
      const email = c.req.param('email')
      const emailSafe = isEmail(email) && !throwawayMail.test(email)
      return c.json({ emailPresent: !!ownerOfEmail(store, email), emailSafe })
    })
    app.put('/tulan/user', async (c) => {
      const user = addUser(store, c.var.records, await c.req.json<SentUser>())
      // Needs the user that addUser returns, and is awaited so that the answer goes out only after
      // this step has succeeded.
      await sendFirstPassword(services, user)
      return c.json(withoutSecret(user))
    })
    app.put('/tulan/user/:id{[0-9a-f]{24}}', async (c) => {
      const { records } = c.var
      const sent = await c.req.json<SentUser>()
      return c.json(withoutSecret(changeUser(store, records, records.get('user', c.req.param('id')), sent)))
    })

    // Serves both deactivation and reactivation. The archived flag and account.active must stay
    // opposites, so they are written in one put, and account is spread to keep its other fields.
    function setActive(records: Records, id: string, active: boolean): User {
      records.demand('USER_DELETE_CREATEDBY_SELF')
      // Runs for both directions, before the record is fetched.
      if (id === records.user._id) throw new Refusal(400, 'CANNOT_DEACTIVATE_SELF')
      const user = records.get<User>('user', id)
      return withoutSecret(change(user, { archived: !active, account: { ...user.account, active } }))
    }
    app.delete('/tulan/user/:id{[0-9a-f]{24}}', (c) =>
      c.json(setActive(c.var.records, c.req.param('id'), false)),
    )
    app.get('/tulan/user/reactivate/:id', (c) => c.json(setActive(c.var.records, c.req.param('id'), true)))
  },
  seeds: {
    formerUser: {
      fill({ store, sites: [{ ownerId }] }) {
        const user = createUser(store, {
          _id: sampleUserId('former'),
          ownerIds: [ownerId],
          givenName: 'Orhan',
          surname: 'Belgin',
          email: sampleEmail('former'),
          roles: ['DOCTOR', 'DEFAULT_USER_MANAGED_MANENT'],
          workDedication: { _class: '.PartTimeWorkDedication', totalMinutesPerMonth: 2400 },
        })
        // Sets the same pair of flags as setActive does for a deactivated user, in a second put
        // over the record just created.
        store.put('user', { ...user, archived: true, account: { ...user.account, active: false } })
      },
    },
    restrictedUser: {
      fill({ store, sites: [{ ownerId }] }) {
        // Takes the last employee of this owner who isn't archived. At least one must already be
        // in the store, since the result is used without a check.
        const employee = store.all('employee').findLast((one) => one.ownerId === ownerId && !one.archived)!
        createUser(store, {
          _id: sampleUserId('restricted'),
          _class: restrictedClass,
          ownerIds: [ownerId],
          givenName: String(employee.givenName),
          surname: String(employee.surname),
          email: sampleEmail('restricted'),
          roles: ['VELSHARE_USER'],
          employeeRelated: true,
          employeeRef: { type: 'EMPLOYEE', _id: employee._id, name: employee.name },
        })
      },
    },
    eventLogs: {
      fill({ samples, sites: [site] }) {
        const events = ['Oturum açıldı', 'Uygunsuzluk oluşturuldu', 'Görev tamamlandı', 'Doküman yüklendi']
        for (let index = 0; index < 60; index++) {
          // True for indexes 0, 4, 8 and so on, hence 15 of the 60 events; only these carry
          // logOwnerRefs.
          const isView = index % 4 === 0
          // Three events share each day value, which runs from 1 to 20, and the hours cycle from 9
          // to 16.
          samples.add('event-log', site, {
            name: isView ? 'Çalışan kaydı görüntülendi' : site.chance.pick(events),
            createdByRef: userRef(site.chance.pick(['safety', 'doctor', 'gokhan', 'admin'])),
            creationDate: at(1 + Math.floor(index / 3), 9 + (index % 8), site.chance.number(0, 59)),
            ...(isView && { logOwnerRefs: [refTo('employee', site.employeeOf())] }),
          })
        }
      },
    },
  },
})
