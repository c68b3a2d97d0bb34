/*
 * Gathers an employee's examinations, reports, prescriptions, vaccinations and incidents into one
 * list of dated lines. Each source knows the module and right it needs and how to turn its records
 * into lines. Reading first drops the sources that the user may not see, then asks the others at
 * the same time and merges their lines by date. The details of a line stay a function, so they are
 * worked out when asked for and not when read.
 */
import type { ModuleCondition, RecordAddress, RightCondition } from '@/catalog'
import { dayHere } from '@/core/days'
import { drugs } from '@/core/drugs/drugService'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import {
  daysOf,
  type Diagnosis,
  type Examination,
  type ExaminationReport,
  examinationReportClass,
  kindOf,
  titles,
} from '@/features/examinations'
import { type Incident, incidentClass } from '@/features/incidents'
import { drugNames, type Prescription, prescriptionClass } from '@/features/prescriptions'
import { nameOf } from '@/framework/fields/dates/durations'
import { entityService, page, t } from '@/framework/recordScreen'
import { nameIn } from '@/framework/renderers/lookups'
import { href } from '@/framework/router/router'
import { codeText } from '@/ui/translate'
import { vaccinationClass } from '../vaccination/module'
import type { Vaccination } from '../vaccination/vaccination'

/** Something that happened to an employee's health, as one line tells it. */
export interface HistoryEntry {
  _id: string
  /** Missing for examinations, whose kinds share their addresses. */
  recordClass?: string
  /**
   * Translated once, when the records are read, unlike `about`.
   */
  name: string
  /** When it happened or began. */
  date?: number
  /** Names from reference lists change in it when those arrive. */
  about(): string
  address?: string
}

/**
 * A source without a module depends on the right alone.
 */
interface Source {
  module?: ModuleCondition
  permission: RightCondition
  read(query: EntityQuery): Promise<HistoryEntry[]>
}

/** Reads records of one type, each as the line that `tell` makes of it. */
const entries =
  <Kind extends TulanRecord>(path: RecordAddress, tell: (record: Kind) => Omit<HistoryEntry, '_id'>) =>
  async (query: EntityQuery): Promise<HistoryEntry[]> =>
    (await entityService.queryList<Kind>(path, query)).map((record) => ({
      _id: record._id!,
      ...tell(record),
    }))

/**
 * Drops false, undefined and empty texts, so a missing part leaves no stray separator.
 */
const joined = (...texts: (string | false | undefined)[]) => texts.filter(Boolean).join(' · ')
/**
 * A diagnosis without a name becomes an empty list, which `flatMap` drops. Without any list the
 * result is undefined, which `joined` leaves out.
 */
const namesOf = (diagnoses?: readonly Diagnosis[] | null) =>
  diagnoses?.flatMap(({ diagnosisRef }) => diagnosisRef?.name ?? []).join(', ')
/**
 * Gives false for no days or fewer, so that `joined` skips it instead of showing a zero.
 */
const inDays = (days = 0) => days > 0 && nameOf('day', days)

/** A date without a time, beside moments. */
const dayIn = (stored?: number) => stored && dayHere(stored)

/**
 * The order matters for lines with the same date: they are merged in this order and the sort keeps
 * it.
 */
