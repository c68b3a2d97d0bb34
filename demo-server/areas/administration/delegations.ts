/*
 * Lets users make delegations, find and chart them by expiry, and ask whether one allows them to
 * change a record. The route for making them only checks the right and the body; storing is left
 * to the handler that `next` reaches. Filters and report take `isInForce` from the access code, so
 * a delegation shown as in force is judged by the same date rule as one that gives access.
 */
import { type Delegation, delegationClass, isDelegated, isInForce } from '../../access/delegations.ts'
import { defineArea } from '../../areas.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import { Refusal } from '../../refusal.ts'
import { userRef } from '../../seed/accounts.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'

const path = 'auth-delegation'
const chart = 'AUTHORIZATION_DELEGATION.REPORT.EXPIRY_STATUS'

/** Single records are delegated by the server alone. */
function isComplete(sent: Delegation): boolean {
  const { _class, requestingActorRef: person, requestingRoleRef: role } = sent
  if (!sent.untilDate || !sent.allowedActions?.length) return false
  if (_class === delegationClass('Creator')) return !!sent.sourceCreatorRef && !!person
  // Exactly one of person and role has to be there: both or neither gives false. Any class other
  // than `Creator` and `Class` also ends here with false, `Entity` included.
  return _class === delegationClass('Class') && !!sent.targetEntityClass && !person !== !role
}

export default defineArea({
  filters: {
    [path]: {
      // The two filters split the delegations between them, so a query that sets both finds
      // nothing.
      unexpiredOnly: (wanted, delegation) => !wanted || isInForce(delegation),
      expiredOnly: (wanted, delegation) => !wanted || !isInForce(delegation),
    },
  },
  reports: {
    AUTHORIZATION_DELEGATION({ records, list }) {
      const inForce = list.filter(isInForce).length
      const [active, expired] =
        records.user.languageId.toLowerCase() === 'tr'
          ? ['Yürürlükte', 'Süresi dolmuş']
          : ['In force', 'Expired']
      // Each slice carries the query that finds its records, so these words must stay the same as
      // the names of the filters above.
      const value = [
        { name: active, value: { value: inForce }, query: { unexpiredOnly: true } },
        { name: expired, value: { value: list.length - inForce }, query: { expiredOnly: true } },
      ]
      return { aggregates: [{ name: chart, comparable: false, value: [{ name: chart, value }] }] }
    },
  },
  routes(app, { store }) {
    app.get(`/tulan/${path}/can-modify-entity/:id`, (c) => {
      const { records, user } = c.var
      // The address gives an id without its type, so the types are tried until one has a delegated
      // record. False says only that no delegation helps; the user's own rights aren't looked at.
      const canModify = [...recordTypes.keys()].some((kind) => {
        const record = records.find(kind, c.req.param('id'))
        return !!record && isDelegated(store, user, 'MODIFY', kind, record)
      })
      return c.json({ canModify })
    })
    app.on(['POST', 'PUT'], `/tulan/${path}`, async (c, next) => {
      c.var.records.demand('AUTHORIZATION_DELEGATION_CREATE')
      // Hono keeps the body it has read, so the next handler can read it again.
      if (!isComplete(await c.req.json<Delegation>())) throw new Refusal(400, 'MALFORMED_REQUEST')
      return next()
    })
  },
  seeds: {
    delegations: {
      fill({ samples, sites: [site] }) {
        // With `days` 40 the dates are `at(60)` and `at(40)`, with -21 they are `at(20)` and
        // `at(-21)`. What `fields` holds replaces the defaults, as the actions do in the `Class`
        // sample.
        const add = (kind: Parameters<typeof delegationClass>[0], days: number, fields: object) =>
          samples.add(path, site, {
            _class: delegationClass(kind),
            allowedActions: ['MODIFY'],
            creationDate: at(Math.max(days, 0) + 20),
            untilDate: at(days, 0),
            ...fields,
          })
        add('Creator', -21, { sourceCreatorRef: userRef('gokhan'), requestingActorRef: userRef('nehir') })
        add('Creator', 40, { sourceCreatorRef: userRef('sophie'), requestingActorRef: userRef('nurse') })
        add('Class', -90, {
          targetEntityClass: recordTypes.get('near-miss')!.className,
          requestingRoleRef: { _id: 'TECHNICIAN' },
          allowedActions: ['MODIFY', 'DELETE'],
        })
        const [zone] = samples.ofSite('zone', site)
        if (zone)
          add('Entity', -7, { relatedEntityRef: refTo('zone', zone), requestingActorRef: userRef('levent') })
      },
    },
  },
})
