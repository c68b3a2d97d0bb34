/*
 * Lets employees read what concerns themselves without staff rights. A record counts as their own
 * when it refers to their account or to their employee record, and most routes here select by that
 * test before the client's query is applied. Personal reminders are guarded in two steps, one that
 * hides them from general queries and one that checks who asks.
 */
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { selectRecords } from '../../records/query.ts'
import type { StoredRecord } from '../../records/store.ts'
import { forbidden } from '../../refusal.ts'
import { shownTo } from '../employees/employeeRecords.ts'

type Fields = Record<string, unknown>

/**
 * Accepts one reference, a list or nothing, so callers need not know which form a field has.
 */
const idsOf = (references: unknown) => ([references ?? []].flat() as Reference[]).map(({ _id }) => _id)

/** The account and the employee record behind it. */
const ownIds = ({ _id, employeeRef }: User) => [_id, ...idsOf(employeeRef)]

/** Lists of several classes say which one each record has; the newest stands first. */
const mixedList = (records: StoredRecord[], query: EntityQuery) => ({
  list: selectRecords(
    records.toSorted((one, other) => Number(other.creationDate) - Number(one.creationDate)),
    query,
  ).map((record) => ({ ...record, type: record._class })),
})

const reported = ['non-conformity', 'near-miss', 'suggestion']
const assigned = ['preventive', 'action-item']

/**
 * Both ids are compared, since reports name the account as their creator while tasks name the
 * employee as assignee.
 */
function isOwn(records: Records, field: 'createdByRef' | 'assigneeRefs') {
  const own = ownIds(records.user)
  return (record: StoredRecord) => idsOf(record[field]).some((id) => own.includes(id))
}

/** What applies to everybody at the company, and to the employee's own places. */
function concerns({ departmentRef, zoneRefs }: StoredRecord) {
  const places = [...idsOf(departmentRef), ...idsOf(zoneRefs)]
  return (risk: StoredRecord) => {
    const affected = [...idsOf(risk.departmentRef), ...idsOf(risk.zoneRefs)]
    // A risk tied to no department or zone concerns everyone at the company.
    return !affected.length || affected.some((id) => places.includes(id))
  }
}

/** What ordinary employees read of themselves, without the rights of staff. */
export default defineArea({
  filters: {
    summary: {
      // One id must meet both conditions: it was asked for and, for a personal reminder, it is the
      // reader's own. Asking for a colleague's id together with one's own therefore does not open
      // the colleague's reminder.
      relatedEntityIds: (wanted, { relatedEntities, isPersonal }, { user }) =>
        idsOf(relatedEntities).some(
          (id) => (wanted as string[]).includes(id) && (!isPersonal || ownIds(user).includes(id)),
        ),
    },
  },
  // A reminder for one person is no figure of the company.
  hidden: { summary: ({ isPersonal }, query) => !!isPersonal && !query.relatedEntityIds },
  routes(app) {
    app.get('/tulan/velshare/self-details', (c) => {
      const { records, user } = c.var
      return c.json(shownTo(records, records.get('employee', idsOf(user.employeeRef)[0] ?? '')))
    })
    app.post('/tulan/velshare/query', async (c) => {
      const { records } = c.var
      // Own reports are picked before the client's query is applied, so the query can narrow the
      // list but not widen it.
      const all = reported.flatMap((path) => records.all(path)).filter(isOwn(records, 'createdByRef'))
      return c.json(mixedList(all, await c.req.json<EntityQuery>()))
    })
    app.post('/tulan/velshare/query-assigned/query', async (c) => {
      const { records } = c.var
      // The states are taken out of the query because they are applied here; the rest goes on to
      // `mixedList`.
      const { includedTaskStates: states, ...query } = await c.req.json<Fields>()
      // Without a list of states all tasks pass, but an empty list lets none through.
      const all = assigned
        .flatMap((path) => records.all(path))
        .filter(isOwn(records, 'assigneeRefs'))
        .filter(({ state }) => !Array.isArray(states) || states.includes(state))
      return c.json(mixedList(all, query))
    })
    app.get('/tulan/velshare/lms-course/:id', (c) =>
      c.json(c.var.records.get('lms-course', c.req.param('id'))),
    )
    app.post('/tulan/risk/query/employee-risks/:id', async (c) => {
      const { records, user } = c.var
      const id = c.req.param('id')
      // Employees may ask by their account id or employee id; anyone else needs the right to list
      // risks. This is checked before the employee is read.
      if (!ownIds(user).includes(id) && !records.holds('RISK_LIST')) throw forbidden()
      const employee = records.get('employee', id)
      // The risks are limited to the employee's company first, then to their places. Those without
      // a current score show their first one, on a copy that leaves the stored risk unchanged.
      const risks = records
        .query('risk', { companyIds: idsOf(employee.companyRef) })
        .filter(concerns(employee))
        .map((risk) => ({ ...risk, currentRiskScoring: risk.currentRiskScoring ?? risk.riskScoring }))
      return c.json({ list: selectRecords(risks, await c.req.json<EntityQuery>()) })
    })
  },
})
