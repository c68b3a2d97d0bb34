/*
 * Generates sample incidents' timing and place, and the corrective actions that follow from them.
 * occasionsOf spreads hazards that fit the site over the months of a trend, and each resulting
 * Occasion can be passed to addAction, which stores an action and, for severe hazards, its steps.
 * Days are counted backwards from today throughout, so a larger number is longer ago and a
 * negative one lies in the future.
 */
import type { StoredRecord } from '../../records/store.ts'
import { departmentRef } from '../../seed/companies.ts'
import { hazards, type Hazard } from './hazards.ts'
import { at, day } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'

export interface Occasion {
  hazard: Hazard
  department: string
  /**
   * How many days ago it happened.
   */
  days: number
}

/**
 * The score is the plain product: severity 5 and probability 3 give 15.
 */
export const scoring = ({ severity, probability }: Pick<Hazard, 'severity' | 'probability'>) => ({
  _class: '.MatrixRiskScoring',
  severity,
  probability,
  riskScore: severity * probability,
})

export const hazardsAt = ({ company, language }: Site) =>
  hazards[language].flatMap((hazard) => {
    // Sections count as departments too. Hazards that fit none of them are dropped, so the
    // department lists that are returned are never empty and can be picked from.
    const own = [...company.departments, ...Object.values(company.sections ?? {}).flat()]
    const departments = hazard.departments.filter((name) => own.includes(name))
    return departments.length ? [{ hazard, departments }] : []
  })

/** Occasions of a year, so many in a month as the trend says. */
export function occasionsOf(site: Site, aYear: number, trend: number[]): Occasion[] {
  const { chance } = site
  const known = hazardsAt(site)
  const occasions: Occasion[] = []
  // Starts with a random fraction from 0 to 0.9, so that sites with the same yearly number don't
  // all have their occasions in the same months.
  let due = chance.number(0, 9) / 10
  for (const [month, share] of trend.entries()) {
    // What is left below 1 carries over to the next month. With 18 a year and a share of 1, each
    // month adds 1.5: starting from 0.4, the first month reaches 1.9 and gives one occasion, the
    // second reaches 2.4 and gives two.
    for (due += (aYear / 12) * share; due >= 1; due--) {
      const { hazard, departments } = chance.pick(known)
      // The last entry of the trend is the most recent month, 1 to 30 days ago. With twelve
      // entries the first one covers 331 to 360 days ago.
      const days = (trend.length - 1 - month) * 30 + chance.number(1, 30)
      occasions.push({ hazard, department: chance.pick(departments), days })
    }
  }
  // Oldest first, as the larger number of days is further back.
  return occasions.toSorted((a, b) => b.days - a.days)
}

/** Where it was, as records of the whole area say it. */
export function placeOf(site: Site, department: string) {
  // The zone is picked anew at each call, so an action and its steps may name different zones.
  return {
    departmentRef: departmentRef(site.company, department),
    zoneRefs: [site.chance.pick(site.zones)],
    geolocation: {},
  }
}

/**
 * Within working hours, from 8:00 to 17:55 in steps of five minutes.
 */
export const moment = (site: Site, days: number) =>
  at(days, site.chance.number(8, 17), site.chance.number(0, 11) * 5)

/** What is done about a record; companies differ in how long it takes. */
export function addAction(
  samples: Samples,
  site: Site,
  { hazard, department, days }: Occasion,
  causes: [path: string, record: StoredRecord][],
): StoredRecord {
  const { chance } = site
  // Three to nine whole weeks, so 21 to 63 days.
  const dueIn = chance.number(3, 9) * 7
  const punctual = site.company.key === 'foundry' ? 0.45 : 0.88
  // A punctual action takes from 7 days up to its full term, a late one 10 to 90 days longer than
  // the term.
  const doneAfter = chance.chance(punctual) ? chance.number(7, dueIn) : dueIn + chance.number(10, 90)
  // Finished just if that day has already passed. An action that takes 35 days is completed if it
  // was found 40 days ago; found 30 days ago it is still open, and with a term of 28 days it is
  // overdue by 2.
  const completed = doneAfter < days
  const created = moment(site, days)
  const responsible = site.employeeOf(department)
  const action = samples.of('preventive', site, {
    name: hazard.action,
    description: hazard.finding,
    cpaType: chance.chance(0.7) ? 'CORRECTIVE' : 'PREVENTIVE',
    capaBehaviour: { _class: hazard.severity > 4 ? '.ProcessBehaviour' : '.ActionBehaviour' },
    state: completed ? 'Completed' : 'Open',
    findingDate: created,
    creationDate: created,
    dueDate: at(days - dueIn, 17),
    completionDate: completed ? at(days - doneAfter, 16) : undefined,
    completionNotes: [],
    durationInMilliseconds: dueIn * day,
    ...placeOf(site, department),
    supervisingUserRef: site.safety,
    assigneeRefs: [chance.chance(0.4) ? site.safety : refTo('employee', responsible)],
    stakeholderRefs: [],
    riskScoring: scoring(hazard),
    rootCauseIsRequired: false,
    stemmingEntityRefs: causes.map(([path, record]) => refTo(path, record)),
    includeInActivityReport: true,
    channel: 'WEB',
  })
  if (hazard.severity > 4) {
    const steps =
      site.language === 'tr'
        ? ['Tedarikçilerden teklif alınması', 'Sahada uygulama ve kabul']
        : ['Get offers from suppliers', 'Carry out and sign off']
    for (const [index, step] of steps.entries()) {
      // The first step may be done while the action is still open, once the finding is more than
      // 20 days old.
      const done = completed || (index === 0 && days > 20)
      // The term is split in halves: with 28 days the steps are due 14 and 28 days after the
      // finding. A completed step is dated 14 days after the finding, but no later than yesterday.
      samples.of('action-item', site, {
        name: step,
        parentRef: refTo('preventive', action),
        dueDate: at(days - Math.round((dueIn * (index + 1)) / 2), 17),
        assigneeRefs: [refTo('employee', responsible)],
        state: done ? 'Completed' : 'Open',
        completionDate: done ? at(Math.max(days - 14, 1), 15) : undefined,
        creationDate: created,
        ...placeOf(site, department),
      })
    }
  }
  return action
}
