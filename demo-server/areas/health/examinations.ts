/*
 * Serves examinations and keeps the date on which an employee is next due in step with them.
 * Creating an examination, or changing its next date, runs noteExamination, which asks lastOf for
 * the latest mandatory one and writes its date to the employee; the list of due employees is
 * filtered by that field. Two routes use lastOf too, to offer earlier answers and results.
 * Imported policlinic rows pass through readers and finish, and a sick leave among them becomes a
 * report once the examination is created.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { monthsLater } from '../../dates.ts'
import type { Records } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { monthsBetweenExaminations } from '../../seed/employees.ts'
import { day, minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { Fault } from '../general/imports.ts'
import { namedRecord } from '../incidents/importedRows.ts'
import { diagnoses, diagnosisRef } from './diagnoses.ts'
import { observations } from './questionnaire.ts'
import { printedDay } from '../documents/printedDay.ts'

const examination = (name: string) => `com.halvestor.tulan.model.health.examination.${name}`
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/**
 * The pattern is tied to the end of the class name, so AdHocExamination doesn't match and has no
 * effect on when an employee is due.
 */
const isMandatory = ({ _class }: StoredRecord) => /(Periodic|Admittance)Examination$/.test(String(_class))

const kindNames: Record<string, string> = {
  AdHocExamination: 'Poliklinik Muayene',
  PeriodicExamination: 'Periyodik Muayene',
  AdmittanceExamination: 'İşe Giriş Muayenesi',
}

const hazards = {
  tr: { HIGH: 'Çok tehlikeli', NORMAL: 'Tehlikeli', LOW: 'Az tehlikeli' },
  en: { HIGH: 'Very hazardous', NORMAL: 'Hazardous', LOW: 'Less hazardous' },
}

/** How often the law wants people of this company to be examined. */
function intervalFor(records: Records, { companyRef }: StoredRecord) {
  const company = records.find('company', idOf(companyRef) ?? '')
  // A missing company, or one without a classification, counts as HIGH.
  const hazard = (company?.warningClassification ?? 'HIGH') as keyof typeof monthsBetweenExaminations
  return { hazard, months: monthsBetweenExaminations[hazard] }
}

/**
 * Sorts by start time and takes the last, so examinations starting at 19e11 and 20e11 give the
 * second, whichever was saved first. Dummies are asked for, as the hidden rule below would drop
 * them otherwise. Gives undefined when nothing fits.
 */
function lastOf(records: Records, employeeId: string, fits: (one: StoredRecord) => boolean) {
  return records
    .query('examination', { employeeIds: [employeeId], includeDummies: true })
    .filter((one) => isMandatory(one) && fits(one))
    .toSorted((one, other) => Number(one.startTime) - Number(other.startTime))
    .at(-1)
}

/** An employee is due as the last examination says that names a next one. */
function noteExamination(examination: StoredRecord, records: Records, store: Store): void {
  const employee = store.get('employee', idOf(examination.employeeRef) ?? '')
  if (!employee || !isMandatory(examination)) return
  // Looks through the employee's mandatory examinations, not just the one passed in, as an older
  // one may have been saved last. If none names a next date, the employee keeps the date held so
  // far.
  const last = lastOf(records, employee._id, ({ nextMandatoryExaminationDate: next }) => !!next)
  store.put('employee', {
    ...employee,
    admittanceExaminationDone: true,
    ...(last && { nextMandatoryExaminationDate: last.nextMandatoryExaminationDate }),
  })
}

const isSameText = (one: string, other: string) =>
  one.toLocaleLowerCase('tr') === other.trim().toLocaleLowerCase('tr')

/**
 * With a date 31 days ahead an employee is left out of the due list, with one 29 days ahead not.
 * Whoever has no date, or no admittance examination, stays listed.
 */
const soon = 30 * day
const listRight = 'MANDATORY_EXAMINATION_LIST'
const dateIn = (time: unknown) => (time ? printedDay(time) : '-')

