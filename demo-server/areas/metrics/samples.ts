/*
 * Fills the sample sites with monthly metrics, with summaries of records that need attention, and
 * with one saved report. Figures for the last eleven months and the current one are counted from
 * incidents, near misses and trainings already seeded, and earlier ones are made up; both then
 * pass through the same formulas. The summaries also read examinations, immunity and stock, so the
 * seed has to run after the areas that add them.
 */
import { defineArea } from '../../areas.ts'
import { calculate } from './formula.ts'
import { calculatedSpecs, metricSpecs } from './references.ts'
import type { StoredRecord } from '../../records/store.ts'
import { day } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/** The start of a calendar month so many months ago. */
export function monthStart(monthsAgo: number): number {
  const now = new Date()
  // The Date constructor carries months across years, so two months before January is November of
  // the year before. A negative number gives a coming month, which addMetrics uses for the end of
  // the current one. Months start by the local clock of the machine.
  return new Date(now.getFullYear(), now.getMonth() - monthsAgo).getTime()
}

const sum = (list: readonly StoredRecord[], field: string) =>
  list.reduce((total, one) => total + Number(one[field] ?? 0), 0)

interface Counts {
  lostTime: number
  incidents: number
  lostDays: number
  nearMisses: number
  trainingHours: number
}

/** What a month's records come to. */
function countRecords(samples: Samples, site: Site, from: number, to: number): Counts {
  // The start is included and the end is not, so a record on the border of two months is counted
  // once.
  const within = (path: string, field: string) =>
    samples.ofSite(path, site).filter((one) => Number(one[field]) >= from && Number(one[field]) < to)
  const incidents = within('incident', 'date')
  // Training hours are hours times people: 90 minutes with 20 attendees make 30.
  return {
    lostTime: incidents.filter(({ lostDays }) => Number(lostDays) > 0).length,
    incidents: incidents.length,
    lostDays: sum(incidents, 'lostDays'),
    nearMisses: within('near-miss', 'date').length,
    trainingHours: within('training', 'dueDate').reduce(
      (total, { durationInMinutes, totalAttendee }) =>
        total + (Number(durationInMinutes) * Number(totalAttendee)) / 60,
      0,
    ),
  }
}

/** For months from which no other records are left. */
function inventCounts({ chance, employees }: Site): Counts {
  const incidents = chance.number(0, 3)
  // Lost-time incidents are a part of all incidents, so they cannot outnumber them; without one,
  // the lost days below come to 0 as well.
  const lostTime = Math.min(incidents, chance.number(0, 1))
  return {
    lostTime,
    incidents,
    lostDays: lostTime * chance.number(1, 8),
    nearMisses: chance.number(0, 3),
    trainingHours: employees.length * chance.number(0, 3),
  }
}

function figuresOf(
  { chance, employees: { length: employees } }: Site,
  counts: Counts,
): Record<string, number> {
  // These keys must match the codes in references.ts, because the formulas and addMetrics look
  // figures up by code.
  const entered: Record<string, number> = {
    employee_count: employees,
    worked_hours: employees * 186,
    lost_time_incident_count: counts.lostTime,
    total_incident_count: counts.incidents,
    lost_days: counts.lostDays,
    near_miss_count: counts.nearMisses,
    training_hours: counts.trainingHours,
    energy_consumption: employees * chance.number(380, 520),
    water_consumption: employees * chance.number(4, 7),
    waste_amount: employees * chance.number(12, 25),
  }
  // Formulas see the entered figures only, so a calculated metric cannot build on another. With 50
  // employees there are 9300 worked hours, and 4 lost days give a severity of 4 * 1000 / 9300,
  // about 0.43. A site without employees gets 0, as calculate does not divide by zero.
  const calculated = calculatedSpecs.map(({ _id, expressionText }) => [
    _id,
    calculate(expressionText, entered),
  ])
  return { ...entered, ...Object.fromEntries(calculated) }
}

const environment = ['energy_consumption', 'water_consumption', 'waste_amount']
/** Not everybody has sent in the figures of the last month. */
const isLate = ({ company: { key } }: Site, monthsAgo: number, code: string) =>
  monthsAgo === 1 && (key === 'haulage' || (key === 'timber' && environment.includes(code)))

/** What is known of the current month before it ends. */
const known = ['employee_count', 'worked_hours']

/** Two years of monthly figures, those of the last one counted from the other records. */
function addMetrics(samples: Samples, site: Site): void {
  // Runs from 24 months ago to the current month, which is 25 rounds.
  for (let monthsAgo = 24; monthsAgo >= 0; monthsAgo--) {
    const from = monthStart(monthsAgo)
    const to = monthStart(monthsAgo - 1)
    // Months 12 to 24 are made up, months 0 to 11 are counted.
    const counts = monthsAgo > 11 ? inventCounts(site) : countRecords(samples, site, from, to)
    const figures = figuresOf(site, counts)
    // The current month is round 0 and gets just the figures in known.
    const reported = monthsAgo ? metricSpecs : metricSpecs.filter(({ _id }) => known.includes(_id))
    // Values are dated to the 15th of their month, or to now if that day is still to come, so no
    // sample lies in the future.
    for (const spec of reported.filter(({ _id }) => !isLate(site, monthsAgo, _id)))
      samples.of('metric', site, {
        name: spec.name,
        specRef: { _id: spec._id, name: spec.name, type: spec._class },
        validOnDate: Math.min(from + 14 * day, Date.now()),
        value: Number(figures[spec._id]!.toFixed(4)),
        creationDate: Math.min(to, Date.now()),
      })
  }
}

