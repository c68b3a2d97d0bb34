/*
 * Supplies the return-to-work assessments: defaults for a new one, the lines of its printout and
 * the sample records. The samples are derived from records that are already there, namely long
 * sick reports and occupational diseases, and both go through addAssessment, which fills in what
 * they have in common. The codes of the result tie the parts together, since they select the
 * explanation stored with a sample and the wording that is printed.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { day, minute } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { printedDay } from '../documents/printedDay.ts'

/**
 * One key for the samples, the defaults and the print lines, so that all three concern the same
 * kind of record. The query words of the area use the same path.
 */
const path = 'returntowork-assessment'
const name = 'İşe Dönüş Muayenesi'

/**
 * A missing reference or name prints as empty text instead of "undefined".
 */
const nameOf = (value: unknown) => (value as Reference | undefined)?.name ?? ''
/**
 * An absent time prints as a dash, as zero would too.
 */
const dateIn = (time: unknown) => (time ? printedDay(time) : '-')

const results: Record<string, string> = {
  MAYWORK: 'Çalışabilir',
  RESTRICTED: 'Kısıtlı çalışabilir',
  CHANGE_OF_DUTY: 'Görev değişikliği gerekir',
  CANNOTWORK: 'Çalışamaz',
}
/**
 * CANNOTWORK has no text here, and none of the samples below is given that result. The month named
 * for RESTRICTED agrees with the 30 days in addAssessment.
 */
const explanations: Record<string, string> = {
  MAYWORK: 'Eski görevine kısıtlama olmadan dönebilir.',
  RESTRICTED: 'İlk ay 10 kg üzerinde yük kaldırmamalıdır.',
  CHANGE_OF_DUTY: 'Gürültülü alanda çalışmamalıdır.',
}

function addAssessment(samples: Samples, site: Site, startTime: number, fields: Record<string, unknown>) {
  const { chance, doctor } = site
  // Settled before the record is made, because the description is looked up by it. A result given
  // by the caller wins; otherwise about three in ten are RESTRICTED.
  const result = fields.result ?? (chance.chance(0.3) ? 'RESTRICTED' : 'MAYWORK')
  // The caller's fields are spread last, so they replace the common values of the same name.
  samples.of(path, site, {
    name,
    createdByRef: doctor,
    assigneeRefs: [doctor],
    startTime,
    endTime: startTime + 10 * minute,
    creationDate: startTime,
    restrictionsEndDate: startTime + 30 * day,
    result,
    description: explanations[String(result)],
    state: 'COMPLETED',
    ministerySendState: 'NOT_SENT',
    ...fields,
  })
}

/** Whoever was away for long is seen on the first day back. */
function addSamples(samples: Samples, site: Site): void {
  for (const report of samples.ofSite('examinationReport', site)) {
    const { beginDate, workStartDate, reportDays, durationInDays, employeeRef, description } = report
    // Reports may carry either field. Those made in samples.ts have durationInDays of 1 or 2, so
    // they fall under the limit of five days and lead to no assessment.
    const days = Number(reportDays ?? durationInDays)
    // The return must lie at least a full day back, so an assessment at ten past nine on that day
    // is in the past and can be COMPLETED.
    if (days < 5 || Number(workStartDate) > Date.now() - day) continue
    const incidentRef = report.relatedIncidentRef as Reference | undefined
    // setHours returns the timestamp itself, in the local time of the server. The time of day in
    // workStartDate is dropped.
    addAssessment(samples, site, new Date(Number(workStartDate)).setHours(9, 10, 0, 0), {
      employeeRef,
      sourceType: incidentRef ? 'INCIDENT' : 'OTHER',
      awayForDurationInDays: days,
      notes: description ?? `${dateIn(beginDate)} tarihinden itibaren ${days} gün istirahat raporu vardı.`,
      stemmingEntityRefs: [refTo('examinationReport', report), ...(incidentRef ? [incidentRef] : [])],
    })
  }
  // An occupational disease always leads to a change of duty, 20 days after the final diagnosis,
  // which is also the absence that is recorded.
  for (const disease of samples.ofSite('occupational-disease', site))
    addAssessment(samples, site, Number(disease.finalDiagnosisDate) + 20 * day, {
      employeeRef: disease.employeeRef,
      sourceType: 'OCCUPATIONAL_DISEASE',
      awayForDurationInDays: 20,
      result: 'CHANGE_OF_DUTY',
      stemmingEntityRefs: [refTo('occupational-disease', disease)],
    })
}

export default defineArea({
  defaults: {
    [path]: () => ({ name, ministerySendState: 'NOT_SENT' }),
  },
  printLines: {
    // The line on restrictions is left out for MAYWORK, although the samples store an end date for
    // that result too. An unknown result prints a dash, and the first assignee is printed as the
    // physician.
    [path]: ({ employeeRef, startTime, awayForDurationInDays, notes, result, ...assessment }) => [
      `Çalışan: ${nameOf(employeeRef)}`,
      `Muayene tarihi: ${dateIn(startTime)}`,
      `İşten uzak kalınan gün: ${String(awayForDurationInDays ?? '-')}`,
      String(notes ?? ''),
      `Sonuç: ${results[String(result)] ?? '-'}`,
      ...(result === 'MAYWORK'
        ? []
        : [`Kısıtlamalar: ${dateIn(assessment.restrictionsEndDate)} tarihine kadar`]),
      String(assessment.description ?? ''),
      `Hekim: ${nameOf((assessment.assigneeRefs as Reference[] | undefined)?.[0])}`,
    ],
  },
  seeds: {
    returnToWork: {
      after: ['incidentDetails', 'sickLeave'],
      // The reports and diseases are read at this moment, so records stored later get no
      // assessment.
      fill({ samples, sites }) {
        for (const site of sites) if (site.language === 'tr') addSamples(samples, site)
      },
    },
  },
})
