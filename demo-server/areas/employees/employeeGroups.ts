/*
 * Works out which employees belong to a group and which records require something of groups. A
 * group stores criteria and a few added ids, not its members; membersOf evaluates them anew for
 * counts, lists, requirement strategies and the log of changes. Saving a group compares the
 * members before and after and logs the difference. In the other direction, owners searches the
 * registered record types for those whose requirement strategy fits a condition. Employees are
 * compared as objects and not by id, so these comparisons need records to hand out the same object
 * for the same employee.
 */
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { type Records, referenceTo, typeOf } from '../../records/records.ts'
import { forbidden, notFound, Refusal } from '../../refusal.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { shownTo } from './employeeRecords.ts'

const path = 'custom-employee-group'

interface Group extends StoredRecord {
  name: string
  query: EntityQuery & { companyIds?: string[] }
  additionalEmployeeIds?: string[]
  fromTemplateRef?: Reference
}

/** Both bounds of the age apply, unless the criteria say that one is enough. */
function matching(records: Records, query: EntityQuery): StoredRecord[] {
  const { ageRestrictionWorksWithOr, ageAfter, ageBefore, ...others } = query
  // A missing bound or one of 0 leaves nothing to choose between, so the criteria go out
  // unchanged. With ageAfter 50 and ageBefore 18 a single query would ask for both at once; two
  // queries joined take whoever meets either, and the Set keeps those who meet both from appearing
  // twice.
  if (!ageRestrictionWorksWithOr || !ageAfter || !ageBefore) return records.query('employee', query)
  return [
    ...new Set([
      ...records.query('employee', { ...others, ageAfter }),
      ...records.query('employee', { ...others, ageBefore }),
    ]),
  ]
}

function membersOf(records: Records, { query, additionalEmployeeIds: ids }: Group): StoredRecord[] {
  const added = ids?.length ? records.query('employee', { ids }) : []
  // Whoever meets the criteria and was also added by hand counts once.
  return [...new Set([...matching(records, query), ...added])]
}

interface Template {
  _id: string
  _class: string
  name: string
  registrationType?: string
  occupation?: string
  query?: EntityQuery
}

/**
 * Anchored at both ends, so the whole class name has to fit and not just a part of it.
 */
const templateClass =
  /^com\.halvestor\.tulan\.model\.employee\.group\.template\.\w+QueryBasedDynamicEmployeeGroupTemplate$/

function queryOf({ registrationType, occupation, query }: Template): EntityQuery | undefined {
  // The registration type goes before the occupation, and both go before a query of the template's
  // own. With none of the three the result is undefined, which groupOf refuses.
  if (registrationType) return { registrationTypes: [registrationType] }
  return occupation ? { occupationExactList: [occupation] } : query
}

function groupOf(records: Records, ownerId: string, template: Template): StoredRecord {
  if (!records.user.ownerIds.includes(ownerId)) throw forbidden()
  const query = queryOf(template)
  if (!query || !templateClass.test(template._class)) throw new Refusal(400, 'MALFORMED_REQUEST')
  // Asking again for the same owner and template gives the existing group as it is, even if its
  // name or criteria differ from the template by now.
  const known = records
    .all<Group>(path)
    .find((group) => group.ownerId === ownerId && group.fromTemplateRef?._id === template._id)
  return (
    known ??
    records.create(path, {
      _class: '.CustomEmployeeQueryBasedDynamicEmployeeGroup',
      category: 'USER_CREATED_GENERAL',
      ownerId,
      name: template.name,
      query,
      additionalEmployeeIds: [],
      fromTemplateRef: { _id: template._id, name: template.name, type: template._class },
    })
  )
}

interface Strategy {
  _class?: string
  dynamicGroupRefs?: Reference[]
  stdGroupSpecRef?: Reference
  companyContainerRefs?: Reference[]
  companyIds?: string[]
  departmentIds?: string[]
}

/** Those whom a requirement strategy covers. */
export function requiredEmployees(records: Records, strategy: Strategy): StoredRecord[] {
  const { _class = '', dynamicGroupRefs = [], companyIds, departmentIds } = strategy
  // The first filled criterion decides and the others are ignored: departments, then the standard
  // group, company containers, companies, and last the dynamic groups. A strategy with departments
  // and companies therefore covers just the departments.
  if (departmentIds?.length) return records.query('employee', { departmentIds })
  const { stdGroupSpecRef, companyContainerRefs } = strategy
  if (stdGroupSpecRef) return records.query('employee', { stdGroupIds: [stdGroupSpecRef._id] })
  const companyContainerIds = companyContainerRefs?.map(({ _id }) => _id)
  if (companyContainerIds?.length) return records.query('employee', {}, { companyContainerIds })
  // Without companies it is about those of the whole tenant.
  if (companyIds?.length || _class.endsWith('.CompanyScaleRequiredRequirementStrategy'))
    return records.query('employee', { companyIds })
  // An employee in several groups is covered once. Without groups nobody is covered, unlike the
  // company-wide strategy above.
  return [...new Set(dynamicGroupRefs.flatMap(({ _id }) => membersOf(records, records.get(path, _id))))]
}

