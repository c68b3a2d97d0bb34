/*
 * Answers the pandemic queries for employees and company vehicles, and seeds one tenant with data
 * for them. An employee's state lives in a collection of its own, and `employeesOf` joins it to
 * the record only for users who hold the right to health information. The seed fills that
 * collection under the employees' ids, which is what makes the join work. It also adds the zones,
 * shuttles, journal entries and critical group that belong to the same picture.
 */
import { defineArea } from '../../areas.ts'
import { pickFields } from '../../records/query.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import type { Records } from '../../records/records.ts'
import { reportOf } from '../../records/reports.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { departmentRef, plant } from '../../seed/companies.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { shownTo } from '../employees/employeeRecords.ts'

/** Of the employees who have one, by their ids; the employee's own record doesn't tell it. */
const states = '#pandemic-states'

/** Employees with how they are, for those who may know. */
function employeesOf(records: Records, store: Store, query: object, companyQuery?: object): StoredRecord[] {
  // Seeing employees is demanded, but seeing their health is merely asked: without the second
  // right the list still comes, with no state added.
  records.demand('EMPLOYEE_READ')
  const seesHealth = records.holds('EMPLOYEE_HEALTHRELATEDINFO_LIST')
  // The queries are passed as shallow copies, so that a change to their top level can't reach
  // `whole`, which the routes use again for picking fields and for the report.
  return records.query('employee', { ...query }, companyQuery && { ...companyQuery }).map((employee) => {
    // Without the right the state isn't even looked up, and an employee who has no entry gives
    // undefined as well. Both cases end in the early return below.
    const pandemicState = seesHealth ? store.get(states, employee._id)?.value : undefined
    const shown = shownTo(records, employee)
    if (!pandemicState) return shown
    // Adds the state next to whatever `shownTo` left in `medicalInfo`. Assigning a fresh object
    // instead would lose those fields; spreading an undefined one adds nothing.
    return { ...shown, medicalInfo: { ...(shown.medicalInfo as object | undefined), pandemicState } }
  })
}

/**
 * Class, name and description of each journal entry. The position matters too: the seed derives
 * the date, the employee and the zone from it.
 */
const entries = [
  ['CASE', 'Positive test in the melting shop', 'The crew of the early shift has been told to stay at home.'],
  ['CONTACT', 'Shared the canteen table with a case', 'Is being tested.'],
  ['MEASURE', 'Canteen opens in three shifts', 'No more than thirty people at a time.'],
  ['NOTE', 'Masks for four weeks in stock', ''],
] as const

/**
 * Name, vehicle type, capacity and description, in the order in which the seed takes them apart.
 */
const shuttles = [
  ['Early shift shuttle', 'BUS', 44, 'Riverside 5.20 · Main Street 5.35 · Plant 5.50'],
  ['Late shift shuttle', 'MINIBUS', 16, 'Plant 22.10 · Main Street 22.25 · Riverside 22.40'],
] as const

