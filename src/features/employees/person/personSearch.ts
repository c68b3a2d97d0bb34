/*
 * Finds people by name for the person field, over employees, users and the other kinds that the
 * settings allow. Each entry of a table pairs a setting with a group label and a search;
 * `findPeople` picks and orders the entries, runs them at the same time and joins their results
 * under headings. Users of the tenant are filtered from the session, and the rest is asked of the
 * server. `scopeOf` turns the settings that shape a search into a string that can be compared.
 */
import { searchWithLocale } from '@/core/i18n/searchWithLocale'
import { knownUser } from '@/core/page'
import { ifRefused } from '@/core/records/requests'
import type { EntityQuery, EntityReference, TulanRecord } from '@/core/records/types'
import type { TenantUser } from '@/core/tenants/managingEntity'
import { queryByName } from '@/framework/fields/picker/nameSearch'
import { byName } from '@/framework/lists/byName'
import { t } from '@/ui/translate'
import { employeeType, subcontractorEmployeeClass, thirdPartyType, userType } from './personTypes'
import type { PersonSettings } from './personSettings'

/** A reference, with what tells the person from others of the same name. */
export interface FoundPerson extends EntityReference {
  /**
   * Shown beside the name and left undefined when there is nothing to add.
   */
  details?: string
  /** The heading that the person stands under. */
  groupName?: string
  /** The user's own employee record. */
  employeeId?: string
}

/**
 * One way to find people. It takes part only when the setting named by `allowedBy` is truthy, and
 * `group` is both the label key and the name used for ordering.
 */
interface PersonKind {
  allowedBy: keyof PersonSettings
  group: string
  find(text: string, settings: PersonSettings): Promise<FoundPerson[]>
}

interface PersonRecord extends TulanRecord {
  occupation?: string
  subcontractorRef?: EntityReference
  departmentRef?: EntityReference
  account?: TenantUser['account']
}

/** So many of each kind are offered at one time; more letters find the others. */
const pageSize = 50

/**
 * A company given both alone and in the list counts once, and places without an id are left out.
 */
const givenPlaceIds = ({ company, companies }: PersonSettings): string[] => [
  ...new Set([company, ...(companies ?? [])].flatMap((place) => place?._id ?? [])),
]
const placeIdsOf = (settings: PersonSettings): string[] =>
  settings.excludeCompanyIdForQuery ? [] : givenPlaceIds(settings)

/** Where all companies' people are offered, those of the given ones come first. */
async function ownFirst(
  settings: PersonSettings,
  find: (companyIds: string[]) => Promise<PersonRecord[]>,
): Promise<PersonRecord[]> {
  // Filled only when the main search spans all companies; otherwise that search is already limited
  // to the given ones and a second request would be wasted.
  const own = settings.excludeCompanyIdForQuery ? givenPlaceIds(settings) : []
  const found = await Promise.all([own.length ? find(own) : [], find(placeIdsOf(settings))])
  // A repeated key keeps its first place in a Map: own [e2] and all [e1, e2] give e2, e1. Cutting
  // comes after this, so people of the given companies are not pushed out by the others.
  const byId = new Map(found.flat().map((one) => [one._id, one]))
  return [...byId.values()].slice(0, pageSize)
}

/**
 * Falsy details are dropped, so callers may pass a condition's result as it is.
 */
function person(type: string, record: PersonRecord, ...details: unknown[]): FoundPerson {
  const { _id, name, internalUniqueName, archived } = record
  const all = [...details, archived && t('FORMS.ARCHIVED')]
  return {
    type,
    _id: _id!,
    name,
    ...(internalUniqueName && { internalUniqueName }),
    details: all.filter(Boolean).join(' · ') || undefined,
  }
}

const query = (path: string, text: string, { includeArchiveds }: PersonSettings, wanted: EntityQuery) =>
  queryByName<PersonRecord>(`${path}/query`, text, {
    ...wanted,
    ...(includeArchiveds && { includeArchiveds }),
    sort: { field: 'name' },
    pageSize,
    currentPage: 1,
  })

