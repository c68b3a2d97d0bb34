/*
 * Manages a class of users who are tied to named companies. One PUT route both adds and changes
 * them, depending on whether an id is sent, and DELETE switches them off without removing the
 * record. The filters let user queries include them, show nobody else or narrow them to a company.
 * Changing and deleting both fetch the user through limitedUser, so these routes don't reach other
 * accounts.
 */
import { randomBytes } from 'node:crypto'
import { createUser } from '../../access/tenants.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { sampleUserId } from '../../seed/accounts.ts'
import { companyRef, sampleCompanies } from '../../seed/companies.ts'
import { providerId } from '../../seed/tenants.ts'
import { passwordForm } from '../../session/passwords.ts'

interface Sent {
  _id?: string
  account?: { givenName?: string; surname?: string; email?: string; phone?: string }
  companyRefs?: Reference[]
}

/**
 * Spread into new users; the class alone, not the role, decides in isLimited.
 */
const limited = { _class: '.LimitedUser', roles: ['LIMITED_USER'] }
const isLimited = ({ _class }: StoredRecord) => _class === limited._class

/**
 * An id that belongs to another kind of user is answered as if it didn't exist.
 */
function limitedUser(records: Records, id: string): User {
  const user = records.get<User>('user', id)
  if (!isLimited(user)) throw notFound()
  return user
}

export default defineArea({
  filters: {
    user: {
      // With a false or empty value the limited users are left out, so a query has to ask for
      // them.
      includeLimitedUsers: (wanted, user) => !!wanted || !isLimited(user),
      onlyLimitedUsers: (wanted, user) => !wanted || isLimited(user),
      limitedUserCompanyId: (wanted, user) =>
        ((user.companyRefs ?? []) as Reference[]).some(({ _id }) => _id === wanted),
    },
  },
  routes(app, { store, passwords, outbox }) {
    app.put('/tulan/user/limited-user', async (c) => {
      const { records } = c.var
      const {
        _id,
        account: { givenName, surname, email, phone } = {},
        companyRefs = [],
      } = await c.req.json<Sent>()
      // Changing and creating need different rights, and the presence of an id decides which one
      // is asked for.
      records.demand(_id ? 'USER_MODIFY_CREATEDBY_SELF' : 'USER_CREATE')
      if (!givenName || !surname || !email || !companyRefs.length) throw new Refusal(400, 'MALFORMED_REQUEST')
      // The owners follow from the companies and are worked out again at each change. Three
      // companies with the owners P, P and Q give P and Q.
      const ownerIds = [...new Set(companyRefs.map((one) => String(records.get('company', one._id).ownerId)))]
      // Looks at all stored users and ignores case. The user being changed is skipped, as
      // otherwise saving without a new address would be refused.
      const isTaken = store
        .all<User>('user')
        .some((other) => other._id !== _id && other.account.email.toLowerCase() === email.toLowerCase())
      if (isTaken) throw new Refusal(409, 'ACCOUNT_ALREADY_PRESENT')

      const account = { givenName, surname, email, phone }
      if (_id) {
        const known = limitedUser(records, _id)
        const name = `${givenName} ${surname}`
        const changed = { givenName, surname, name, ownerIds, companyRefs }
        // The known account is spread first, so fields that the form doesn't have, such as active,
        // survive the change.
        return c.json(
          store.put('user', { ...known, ...changed, account: { ...known.account, ...account, name } }),
        )
      }
      const { languageId } = c.var.user
      const user = createUser(store, { ...limited, ...account, ownerIds, companyRefs, languageId })
      // Nine random bytes give twelve characters without padding. The mail carries this text,
      // while the password store gets the result of passwordForm.
      const secret = randomBytes(9).toString('base64url')
      await passwords.set(user._id, passwordForm(secret))
      outbox.send({ kind: 'mail', to: email, text: 'Your password is', secret })
      return c.json(user)
    })

    app.delete('/tulan/user/limited-user/:id', (c) => {
      c.var.records.demand('USER_DELETE_CREATEDBY_SELF')
      const user = limitedUser(c.var.records, c.req.param('id'))
      // The inactive account also takes the user out of the people that the job import matches.
      store.put('user', { ...user, archived: true, account: { ...user.account, active: false } })
      return c.json({ removed: true })
    })
  },
  seeds: {
    limitedUsers: {
      // One sample user, tied to the first of the sample companies.
      fill({ store }) {
        createUser(store, {
          ...limited,
          _id: sampleUserId('client'),
          ownerIds: [providerId],
          givenName: 'Tarık',
          surname: 'Yıldırak',
          email: 'tarik@yildirak.example',
          companyRefs: [companyRef(sampleCompanies[0]!)],
        })
      },
    },
  },
})