/**
 * A strategy under riskAffected goes before the record's own. The empty object at the end lets
 * callers read fields of records that have neither.
 */
const strategyOf = ({ requirementStrategy, riskAffected }: StoredRecord): Strategy =>
  ((riskAffected as StoredRecord | undefined)?.requirementStrategy ?? requirementStrategy ?? {}) as Strategy
const groupsIn = (record: StoredRecord) => strategyOf(record).dynamicGroupRefs ?? []

/** Records that may be required of groups, by their class, as far as one of them fits. */
function owners(records: Records, fits: (record: StoredRecord) => boolean, onlyRiskMitigating = false) {
  const wanted = `${onlyRiskMitigating ? 'RiskMitigating' : ''}RequirementStrategyOwningEntity`
  const types = [...entityRegistry].filter(([, { interfaces }]) => interfaces.includes(wanted))
  const found = types.map(([className, { registry }]) => {
    // This path is that of the type at hand and hides the module's constant of the same name.
    const path = registry.restBasePath.replace('tulan/', '')
    // Types that the user may not list give an empty list instead of a refusal, and then vanish
    // below together with those where nothing fits.
    const { list } = typeOf(path).rights
    return [className, !list || records.holds(list) ? records.query(path).filter(fits) : []] as const
  })
  return Object.fromEntries(found.filter(([, list]) => list.length))
}

const logPath = 'employee-group-employee-content-transition-log'

/** Tells who enters a group and who leaves it. */
function logChange(store: Store, records: Records, before: StoredRecord[], group: Group): void {
  // The members are evaluated from the group as saved, so the caller has to collect the earlier
  // ones before saving. With A and B before and B and C now, C is logged as ADD and A as REMOVE,
  // while B leaves no entry.
  const now = membersOf(records, group)
  const log = (transitionType: string) => (employee: StoredRecord) =>
    store.put(logPath, {
      _id: newRecordId(),
      _class: typeOf(logPath).className,
      ownerId: group.ownerId,
      creationDate: Date.now(),
      createdByRef: referenceTo(records.user),
      transitionType,
      employeeRef: { _id: employee._id, name: employee.name, type: 'EMPLOYEE' },
      employeeGroupRef: { _id: group._id, name: group.name, type: typeOf(path).className },
    })
  const [was, is] = [new Set(before), new Set(now)]
  store.together(() => {
    now.filter((employee) => !was.has(employee)).forEach(log('ADD'))
    before.filter((employee) => !is.has(employee)).forEach(log('REMOVE'))
  })
}

const uses = (ids: string[]) => (record: StoredRecord) =>
  groupsIn(record).some(({ _id }) => ids.includes(_id))
const ofGroups = { employeeGroupIds: (ids: unknown, record: StoredRecord) => uses(ids as string[])(record) }

/** A group without companies is about all of them. */
function isAbout(companyIds: unknown, group: StoredRecord): boolean {
  // The companies are those in the group's criteria; one in common with the wanted ones is enough.
  const own = (group as Group).query.companyIds ?? []
  return !own.length || own.some((id) => (companyIds as string[]).includes(id))
}

function checked(group: Group): Group {
  if (!group.name || !group.query) throw new Refusal(400, 'MALFORMED_REQUEST')
  return group
}

/**
 * Only the end is anchored, so the package in front of the class name doesn't matter.
 */
const triggerClass = /\.EmailTo\w+EventDefinition$/

/**
 * The type is copied below with other rights rather than changed, so this object stays as it was.
 */
const groupType = typeOf(path)