const sources: Source[] = [
  {
    permission: { anyOf: ['MANDATORY_EXAMINATION_LIST', 'EXAMINATION_POLICLINIC_LIST'] },
    read: entries<Examination>('examination', (examination) => ({
      name: t(titles[kindOf(examination) ?? 'walkIn']),
      date: examination.startTime ?? examination.creationDate,
      // Without a result the first part is false, so no text is looked up under a key that ends in
      // "undefined".
      about: () =>
        joined(
          !!examination.result && codeText(`RETURN_TO_WORK.ASSESSMENT_RESULT.${examination.result}`),
          namesOf(examination.diagnosisList),
        ),
      address: href('examination-proxy-state', { examinationId: examination._id }),
    })),
  },
  {
    module: 'EXAMINATIONREPORT',
    permission: 'EXAMINATION_REPORT_LIST',
    read: entries<ExaminationReport>('examinationReport', (report) => ({
      recordClass: examinationReportClass,
      name: t('EXAMINATION_REPORT.NAME'),
      date: dayIn(report.beginDate) ?? report.creationDate,
      about: () => joined(inDays(daysOf(report)), namesOf(report.diagnosisList)),
      address: href('examinationReport', { examinationReportId: report._id }),
    })),
  },
  {
    permission: 'PRESCRIPTION_LIST',
    // Not a plain `entries` like the others, as `about` can't wait: the drugs must be there before
    // the lines are made. A failure to read them rejects this source as a whole.
    async read(query) {
      const known = await drugs()
      return entries<Prescription>('prescription', (prescription) => ({
        recordClass: prescriptionClass,
        name: t('HSE_PRESCRIPTION.NAME'),
        date: prescription.creationDate,
        about: () => drugNames(prescription.items, known).join(', '),
        address: href('prescription', { prescriptionId: prescription._id }),
      }))(query)
    },
  },
  {
    module: 'VACCINATION',
    permission: 'VACCINATION_LIST',
    read: entries<Vaccination>('vaccination', (vaccination) => ({
      recordClass: vaccinationClass,
      name: t('PAGE_HEADER.VACCINATION.VACCINATION_TITLE'),
      date: dayIn(vaccination.vaccinationDate ?? vaccination.refuseDate) ?? vaccination.creationDate,
      // Only an explicit false counts as a refusal; with `approve` undefined the line has just the
      // vaccine. A refusal without a reason is shown as PATIENT_REFUSES.
      about: () =>
        joined(
          nameIn('vaccines', vaccination.vaccineRef),
          vaccination.approve === false &&
            codeText(`FORMS.VACCINATION.${vaccination.reasonForVaccinationRefuse ?? 'PATIENT_REFUSES'}`),
        ),
      address: href('employee.vaccination', {
        employeeId: vaccination.employeeRef?._id,
        vaccinationId: vaccination._id,
      }),
    })),
  },
  {
    module: 'INCIDENT',
    permission: 'INCIDENT_LIST',
    read: entries<Incident>('incident', (incident) => ({
      recordClass: incidentClass,
      name: t('INCIDENT.NAME'),
      date: incident.date ?? incident.creationDate,
      about: () => incident.name ?? '',
      address: href('incident', { incidentId: incident._id }),
    })),
  },
]

/** What the server keeps from the user hides nothing else. */
const unlessRefused = (failure: unknown): [] => {
  // `Object` turns null and undefined into an empty object, so reading the status of any thrown
  // value can't fail itself.
  if (Object(failure).status === 403) return []
  // Other failures go on and fail the whole history, so a gap isn't mistaken for an employee
  // without such records.
  throw failure
}

/** All that the user may see of an employee's health so far, the newest first. */
export async function readHistory(employeeId: string): Promise<HistoryEntry[]> {
  // Needs a signed-in user; without one the first check of a right throws.
  const user = page.user!
  // Filtered before reading, so no request goes out for a list that the user has no right or
  // module for.
  const seen = sources.filter(
    ({ module, permission }) => (!module || user.isModuleEnabled(module)) && user.hasPermissions(permission),
  )
  // The catch belongs to each source, not to `Promise.all`: one refused source adds an empty list
  // and the lines of the others stay.
  const found = await Promise.all(
    seen.map(({ read }) => read({ employeeIds: [employeeId] }).catch(unlessRefused)),
  )
  // A line without a date counts as 0 and so ends up below those with a later one. With dates 5,
  // none and 9 the order is 9, 5, none.
  return found.flat().toSorted((one, other) => Number(other.date ?? 0) - Number(one.date ?? 0))
}