export default defineArea({
  routes(app, { store }) {
    // Four endings for two kinds of record make eight routes. The handlers look at the ending just
    // to see whether a report is wanted; a company query is taken from the body whichever ending
    // was called.
    for (const form of ['', '/with-companyquery', '/report', '/report-with-companyquery']) {
      app.post(`/tulan/employee/pandemy/query${form}`, async (c) => {
        const { records } = c.var
        const { whole, companyQuery } = readQuery(await c.req.json())
        // The full records are kept apart from the picked ones, because the report is made from
        // `found`. Made from `list`, it could lack fields that the client didn't ask for.
        const found = employeesOf(records, store, whole, companyQuery)
        const list = pickFields(found, whole)
        return c.json(
          form.includes('report') ? { list, report: reportOf(records, 'EMPLOYEE', found, whole) } : { list },
        )
      })
      app.post(`/tulan/company-vehicle/pandemy/query${form}`, async (c) => {
        const { records } = c.var
        records.demand('COMPANY_VEHICLE_LIST')
        const { whole, companyQuery } = readQuery(await c.req.json())
        // Vehicles go out as the query returns them, without `pickFields`, so the same list serves
        // the answer and the report.
        const list = records.query('company-vehicle', whole, companyQuery)
        return c.json(
          form.includes('report')
            ? { list, report: reportOf(records, 'PANDEMIC.VEHICLES', list, whole) }
            : { list },
        )
      })
    }
  },
  seeds: {
    pandemic: {
      // Works on the one site whose language is English. The assertion on `find` means that
      // seeding fails at the next line if there is no such site.
      fill({ samples, sites, store }) {
        // The only tenant with the module.
        const site = sites.find(({ language }) => language === 'en')!
        const { chance, employees, zones } = site
        const health = ['TESTING', 'QUARANTINED', 'TESTED_POSITIVE', 'ISOLATED', 'INPATIENT', 'HEALED']
        // Repeats are weights: with an even pick from the seven entries, WORKING comes up in 2 of
        // 7 cases and SHIFT in 3 of 7.
        const work = ['WORKING', 'WORKING', 'SHIFT', 'SHIFT', 'SHIFT', 'PARTTIME', 'REMOTE_WORK']
        for (const employee of employees) {
          // About 16% of the employees get one of the six health states. Of the other 84%, three
          // in ten tested negative, which is about 25% of all; the remaining 59% or so have no
          // state.
          const state = chance.chance(0.16)
            ? chance.pick(health)
            : chance.chance(0.3)
              ? 'TESTED_NEGATIVE'
              : undefined
          // HEALED and TESTED_NEGATIVE don't keep anyone at home, and neither does having no
          // state. The other five states lead to sick leave, so that the working state agrees with
          // the health state.
          const isAtHome = state && !['HEALED', 'TESTED_NEGATIVE'].includes(state)
          const workState = isAtHome ? 'SICKLEAVE' : chance.pick(work)
          store.put('employee', { ...employee, workState, zoneRefs: [chance.pick(zones)] })
          // The id of the employee is the key by which `employeesOf` finds the state. It is left
          // out of the employee record written above, which other queries return.
          if (state) store.put(states, { _id: employee._id, value: state })
        }
        // The group has to be added first, because the criticality rule below refers to it. Its
        // members follow from the department in its query; no employee is named.
        const groupRef = refTo(
          'custom-employee-group',
          samples.add('custom-employee-group', site, {
            _class: '.CustomEmployeeQueryBasedDynamicEmployeeGroup',
            name: 'Furnace crew',
            category: 'USER_CREATED_GENERAL',
            additionalEmployeeIds: [],
            query: { ids: [], companyIds: [], departmentIds: [departmentRef(plant, 'Melting')._id] },
            creationDate: at(60),
          }),
        )
        samples.add('employee-criticality-spec', site, {
          employeeCriticalityType: 'CRITICAL',
          requirementStrategy: {
            _class:
              'com.halvestor.tulan.model.applicability.requirement.CustomEmployeeGroupBasedRequirementStrategy',
            dynamicGroupRefs: [groupRef],
          },
          creationDate: at(58),
        })
        samples.add('location', site, {
          name: 'Harbor Street Pattern Store',
          companyRefs: [site.companyRef],
          address: { countryId: '840', addressText: '18 Harbor Street' },
          creationDate: at(100),
        })
        // The later shuttle is the newer record: the offsets are 90 and 70.
        for (const [index, [name, vehicleType, capacity, description]] of shuttles.entries())
          samples.add('company-vehicle', site, {
            name,
            vehicleType,
            capacity,
            description,
            companyRefs: [site.companyRef],
            creationDate: at(90 - index * 20),
          })
        // The first two entries name an employee, those at positions 0 and 3, and the first three
        // name a zone. The note has an empty description, so the field is left out altogether.
        // Dates run from `at(2)` to `at(14)` in steps of four.
        for (const [index, [journalEntryClass, name, description]] of entries.entries())
          samples.add('pandemic-journal-entry', site, {
            name,
            journalEntryClass,
            ...(description && { description }),
            companyRefs: [site.companyRef],
            ...(index < 2 && { employeeRef: refTo('employee', employees[index * 3]!) }),
            ...(index < 3 && { zoneRef: zones[index] }),
            creationDate: at(2 + index * 4),
          })
      },
    },
  },
})
