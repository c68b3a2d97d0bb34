/*
 * Adds filters, default names, printed lines and sample data for two kinds of health record:
 * leaves, stored as examinationReport, and referrals to a hospital. A new record passes through
 * the defaults, where a leave with unusable dates is refused before it gets its name. Queries then
 * match stored records through the filters, and printing turns one record into lines of Turkish
 * text. Dates are compared and printed by the Istanbul calendar, while the period filters compare
 * plain milliseconds.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { at, day } from '../../seed/random.ts'
import { Refusal } from '../../refusal.ts'
import { diagnosisRef } from './diagnoses.ts'

const referrals = 'healthcare/examination-referral'

/**
 * A missing reference gives an empty string, which lets callers choose a fallback with ||.
 */
const nameOf = (value: unknown) => (value as Reference | undefined)?.name ?? ''
/** The server counts in the days of Istanbul, wherever it runs. */
const timeZone = 'Europe/Istanbul'
/**
 * Zero counts as missing here and prints as a dash.
 */
const dateIn = (time: unknown) => (time ? new Date(Number(time)).toLocaleDateString('tr', { timeZone }) : '-')
/**
 * The Swedish locale writes 2026-03-10, year first with padded parts, so comparing two of these
 * strings with < compares the days.
 */
const dayOf = (time: unknown) => new Date(Number(time)).toLocaleDateString('sv', { timeZone })
/**
 * Each diagnosis becomes its id and name, joined by commas; a record without a list gives an empty
 * string.
 */
const diagnosesOf = ({ diagnosisList }: StoredRecord) =>
  ((diagnosisList ?? []) as { diagnosisRef?: Reference }[])
    .map(({ diagnosisRef }) => `${diagnosisRef?._id ?? ''} ${nameOf(diagnosisRef)}`)
    .join(', ')

/**
 * A leave may begin and end on the same day, whatever the hours: 12:00 to 00:00 on 10 March
 * passes, while an end on 9 March is refused with 400. A missing or zero date is refused as well.
 */
function demandDates({ beginDate, endDate }: Record<string, unknown>): void {
  if (!beginDate || !endDate || dayOf(endDate) < dayOf(beginDate)) throw new Refusal(400, 'MALFORMED_REQUEST')
}

const leaves = [
  ['M54.5', 10, 'Dr. Selin Arıkan'],
  ['S93', 6, 'Dr. Kerem Tunalı'],
  ['K29', 3, 'Dr. Aylin Serter'],
] as const
const reasons = [
  ['T15', 'EYE', 'Göz hastalıkları', 'Taşlama sırasında gözüne çapak kaçmış.'],
  ['L23', 'DERMATOLOGY', 'Deri hastalıkları', 'Eldiven değişikliğine rağmen döküntü geçmiyor.'],
  ['H83.3', 'ENT', 'Kulak burun boğaz', 'Odyometri sonucunda işitme kaybı şüphesi.'],
] as const

/** A report that an employee brought from a hospital, and somebody who has not come back from one yet. */
function addSamples(samples: Samples, site: Site): void {
  const { chance, employees, doctor } = site
  // The last two employees of the site get one record each, so a site needs at least two.
  const [brought, sent] = employees.slice(-2)
  const common = { createdByRef: doctor, state: 'COMPLETED' }
  const [illness, reportDays, doctorName] = chance.pick(leaves)
  // The begin lies at least 15 days back, so that even the longest leave is over and its report
  // written by now. For 10 days the end is begin + 9, work starts at begin + 10 and the report is
  // created at begin + 11.
  const beginDate = at(chance.number(15, 200))
  samples.of('examinationReport', site, {
    ...common,
    name: 'Sağlık raporu',
    employeeRef: refTo('employee', brought!),
    reportType: 'EXAM',
    external: true,
    creationDate: beginDate + (reportDays + 1) * day,
    beginDate,
    endDate: beginDate + (reportDays - 1) * day,
    workStartDate: beginDate + reportDays * day,
    autoCalculateInput: false,
    reportDays,
    decision: 'NEEDS_CHECKING',
    examinationReportContext: 'STD_EXAMINATION',
    diagnosisList: [{ diagnosisRef: diagnosisRef(illness), diagnosisSource: 'ICD10' }],
    givenOrganizationInstitution: { _id: 'GEBZE', name: 'Gebze Fatih Devlet Hastanesi' },
    doctorName,
    returnToWorkAssessmentRequired: reportDays > 5,
  })
  const [diagnosis, clinicId, clinic, description] = chance.pick(reasons)
  const referralDate = at(chance.number(1, 9), chance.number(9, 16), 20)
  samples.of(referrals, site, {
    ...common,
    name: clinic,
    employeeRef: refTo('employee', sent!),
    creationDate: referralDate,
    referralDate,
    policlinic: { _id: clinicId, name: clinic },
    referredToInstitution: { _id: 'KOCAELI', name: 'Kocaeli Şehir Hastanesi' },
    examinationReferralReason: { _id: 'EXAMINATION', name: 'İleri tetkik' },
    examinationReferralVehicle: { _id: 'COMPANY', name: 'Şirket aracı' },
    diagnosisList: [{ diagnosisRef: diagnosisRef(diagnosis), diagnosisSource: 'ICD10' }],
    description,
    readmittanceDone: false,
  })
}