/** A comparison of companies that somebody saved. */
function addReportSpec(samples: Samples, site: Site): void {
  // The prefix added below gives the names that metricReport in figures.ts puts on its charts, so
  // the two have to stay alike.
  const reportsToFilter = ['lost_time_incident_frequency_total', 'near_miss_count']
  samples.add('report-spec', site, {
    name: 'Kaza göstergeleri',
    reportPathId: 'metric',
    reportConfigWithQuery: {
      comparisonNeeded: false,
      listHidden: true,
      reportsToFilter: reportsToFilter.map((code) => `METRIC.NAME.${code}`),
    },
    creationDate: monthStart(2),
  })
}

/**
 * The number of days each kind of summary looks ahead; DAILY is for what is already due.
 */
const periods = { DAILY: 0, WEEKLY: 7, MONTHLY: 30 }

/** Records that need attention now, within the week and within the month. */
function addSummaries(samples: Samples, site: Site): void {
  // Sites in other languages get no summaries, as the texts below are Turkish.
  if (site.language !== 'tr') return
  const trained = new Set(
    samples.ofSite('training-certificate', site).map(({ employeeRef }) => idOf(employeeRef)),
  )
  // Any certificate at all counts as trained here, whatever training it is for.
  const missing = site.employees.filter(({ _id }) => !trained.has(_id))
  const stock = samples.ofSite('stock-item', site)
  // A summary may outlive its group.
  if (site.company.key === 'shipyard')
    samples.of('summary', site, { summaryType: 'MONTHLY', count: 1, creationDate: Date.now() })
  for (const [summaryType, days] of Object.entries(periods)) {
    const now = summaryType === 'DAILY'
    // Makes a test for one date field. A date that has passed counts as DAILY; one five days off
    // counts as both WEEKLY and MONTHLY, and one twenty days off only as MONTHLY. A record without
    // the date fails each test, because comparing with NaN gives false.
    const due = (field: string) => (record: StoredRecord) => {
      const inDays = (Number(record[field]) - Date.now()) / day
      return now ? inDays <= 0 : inDays > 0 && inDays <= days
    }
    const renewals = samples.ofSite('immunity', site).filter(due('expectedVaccinationDate'))
    // Each row holds a group, the path of its records, those that need attention, how many there
    // are in all and perhaps a detail. Rows that go by a state and not by a date are filled for
    // DAILY only, so they do not show up again for the week and the month. Renewals are turned
    // into employees, so somebody with two due vaccinations counts once.
    const found: [group: string, path: string, records: StoredRecord[], total: number, detail?: string][] = [
      [
        'EXAMINATION',
        'employee',
        site.employees.filter(due('nextMandatoryExaminationDate')),
        site.employees.length,
      ],
      [
        'HEALTHDATA_STATE.INCOMPLETE_EXAMINATION',
        'examination',
        now ? samples.ofSite('examination', site).filter(({ state }) => state === 'AWAITING_COMPLETION') : [],
        samples.ofSite('examination', site).length,
      ],
      [
        'TRAINING',
        'training',
        samples
          .ofSite('training', site)
          .filter(({ completed }) => !completed)
          .filter(due('dueDate')),
        samples.ofSite('training', site).length,
      ],
      ['TRAINING_SPEC', 'employee', now ? missing : [], site.employees.length, 'Temel İSG eğitimi'],
      [
        'IMMUNIZATION_PROGRAM',
        'employee',
        site.employees.filter(({ _id }) => renewals.some(({ employeeRef }) => idOf(employeeRef) === _id)),
        site.employees.length,
      ],
      ['STOCK_ITEM', 'stock-item', stock.filter(due('expirationDate')), stock.length],
      [
        'STOCK_ITEM_INSUFFICIENT',
        'stock-item',
        now ? stock.filter(({ boxAmount }) => Number(boxAmount) < 3) : [],
        stock.length,
      ],
    ]
    for (const [group, path, records, totalItems, summaryDetailName] of found) {
      // A group with nothing to report gets no summary, rather than one with a count of 0.
      if (!records.length) continue
      // The count and totalItems give the share that the scorecard in figures.ts takes off a
      // company's score.
      samples.of('summary', site, {
        _class: 'com.halvestor.tulan.model.summary.CompanyRelatedEntitySummary',
        summaryType,
        summaryGroupRef: { _id: group, name: group },
        summaryDetailName,
        content: `${records.length} kayıt işlem bekliyor.`,
        count: records.length,
        totalItems,
        relatedEntities: records.map((record) => refTo(path, record)),
        creationDate: Date.now(),
      })
    }
  }
}

/**
 * A record without the reference gives undefined instead of throwing.
 */
const idOf = (reference: unknown) => (reference as { _id: string } | undefined)?._id

export default defineArea({
  seeds: {
    figures: {
      after: ['cooperation', 'equipment', 'health', 'incidents', 'training', 'vaccinations'],
      fill({ samples, sites }) {
        for (const site of sites) {
          // Metrics do not depend on the summaries, but both read records that other seeds have
          // added for this site.
          addMetrics(samples, site)
          addSummaries(samples, site)
        }
        // The saved report is added once, for the first site, and not for each one.
        addReportSpec(samples, sites[0])
      },
    },
  },
})