export default defineArea({
  // Whoever may make groups may change all of them.
  recordTypes: [
    {
      ...groupType,
      rights: { ...groupType.rights, modifyOwn: 'EMPLOYEE_SET_CREATE', modifyOthers: 'EMPLOYEE_SET_CREATE' },
    },
  ],
  reports: {
    EMPLOYEE_SET: ({ list }) => ({
      statValues: [{ name: 'CUSTOM_EMPLOYEE_GROUP.MULTIPLE_NAME', value: list.length }],
    }),
  },
  filters: {
    'triggered-event-definition': ofGroups,
    'workplace-policy': ofGroups,
    [path]: {
      companyIds: isAbout,
      employeeQuery(wanted, group) {
        // Of the wanted criteria only the companies are looked at; without them the filter lets
        // the group pass.
        const { companyIds = [] } = wanted as Group['query']
        return !companyIds.length || isAbout(companyIds, group)
      },
    },
  },
  routes(app, { store }) {
    // Checks the right before looking up a group, so routes that go through here need no check of
    // their own for listing.
    function groups(records: Records, ids: string[]): Group[] {
      records.demand('EMPLOYEE_SET_LIST')
      return ids.map((id) => records.get<Group>(path, id))
    }
    const members = (records: Records, ids: string[]) => [
      ...new Set(groups(records, ids).flatMap((group) => membersOf(records, group))),
    ]
    function shownMembers(records: Records, ids: string[]): StoredRecord[] {
      // Seeing the people takes this right on top of the one for listing groups, whereas the count
      // needs only the latter. shownTo then prepares each employee for the asking user.
      records.demand('EMPLOYEE_READ')
      return members(records, ids).map((employee) => shownTo(records, employee))
    }

    app.on(['POST', 'PUT'], '/tulan/triggered-event-definition', async (c, next) => {
      const { name, _class, transitionType } = await c.req.json<StoredRecord>()
      if (!name || !transitionType || !triggerClass.test(String(_class)))
        throw new Refusal(400, 'MALFORMED_REQUEST')
      // This handler only checks the request; next hands it on to whichever route comes after.
      return next()
    })
    app.post(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const saved = records.create(path, checked(await c.req.json<Group>())) as Group
      // With nobody before, each member of the new group is logged as ADD.
      logChange(store, records, [], saved)
      return c.json(saved)
    })
    app.put(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const group = checked(await c.req.json<Group>())
      // This has to run before the update: afterwards the old criteria are gone, and the log would
      // find no difference.
      const before = membersOf(records, records.get(path, group._id))
      const saved = records.update(path, group) as Group
      logChange(store, records, before, saved)
      return c.json(saved)
    })
    app.post(`/tulan/${path}/create-or-return-from-template/:ownerId`, async (c) =>
      c.json(groupOf(c.var.records, c.req.param('ownerId'), await c.req.json<Template>())),
    )
    app.get(`/tulan/${path}/count-group/:id`, (c) =>
      c.json(members(c.var.records, [c.req.param('id')]).length),
    )
    app.post(`/tulan/${path}/show-group`, async (c) =>
      c.json(shownMembers(c.var.records, await c.req.json<string[]>())),
    )
    app.get(`/tulan/${path}/total-employee-of-each-group`, (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_SET_LIST')
      // The criteria of each group are evaluated one after the other, so the effort grows with the
      // number of groups.
      const counts = records.query<Group>(path).map((group) => [group._id, membersOf(records, group).length])
      return c.json(Object.fromEntries(counts) as Record<string, number>)
    })
    app.post(`/tulan/${path}/groups-of/:employeeId`, (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_SET_LIST')
      const employee = records.get('employee', c.req.param('employeeId'))
      const found = records.query<Group>(path).filter((group) => membersOf(records, group).includes(employee))
      // An employee without groups is answered with null, not with an empty list.
      return c.json(found.length ? found : null)
    })
    app.post('/tulan/employee/show-required', async (c) => {
      const { records } = c.var
      records.demand('EMPLOYEE_READ')
      const covered = requiredEmployees(records, await c.req.json<Strategy>())
      return c.json(covered.map((employee) => shownTo(records, employee)))
    })

    app.get(`/tulan/${path}/relationships/:id`, (c) => {
      const [group] = groups(c.var.records, [c.req.param('id')])
      // One id was asked for, so the list holds one group; reading it first also applies the right
      // to list groups.
      return c.json(owners(c.var.records, uses([group!._id])))
    })
    app.post(`/tulan/${path}/relationships`, async (c) => {
      const ids = await c.req.json<string[]>()
      return c.json(owners(c.var.records, uses(ids), c.req.query('onlyRiskMitigating') === 'true'))
    })
    app.get(`/tulan/${path}/requirement-strategy-owners/:id`, (c) => {
      groups(c.var.records, [c.req.param('id')])
      // The class is recognised by its ending. A record without a strategy turns into the text
      // "undefined", which doesn't fit.
      const isByGroups = (record: StoredRecord) =>
        String(strategyOf(record)._class).endsWith('.CustomEmployeeGroupBasedRequirementStrategy')
      return c.json(owners(c.var.records, isByGroups))
    })
    app.post(`/tulan/${path}/update-relationships`, async (c) => {
      const changed = await c.req.json<StoredRecord[]>()
      const { records } = c.var
      // A record may be of a subclass, which the registry doesn't have.
      const pathOf = ({ _id }: StoredRecord) => {
        // The type is found by searching the records that the user may list for this id, and the
        // key of the first hit is its registered class. A record that isn't among them ends in
        // notFound. The search runs through the registered types once for each changed record.
        const [className = ''] = Object.keys(owners(records, (record) => record._id === _id))
        const type = entityRegistry.get(className)
        if (!type) throw notFound()
        return type.registry.restBasePath.replace('tulan/', '')
      }
      // actualType is taken off so that it isn't saved with the record.
      const update = ({ actualType: _actualType, ...record }: StoredRecord) =>
        records.update(pathOf(record), record)
      return c.json(records.together(() => changed.map(update)))
    })
  },
})
