/*
 * Answers what users ask about their own tenants: the records and users, the language, a sheet of
 * role permissions and the configuration strategies. Most routes start from `tenantsOf`, so a
 * tenant outside the user's `ownerIds` isn't found. Where a single tenant is meant without an id,
 * it is the first of those ids. A strategy that the tenant hasn't stored is answered from the
 * defaults above the routes.
 */
import writeSheet from 'write-excel-file/node'
import { defineArea } from '../../areas.ts'
import type { User } from '../../context.ts'
import { notFound } from '../../refusal.ts'
import { rightIds } from '../../access/rights.ts'
import { holdsRight, isOperator, roles } from '../../access/roles.ts'
import type { StoredRecord } from '../../records/store.ts'
import type { Tenant } from '../../access/tenants.ts'

/**
 * Serves both as the name of the collection and as part of the paths.
 */
const strategies = 'managing-entity-config-strategy'
/**
 * Builds the full class name, which is the key of `defaultStrategies` and also what clients put in
 * the path.
 */
const strategyClass = (name: string) =>
  `com.halvestor.tulan.model.managingentity.config.${name}ConfigStrategy`

/** What holds for a tenant that has not decided otherwise. */
const defaultStrategies: Record<string, object> = {
  [strategyClass('RiskScoringMethodPolicy')]: {
    entityTypeRiskScoringMethodRestrictionEnabled: false,
    applicableRiskScoringMethods: ['MATRIX', 'FINE_KINNEY'],
  },
  [strategyClass('CapaBehaviourManagingEntity')]: {},
  [strategyClass('TrainingPolicy')]: {},
  [strategyClass('PrintoutForm')]: {},
  [strategyClass('CertificateForm')]: {},
  [strategyClass('ScoreCard')]: {
    scoreCardConfig: {
      scoreCardItems: ['EXAMINATION', 'TRAINING_SPEC', 'STOCK_ITEM', 'EMERGENCY_PLAN'].map((_id) => ({
        summaryGroupRef: { _id },
      })),
    },
  },
  [strategyClass('RiskAssessment')]: {},
}

export default defineArea({
  routes(app, { store, info }) {
    // Keeps the order of `ownerIds` and skips an id that has no record, so the result may be
    // empty.
    const tenantsOf = (user: User) =>
      user.ownerIds.flatMap((id) => store.get<Tenant>('managing-entity', id) ?? [])
    const usersOf = (tenant: Tenant) =>
      store.all<User>('user').filter((user) => user.ownerIds.includes(tenant._id))

    app.get('/tulan/managing-entity/mine', (c) => c.json(tenantsOf(c.var.user)))
    // An object from tenant id to users; someone who belongs to two of the tenants appears under
    // both.
    app.get('/tulan/managing-entity/users-mine', (c) =>
      c.json(Object.fromEntries(tenantsOf(c.var.user).map((tenant) => [tenant._id, usersOf(tenant)]))),
    )
    app.post('/tulan/managing-entity/update-language', async (c) => {
      c.var.records.demand('MANAGING_ENTITY_CONFIG_MODIFY_CREATEDBY_SELF')
      const { value } = await c.req.json<{ value: string }>()
      // Only the first tenant changes, even for a user of several.
      const [tenant] = tenantsOf(c.var.user)
      if (!tenant) throw notFound()
      return c.json(store.put('managing-entity', { ...tenant, languageId: value }))
    })
    // A guard in front of writing: it gives no answer itself but hands the request to the next
    // matching handler. Hono runs handlers in the order they were registered, so the guard has to
    // come before the one that writes.
    app.on(['POST', 'PUT'], `/tulan/${strategies}`, (c, next) => {
      c.var.records.demand('MANAGING_ENTITY_CONFIG_MODIFY_CREATEDBY_SELF')
      return next()
    })
    app.get('/tulan/managing-entity/:id/role-permissions-excel', async (c) => {
      c.var.records.demand('USER_CREATE')
      // Searching the user's own tenants, rather than the store, keeps other tenants' ids out of
      // reach.
      const tenant = tenantsOf(c.var.user).find(({ _id }) => _id === c.req.param('id'))
      if (!tenant) throw notFound()
      const permitted = tenant.permittedRoles ?? []
      // Role names head the columns when labels are asked for; a role without a name, or any other
      // display mode, falls back to the id.
      const titles = permitted.map(
        ({ _id, name }) => (c.req.query('displayMode') === 'labels' && name) || _id,
      )
      // One row per right and one column per role. Cells follow the order of `permitted`, as the
      // titles do; the empty first title stands above the rights. With two roles, a row has three
      // cells.
      const rows = rightIds.map((right) => [
        right,
        ...permitted.map(({ _id }) => (holdsRight([_id], right) ? '✓' : '')),
      ])
      const sheet = await writeSheet([['', ...titles], ...rows]).toBuffer()
      return c.body(new Uint8Array(sheet), 200, {
        'Content-Type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
      })
    })
    app.get(`/tulan/${strategies}/present-or-default/class/:class`, (c) => {
      const className = c.req.param('class')
      // A strategy stored for the user's first tenant wins over the default.
      const own = c.var.records
        .all<StoredRecord>(strategies)
        .find(({ _class, ownerId }) => _class === className && ownerId === c.var.user.ownerIds[0])
      // `Object.hasOwn` keeps inherited names such as "toString" from passing as a known class. A
      // known class with an empty default is still found and answered with its `_class` alone.
      if (!own && !Object.hasOwn(defaultStrategies, className)) throw notFound()
      return c.json(own ?? { _class: className, ...defaultStrategies[className] })
    })
    app.get('/admin/managing-entity/query-only-active-entity-names', (c) =>
      c.json(Object.fromEntries(tenantsOf(c.var.user).map(({ _id, name }) => [_id, name]))),
    )
    app.get('/admin/list-authentication-services', (c) => {
      // One entry, since the server has a single authentication type; its id doubles as the name.
      const id = info.authenticationType
      return c.json([{ _id: id, id, name: id }])
    })
    app.get('/admin/roles-with-rights', (c) => {
      // Operators get the list without holding USER_LIST; everybody else needs that right.
      if (!isOperator(c.var.user)) c.var.records.demand('USER_LIST')
      return c.json(roles.map(({ _id, name }) => ({ _id, name })))
    })
  },
})