export default defineArea({
  recordTypes: [
    {
      path: 'examination-policlinic',
      className: examination('AdHocExamination'),
      name: 'EXAMINATION_POLICLINIC',
      keptIn: 'examination',
      numbered: true,
      rights: {
        list: 'EXAMINATION_POLICLINIC_LIST',
        read: 'EXAMINATION_POLICLINIC_LIST',
        create: 'EXAMINATION_POLICLINIC_CREATE',
        modifyOwn: 'EXAMINATION_POLICLINIC_MODIFY_CREATEDBY_SELF',
        deleteOwn: 'EXAMINATION_POLICLINIC_DELETE_CREATEDBY_SELF',
      },
    },
    {
      path: 'employee/employee-examination',
      className: 'com.halvestor.tulan.model.employee.Employee',
      name: 'EMPLOYEE_EXAMINATION',
      keptIn: 'employee',
      rights: { list: listRight, read: listRight },
    },
  ],
  hidden: {
    examination: ({ dummy }, { includeDummies }) => !!dummy && !includeDummies,
    // Only who is due by now, or soon.
    'employee/employee-examination': ({ admittanceExaminationDone, nextMandatoryExaminationDate }) =>
      !!admittanceExaminationDone && Number(nextMandatoryExaminationDate) > Date.now() + soon,
  },
  defaults: {
    // The key is the last part of the class name: one ending in .PeriodicExamination gives
    // “Periyodik Muayene”.
    examination: ({ _class }) => ({ name: kindNames[String(_class).split('.').at(-1)!] }),
  },
  afterUpdate: {
    examination(now, before, records, { store }) {
      const isMoved = now.nextMandatoryExaminationDate !== before.nextMandatoryExaminationDate
      if (isMoved) noteExamination(now, records, store)
    },
  },
  afterCreate: {
    examination: (made, records, { store }) => noteExamination(made, records, store),
    /** An imported row may hold the sick leave too. */
    'examination-policlinic'({ sickLeave, ...made }, records, { store }) {
      // The import's finish nests the sick leave in the row. Here the examination is stored again
      // without it, and the report carries it instead, pointing back to the examination.
      if (!sickLeave) return
      const reference = refTo('examination', made)
      const { employeeRef, companyRef, diagnosisList, state } = made
      store.put('examination', made)
      records.create('examinationReport', {
        ...sickLeave,
        name: 'Muayene Raporu',
        employeeRef,
        companyRef,
        diagnosisList,
        state,
        relatedAbstractExaminationRef: reference,
        stemmingEntityRefs: [reference],
      })
    },
  },
  routes(app) {
    // Matches ids of exactly 24 hexadecimal digits, which leaves other paths below examination to
    // other routes.
    const ofEmployee = '/tulan/examination/:employeeId{[0-9a-f]{24}}'
    app.get(`${ofEmployee}/lastObservations`, (c) => {
      const { records } = c.var
      records.demand(listRight)
      // The parameter hides the imported function of the same name inside the filter only; the
      // call in the fallback below means the function.
      const last = lastOf(records, c.req.param('employeeId'), ({ observations }) => !!observations)
      // Whoever is examined for the first time gets the blank questionnaire.
      return c.json(last?.observations ?? observations())
    })
    app.get(`${ofEmployee}/lastExamResult`, (c) => {
      const { records } = c.var
      records.demand(listRight)
      const last = lastOf(records, c.req.param('employeeId'), ({ result }) => !!result)
      return c.json(last?.result ?? null)
    })
    app.post(`${ofEmployee}/getNextExamDate`, async (c) => {
      const { records } = c.var
      records.demand(listRight)
      const employee = records.get('employee', c.req.param('employeeId'))
      const { hazard, months } = intervalFor(records, employee)
      // The body is a bare number, the time to count from. An interval of 36 months, say, is added
      // to it and shows as 3 years in the reason.
      const nextMandatoryDate = monthsLater(Number(await c.req.json<number>()), months)
      const isTurkish = records.user.languageId.toUpperCase() === 'TR'
      const reason = isTurkish
        ? `${hazards.tr[hazard]} işyeri: en geç ${months / 12} yılda bir`
        : `${hazards.en[hazard]} workplace: at least every ${months / 12} year(s)`
      return c.json({ nextMandatoryDate, reason })
    })
  },
  imports: {
    'examination-policlinic': {
      readers: (records) => ({
        doctorName: (text) => namedRecord(records, ['user'], text),
        diagnosis(text) {
          const found = diagnoses.find(({ _id, name }) => [_id, name].some((own) => isSameText(own, text)))
          if (found) return [{ diagnosisRef: diagnosisRef(found._id), diagnosisSource: 'ICD10' }]
          throw new Fault([`“${text}” adında bir tanı yok.`, `There is no diagnosis “${text}”.`])
        },
      }),
      // Takes the readers' results by column. The end is set ten minutes after the start, and an
      // end date of the report counts only along with a start date.
      finish({ doctorName, diagnosis, examinationDate, reportStartDate, reportEndDate, ...row }) {
        return {
          ...row,
          name: 'Poliklinik Muayene',
          startTime: examinationDate,
          endTime: Number(examinationDate) + 10 * minute,
          assigneeRefs: [doctorName],
          diagnosisList: diagnosis,
          examinationReason: 'GENERAL_EXAMINATION',
          state: 'COMPLETED',
          ...(reportStartDate ? { sickLeave: { beginDate: reportStartDate, endDate: reportEndDate } } : {}),
        }
      },
    },
  },
  printLines: {
    examination: ({ employeeRef, startTime, result, decision, decisionCondition, notes, ...record }) => [
      `Çalışan: ${(employeeRef as Reference | undefined)?.name ?? ''}`,
      `Muayene tarihi: ${dateIn(startTime)}`,
      `Sonuç: ${String(result ?? '-')}`,
      String(decision ?? ''),
      String(decisionCondition ?? ''),
      String(notes ?? ''),
      `Sonraki muayene: ${dateIn(record.nextMandatoryExaminationDate)}`,
    ],
  },
})