export default defineArea({
  filters: {
    examinationReport: {
      // A leave counts in every period that it reaches into.
      beginAndEndDateFrom: (wanted, { beginDate, endDate }) => Number(endDate ?? beginDate) >= Number(wanted),
      // Together with the filter above this is an overlap test: the leave ends at or after the
      // start of the period and begins at or before its end. Either bound also works alone.
      beginAndEndDateTo: (wanted, { beginDate }) => Number(beginDate) <= Number(wanted),
    },
    [referrals]: {
      // The wanted value may be one id or a list of them; flat makes both a list.
      supervisedByUser: (wanted, { createdByRef }) =>
        [wanted].flat().includes((createdByRef as Reference | undefined)?._id),
    },
  },
  defaults: {
    // Runs the date check first, so a bad leave throws here instead of receiving a default name.
    examinationReport(sent) {
      demandDates(sent)
      return { name: 'Sağlık raporu' }
    },
    // The || matters: nameOf returns an empty string for a missing clinic, which ?? would let
    // through.
    [referrals]: ({ policlinic }) => ({ name: nameOf(policlinic) || 'Sevk' }),
  },
  printLines: {
    // The fields left in report still include diagnosisList, which diagnosesOf reads. An
    // institution picked as a reference goes before one written as free text, and a dash stands
    // for neither.
    examinationReport: ({ employeeRef, beginDate, endDate, workStartDate, doctorName, ...report }) => [
      `Çalışan: ${nameOf(employeeRef)}`,
      `İstirahat: ${dateIn(beginDate)} - ${dateIn(endDate)}`,
      `İşbaşı: ${dateIn(workStartDate)}`,
      `Tanı: ${diagnosesOf(report as StoredRecord)}`,
      `Kurum: ${nameOf(report.givenOrganizationInstitution) || String(report.givenOrganization ?? '-')}`,
      `Hekim: ${String(doctorName ?? '-')}`,
      String(report.description ?? ''),
    ],
    // Same pattern as for leaves: the named institution first, then the text in referredTo, then a
    // dash.
    [referrals]: ({ employeeRef, referralDate, policlinic, referredTo, ...referral }) => [
      `Çalışan: ${nameOf(employeeRef)}`,
      `Sevk tarihi: ${dateIn(referralDate)}`,
      `Kurum: ${nameOf(referral.referredToInstitution) || String(referredTo ?? '-')}`,
      `Klinik: ${nameOf(policlinic)}`,
      `Neden: ${nameOf(referral.examinationReferralReason) || '-'}`,
      `Araç: ${nameOf(referral.examinationReferralVehicle) || '-'}`,
      `Tanı: ${diagnosesOf(referral as StoredRecord)}`,
      String(referral.description ?? ''),
    ],
  },
  seeds: {
    sickLeave: {
      after: ['health'],
      fill({ samples, sites }) {
        // The sample texts are Turkish, so sites in another language get none.
        for (const site of sites) if (site.language === 'tr') addSamples(samples, site)
      },
    },
  },
})
