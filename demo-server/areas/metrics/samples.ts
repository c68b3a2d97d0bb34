import { defineArea } from '../../areas.ts'
import { metricSpecs } from './references.ts'
import type { StoredRecord } from '../../records/store.ts'
import { day } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

/** The start of a calendar month so many months ago. */
function monthStart(monthsAgo: number): number {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth() - monthsAgo).getTime()
}

const sum = (list: readonly StoredRecord[], field: string) =>
  list.reduce((total, one) => total + Number(one[field] ?? 0), 0)

/** What a month's records come to. */
function figuresOf(samples: Samples, site: Site, from: number, to: number): Record<string, number> {
  const within = (path: string, field: string) =>
    samples.ofSite(path, site).filter((one) => Number(one[field]) >= from && Number(one[field]) < to)
  const incidents = within('incident', 'date')
  const employees = site.employees.length
  const hours = employees * 186
  const lostTime = incidents.filter(({ lostDays }) => Number(lostDays) > 0).length
  const lostDays = sum(incidents, 'lostDays')
  const nearMisses = within('near-miss', 'date').length
  const trainingHours = within('training', 'dueDate').reduce(
    (total, { durationInMinutes, totalAttendee }) =>
      total + (Number(durationInMinutes) * Number(totalAttendee)) / 60,
    0,
  )
  const { chance } = site
  return {
    employee_count: employees,
    worked_hours: hours,
    lost_time_incident_count: lostTime,
    total_incident_count: incidents.length,
    lost_days: lostDays,
    near_miss_count: nearMisses,
    training_hours: trainingHours,
    energy_consumption: employees * chance.number(380, 520),
    water_consumption: employees * chance.number(4, 7),
    waste_amount: employees * chance.number(12, 25),
    lost_time_incident_frequency_total: (lostTime * 1_000_000) / hours,
    total_incident_count_frequency: (incidents.length * 1_000_000) / hours,
    lost_day_severity: (lostDays * 1000) / hours,
    near_miss_per_employee: nearMisses / employees,
    training_hours_per_employee: trainingHours / employees,
  }
}

/** A year of monthly figures, counted from the other records. */
function addMetrics(samples: Samples, site: Site): void {
  for (let monthsAgo = 12; monthsAgo >= 0; monthsAgo--) {
    const from = monthStart(monthsAgo)
    const to = monthStart(monthsAgo - 1)
    const figures = figuresOf(samples, site, from, to)
    for (const spec of metricSpecs)
      samples.of('metric', site, {
        name: spec.name,
        specRef: { _id: spec._id, name: spec.name, type: spec._class },
        validOnDate: Math.min(from + 14 * day, Date.now()),
        value: Number(figures[spec._id]!.toFixed(4)),
        creationDate: Math.min(to, Date.now()),
      })
  }
}

const periods = { DAILY: 0, WEEKLY: 7, MONTHLY: 30 }

/** Records that need attention now, within the week and within the month. */
function addSummaries(samples: Samples, site: Site): void {
  if (site.language !== 'tr') return
  const trained = new Set(
    samples.ofSite('training-certificate', site).map(({ employeeRef }) => idOf(employeeRef)),
  )
  const missing = site.employees.filter(({ _id }) => !trained.has(_id))
  const stock = samples.ofSite('stock-item', site)
  // A summary may outlive its group.
  if (site.company.key === 'shipyard')
    samples.of('summary', site, { summaryType: 'MONTHLY', count: 1, creationDate: Date.now() })
  for (const [summaryType, days] of Object.entries(periods)) {
    const now = summaryType === 'DAILY'
    const due = (field: string) => (record: StoredRecord) => {
      const inDays = (Number(record[field]) - Date.now()) / day
      return now ? inDays <= 0 : inDays > 0 && inDays <= days
    }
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
      ['STOCK_ITEM', 'stock-item', stock.filter(due('expirationDate')), stock.length],
      [
        'STOCK_ITEM_INSUFFICIENT',
        'stock-item',
        now ? stock.filter(({ boxAmount }) => Number(boxAmount) < 3) : [],
        stock.length,
      ],
    ]
    for (const [group, path, records, totalItems, summaryDetailName] of found) {
      if (!records.length) continue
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

const idOf = (reference: unknown) => (reference as { _id: string } | undefined)?._id

export default defineArea({
  seeds: {
    figures: {
      after: ['cooperation', 'equipment', 'health', 'incidents', 'training'],
      fill({ samples, sites }) {
        for (const site of sites) {
          addMetrics(samples, site)
          addSummaries(samples, site)
        }
      },
    },
  },
})
