/*
 * Raises a pending request when an employee moves to another department or occupation, and keeps
 * the examinations that answer such requests. The update hook and the seed share reasonsFor, which
 * compares two states of work, and requestFor, which wraps the differences. In the samples the
 * request comes first, then the examination pointing to it, and last the outcome is written back
 * to the request.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { userRef } from '../../seed/accounts.ts'
import type { Employee } from '../../seed/employees.ts'
import { at, day, daysAgo, minute } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { commandPackage } from '../tasks/rollbacks.ts'
import { printedDay } from '../documents/printedDay.ts'

const path = 'jobtransfer-examination'
const name = 'İş Değişikliği Muayenesi'
const requests = 'command-request'
const requestClass = `${commandPackage}approval.EmployeeWorkChangeApprovalCommandRequest`

/** What an employee may do only after an examination once it changes, with the key of its name. */
const work = { departmentRef: 'EMPLOYEE.DEPARTMENT', occupationCode: 'EMPLOYEE.OCCUPATION_CODE' }

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/**
 * Counts a field only if it had a value before and has another now, so a first department gives no
 * reason. References are compared by id; a changed name alone doesn't count.
 */
const reasonsFor = (before: StoredRecord, now: StoredRecord) =>
  Object.entries(work)
    .filter(([field]) => idOf(before[field]) && idOf(now[field]) && idOf(before[field]) !== idOf(now[field]))
    .map(([field, reasonType]) => ({ reasonType, fromValue: before[field], toValue: now[field] }))

const requestFor = (employee: StoredRecord, examReasons: object[]) => ({
  _class: requestClass,
  approvalState: 'PENDING',
  contextEntityRef: refTo('employee', employee),
  examReasons,
})

const results = {
  MAYWORK: 'Yeni görevinde çalışmasında sakınca yoktur.',
  RESTRICTED: 'İlk bir ay 10 kg üzerinde yük kaldırmamalıdır.',
  CANNOTWORK: 'İşitme kaybı nedeniyle yeni görevinde çalışamaz.',
}
/**
 * MAYWORK stands three times among five, which makes it the likeliest pick.
 */
const usualResults = ['MAYWORK', 'MAYWORK', 'MAYWORK', 'RESTRICTED', 'CANNOTWORK'] as const

/** Somebody of the site who had other work before. */
function addRequest(samples: Samples, site: Site, employee: Employee, creationDate: number): StoredRecord {
  // The former work is borrowed from a colleague who differs in department or occupation. The
  // employee compared with themselves gives no reasons and so drops out.
  const others = site.employees.filter((one) => reasonsFor(one, employee).length)
  return samples.add(requests, site, {
    ...requestFor(employee, reasonsFor(site.chance.pick(others), employee)),
    createdByRef: userRef('tibor'),
    creationDate,
  })
}

function addExamination(samples: Samples, site: Site, employee: Employee, days: number): void {
  const result = site.chance.pick(usualResults)
  const startTime = at(days, site.chance.number(9, 16))
  // Dated two days before the examination, and made first because the examination refers to it.
  const request = addRequest(samples, site, employee, startTime - 2 * day)
  const made = samples.of(path, site, {
    name,
    employeeRef: refTo('employee', employee),
    createdByRef: site.doctor,
    assigneeRefs: [site.doctor],
    creationDate: startTime,
    startTime,
    endTime: startTime + 10 * minute,
    state: 'COMPLETED',
    result,
    description: results[result],
    restrictionsEndDate: startTime + 30 * day,
    examReasonRefs: [refTo(requests, request)],
    stemmingEntityRefs: [],
    ministerySendState: days < 30 ? 'NOT_SENT' : 'STEP2_SUCCESSFUL',
  })
  // CANNOTWORK alone rejects; a restricted result still approves. The request is completed here
  // because the reference back needs the examination to exist.
  request.approvalState = result === 'CANNOTWORK' ? 'REJECTED' : 'APPROVED'
  request.relatedExamRef = refTo(path, made)
}

export default defineArea({
  defaults: { [path]: () => ({ name }) },
  // Whoever examines the employee names the examination in the request.
  treatsAsOwn: {
    // For a request with examReasons, the right to create these examinations is enough; without
    // them this rule gives nobody ownership.
    [requests]: ({ examReasons }, records) =>
      !!examReasons && records.holds('JOBTRANSFER_EXAMINATION_CREATE'),
  },
  afterUpdate: {
    employee(now, before, records) {
      const reasons = reasonsFor(before, now)
      if (reasons.length) records.create(requests, requestFor(now, reasons))
    },
  },
  printLines: {
    [path]: ({ employeeRef, startTime, result, description }) => [
      `Çalışan: ${(employeeRef as Reference | undefined)?.name ?? ''}`,
      `Muayene tarihi: ${printedDay(startTime)}`,
      `Sonuç: ${String(result ?? '-')}`,
      String(description ?? ''),
    ],
  },
  seeds: {
    jobTransfers: {
      after: ['health'],
      fill({ samples, sites }) {
        for (const site of sites.filter(({ language }) => language === 'tr')) {
          const { chance, employees } = site
          // The three employees at 5 to 7 get a finished examination; the two at 8 and 9 below
          // keep a pending request.
          for (const employee of employees.slice(5, 8))
            addExamination(samples, site, employee, chance.number(3, 330))
          for (const employee of employees.slice(8, 10))
            addRequest(samples, site, employee, daysAgo(chance.number(1, 9)))
        }
      },
    },
  },
})
