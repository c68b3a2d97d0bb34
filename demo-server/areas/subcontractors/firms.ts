/*
 * Serves what surrounds a subcontractor firm: counts of the records that refer to it, a
 * spreadsheet of its representatives, and the accounts of these. The routes that change accounts
 * first demand a right from the caller's `records`, then read or write users in the store.
 * `representative` stands between an id from the request and a user, so that removal and password
 * reset reach no other kind of account. When a firm is removed, its people and machines go with
 * it.
 */
import writeSheet from 'write-excel-file/node'
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { createUser } from '../../access/tenants.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { checkUser, sendFirstPassword, type SentUser, withoutSecret } from '../administration/userAccounts.ts'

const isRepresentative = ({ _class }: User) => _class === '.SubcontractorUser'

/**
 * Other kinds of users are reported as not found, although the id exists.
 */
function representative(records: Records, id: string): User {
  const user = records.get<User>('user', id)
  if (!isRepresentative(user)) throw notFound()
  return user
}

/** The types of records that are about a firm, by their addresses. */
const ofFirms = [...entityRegistry].flatMap(([className, { interfaces, registry }]) => {
  const path = registry.restBasePath.replace('tulan/', '')
  // An empty array makes `flatMap` drop the type. Types without a known record path go too, which
  // is why `countsOf` may look them up with `!`.
  return interfaces.includes('SubcontractorRelatedEntity') && recordTypes.has(path) ? { className, path } : []
})

function countsOf(records: Records, firmId: string): Record<string, number> {
  const counts = ofFirms
    .filter(({ path }) => records.holds(recordTypes.get(path)!.rights.list ?? ''))
    .map(({ className, path }) => {
      const found = records.query(path, {}).filter((record) => {
        const firm = record.subcontractorRef as Reference | undefined
        const origins = (record.stemmingEntityRefs ?? []) as Reference[]
        // A record counts once, whether it names the firm directly, stems from it, or both.
        return firm?._id === firmId || origins.some(({ _id }) => _id === firmId)
      })
      return [className, found.length] as const
    })
  // Types with no records are dropped: counts of 3 and 0 leave one entry.
  return Object.fromEntries(counts.filter(([, count]) => count))
}

const headings = {
  TR: ['Alt işveren', 'Ad', 'Soyad', 'E-posta', 'Cep telefonu'],
  EN: ['Subcontractor', 'Name', 'Surname', 'E-mail', 'Mobile phone'],
}
const excel = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

export default defineArea({
  routes(app, services) {
    const { store } = services

    app.get('/tulan/subcontractor/count-implementors/:id', (c) => {
      const firm = c.var.records.get('subcontractor', c.req.param('id'))
      return c.json(countsOf(c.var.records, firm._id))
    })

    app.post('/tulan/subcontractor/excel-report/subcontractor-users', async (c) => {
      const { records } = c.var
      records.demand('SUBCONTRACTOR_CREATE')
      const { whole, companyQuery } = readQuery(await c.req.json<object>())
      // Read from the store and not through `records`, so archived accounts have to be sorted out
      // here. The caller's view limits the firms below instead.
      const users = store.all<User>('user').filter((user) => isRepresentative(user) && !user.archived)
      // One row per pair of firm and user: a representative of two listed firms appears twice, and
      // a firm without representatives not at all.
      const rows = records
        .query('subcontractor', whole, companyQuery)
        .flatMap((firm) =>
          users
            .filter(({ relatedContractorRefs = [] }) =>
              (relatedContractorRefs as Reference[]).some(({ _id }) => _id === firm._id),
            )
            .map(({ account: { givenName, surname, email, phone } }) =>
              [firm.name, givenName, surname, email, phone].map((text) => String(text ?? '')),
            ),
        )
      // Any language but Turkish gets the English headings.
      const titles = headings[records.user.languageId.toUpperCase() === 'TR' ? 'TR' : 'EN']
      const sheet = await writeSheet([
        titles.map((value) => ({ value, fontWeight: 'bold' as const })),
        ...rows,
      ]).toBuffer()
      return c.body(new Uint8Array(sheet), 200, { 'Content-Type': excel })
    })

    app.put('/tulan/user/subcontractor-user', async (c) => {
      const { records } = c.var
      records.demand('SUBCONTRACTOR_CREATE')
      const sent = await c.req.json<SentUser>()
      // Firms are looked up through the caller's `records` before anything is created, and their
      // owners are needed below.
      const firms = ((sent.relatedContractorRefs ?? []) as Reference[]).map(({ _id }) =>
        records.get('subcontractor', _id),
      )
      // Without a firm the account would have no owners.
      if (!firms.length) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Just the account is passed on for checking. Roles in the request are ignored, as the new
      // user's role is fixed below.
      checkUser(store, records, { account: sent.account })
      const { givenName = '', surname = '', email = '', phone } = sent.account!
      // Owners are taken from the firms, without duplicates: two firms of one owner give a single
      // id.
      const user = createUser(store, {
        _class: '.SubcontractorUser',
        ownerIds: [...new Set(firms.map(({ ownerId }) => String(ownerId)))],
        roles: ['SUBCONTRACTOR_REPRESENTATIVE'],
        languageId: c.var.user.languageId,
        createdByRef: referenceTo(c.var.user),
        relatedContractorRefs: sent.relatedContractorRefs,
        givenName,
        surname,
        email,
        phone,
      })
      // Needs the stored user, so it follows the creation.
      await sendFirstPassword(services, user)
      return c.json(withoutSecret(user))
    })

    app.delete('/tulan/user/subcontractor-user/:id', (c) => {
      c.var.records.demand('SUBCONTRACTOR_CREATE')
      // `representative` runs before `remove`, so an id of another kind of user throws and nothing
      // is deleted.
      store.remove('user', representative(c.var.records, c.req.param('id'))._id)
      return c.json({ removed: true })
    })

    app.post('/tulan/user/subcontractor-user/reset-password', async (c) => {
      c.var.records.demand('USER_SUBCONTRACTORUSER_RESETPASSWORD')
      const { _id = '' } = await c.req.json<{ _id?: string }>()
      await sendFirstPassword(services, representative(c.var.records, _id))
      return c.json({})
    })
  },
  afterRemove: {
    /** Nobody can reach them without their firm. */
    subcontractor({ _id: firmId }, { store }) {
      // Goes to the store directly, so the rights of whoever removed the firm aren't asked again
      // for these records.
      for (const path of ['subcontractor-employee', 'subcontractor-machinery'])
        for (const { _id, subcontractorRef } of store.all(path))
          if ((subcontractorRef as Reference | undefined)?._id === firmId) store.remove(path, _id)
    },
  },
})