const kinds: PersonKind[] = [
  {
    allowedBy: 'allowEmployeeSelection',
    group: 'SEARCH.GROUP.EMPLOYEE',
    async find(text, settings) {
      const fields = ['name', 'internalUniqueName', 'occupation', 'departmentRef', 'companyRef', 'archived']
      // With `overrideCompanyRef` the given company is no employer of these people, so it neither
      // limits nor orders the search.
      const place = settings.overrideCompanyRef ? {} : settings
      const employees = await ownFirst(place, (companyIds) =>
        query('employee', text, settings, { companyIds, fields }),
      )
      // The company's name helps only when people of several companies may be mixed; with exactly
      // one id it would be the same on each row.
      const isOfOneCompany = placeIdsOf(place).length === 1
      return employees.map((employee) => {
        const { internalUniqueName, occupation, departmentRef, companyRef } = employee
        const company = !isOfOneCompany && companyRef?.name
        return person(employeeType, employee, internalUniqueName, occupation, departmentRef?.name, company)
      })
    },
  },
  {
    allowedBy: 'allowUserSelection',
    group: 'SEARCH.GROUP.USER',
    async find(text, { includeArchiveds, entity }) {
      const session = await knownUser()
      const { allActiveUsers, allUsers } = session
      // Users of another tenant could not open the record.
      const ofTenant = session.getManagingEntity(entity?.ownerId ?? '')?.activeUsers ?? []
      // Without an entity, or when its tenant has no active users in the session, all active users
      // are offered.
      const active = ofTenant.length ? ofTenant : allActiveUsers
      const users = includeArchiveds ? [...allActiveUsers, ...allUsers] : active
      const found = users
        .filter(searchWithLocale(text))
        .filter(({ _class }) => !_class?.includes('Subcontractor'))
      // Sorted before the cut, so the first 50 are the first by name.
      return byName(found)
        .slice(0, pageSize)
        .map((user) => ({
          ...person(userType, user, user.account?.email),
          employeeId: user.employeeRef?._id,
        }))
    },
  },
  {
    allowedBy: 'allowThirdPartySelection',
    group: 'SEARCH.GROUP.THIRD_PARTY_PERSON',
    async find(text, settings) {
      const people = await ownFirst(settings, (companyIds) =>
        query('third-party-person', text, settings, { companyIds }),
      )
      return people.map((one) => person(thirdPartyType, one, one.companyRef?.name))
    },
  },
  {
    allowedBy: 'allowSubcontractorEmployeeSelection',
    group: 'SEARCH.GROUP.SUBCONTRACTOR_EMPLOYEE',
    async find(text, settings) {
      const subcontractorIds = placeIdsOf(settings)
      const people = await query('subcontractor-employee', text, settings, { subcontractorIds })
      return people.map((one) => {
        // The firm is named only when the search was not limited to given firms.
        const firm = !subcontractorIds.length && one.subcontractorRef?.name
        return person(subcontractorEmployeeClass, one, one.occupation, firm)
      })
    },
  },
  {
    allowedBy: 'allowSubcontractorUserSelection',
    group: 'SEARCH.GROUP.SUBCONTRACTOR_USER',
    async find(text, settings) {
      const wanted = { onlySubcontractorUsers: true, subcontractorIds: placeIdsOf(settings) }
      const users = await query('user', text, settings, wanted)
      return users.map((user) => person(userType, user, user.account?.email))
    },
  },
]

/** The groups that the host names come first. */
function orderedKinds(settings: PersonSettings): PersonKind[] {
  const order = settings.personSelectGroupOrder ?? []
  // Groups that the host doesn't name share the last rank and, as the sort is stable, keep the
  // table's order. With ["SEARCH.GROUP.USER"] users get 0 and all others 1.
  const rank = ({ group }: PersonKind) => (order.includes(group) ? order.indexOf(group) : order.length)
  const allowed = kinds.filter(({ allowedBy }) => settings[allowedBy])
  return allowed.toSorted((one, other) => rank(one) - rank(other))
}

/** Changes with whoever can be found, and with who comes first. */
export const scopeOf = (settings: PersonSettings): string =>
  JSON.stringify([
    orderedKinds(settings).map(({ group }) => group),
    givenPlaceIds(settings),
    !!settings.excludeCompanyIdForQuery,
    !!settings.overrideCompanyRef,
    !!settings.includeArchiveds,
  ])

function oncePerPerson(people: FoundPerson[]): FoundPerson[] {
  // Holds the employee id where one is known and the person's own id otherwise, so user u1 with
  // employee e1 and the employee e1 count as one. `add` returns the set, which is truthy, so a
  // first occurrence passes the filter.
  const seen = new Set<string>()
  return people.filter(({ _id, employeeId = _id }) => !seen.has(employeeId) && seen.add(employeeId))
}

/** People of the allowed kinds whose names fit. Whoever may not see one kind still gets the others. */
export async function findPeople(text: string, settings: PersonSettings): Promise<FoundPerson[]> {
  const searched = orderedKinds(settings)
  const isOneOfSeveral = searched.length > 1
  const groups = await Promise.all(
    searched.map(async ({ find, group }) => {
      const found = find(text, settings)
      // A sole kind passes its refusal on to the caller, since an empty list would look like
      // nobody was found.
      const people = await (isOneOfSeveral ? found.catch(ifRefused([])) : found)
      const heading = [
        isOneOfSeveral && t(group),
        people.length === pageSize && t('PERSON.FIRST_ONES', { count: pageSize }),
      ]
      const groupName = heading.filter(Boolean).join(' · ')
      return people.map((one) => ({ ...one, groupName }))
    }),
  )
  // The groups are in their final order here, so whoever comes first is the one that is kept.
  return settings.mergeEmployeeAndUsers ? oncePerPerson(groups.flat()) : groups.flat()
}
