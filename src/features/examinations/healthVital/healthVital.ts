import { dayOf } from '@/core/days'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { typedNumber } from '@/framework/fields/inputs/numbers'
import { clock } from '@/ui/clock'
import { type Examination, type Observation, observationsOf } from '../examination/examination'
import type { HealthRecord } from '../healthRecord/healthRecord'
import { leadingNumber } from '../testItem/testItemRules'

export const healthVitalClass = 'com.halvestor.tulan.model.health.medicalinfo.HealthVital'

/** What is measured at once, and whether it still holds some days later. */
const measurements = [
  { names: ['height'], lasts: true },
  { names: ['weight'], lasts: true },
  { names: ['bodyTemperature'], lasts: false },
  { names: ['pulseRate'], lasts: false },
  { names: ['sistolicPressure', 'diastolicPressure'], lasts: false },
] as const
export type Measure = (typeof measurements)[number]['names'][number]
export type Measures = { [Name in Measure]?: number | null }

/** What was measured of an employee at one time. */
export interface HealthVital extends HealthRecord, Measures {
  /** From the server. */
  bodyMassIndex?: number
}

/** Nobody is asked when a measurement ended. */
export const usualDuration = 600_000
export const measuredAt = (startTime: number) => ({ startTime, endTime: startTime + usualDuration })

/** Taken at a visit, which may be entered later. */
export const newVital = (employee: TulanRecord, visit: HealthRecord): HealthVital => ({
  _class: healthVitalClass,
  ...measuredAt(visit.startTime || clock.now()),
  employeeRef: createReference(employee, 'EMPLOYEE'),
  companyRef: employee.companyRef,
  stemmingEntityRefs: [],
})

/** Other than those that were `takenOver` from an earlier vital. */
export const hasMeasure = (vital: Measures, takenOver: ReadonlySet<Measure>): boolean =>
  measurements.some(({ names }) => names.some((name) => !!vital[name] && !takenOver.has(name)))

export const bloodPressure = ({ sistolicPressure, diastolicPressure }: Measures): string =>
  sistolicPressure && diastolicPressure ? `${sistolicPressure} / ${diastolicPressure}` : ''

export const isPossiblePressure = (pressure: number | null | undefined): boolean =>
  !pressure || (pressure >= 10 && pressure <= 330)

/** Hardly anybody at work has less or more: it can be right, but is worth a second look. */
const usual: { [Name in Measure]?: [least: number, most: number] } = {
  height: [120, 220],
  weight: [35, 220],
  bodyTemperature: [33, 42],
  pulseRate: [30, 200],
}
export function isUnusual(name: Measure, value: number | null | undefined): boolean {
  const [least, most] = usual[name] ?? [0, Infinity]
  return !!value && (value < least || value > most)
}

/** Those of one visit by when they were entered; what isn't stored yet is the newest. */
export const newestFirst = (vitals: readonly HealthVital[]): HealthVital[] =>
  vitals.toSorted(
    (one, other) =>
      Number(other.startTime) - Number(one.startTime) ||
      (other.creationDate ?? Infinity) - (one.creationDate ?? Infinity),
  )

/** A visit may be entered later: what was measured after its day says nothing about it. */
export const measuredUntil = (
  visit: number | undefined,
  vitals: readonly HealthVital[] = [],
): readonly HealthVital[] =>
  vitals.filter(({ startTime }) => dayOf(Number(startTime)) <= dayOf(visit || clock.now()))

/** What the questionnaire of an examination says of the same measures, by its own names for them. */
export type Answers = Record<string, string>

const measurementsIn = (examination: Examination): Observation[] =>
  observationsOf(examination, '.ObservationQuestionnaireGroup').flatMap(({ items = [] }) => items)
const textOf = ({ value }: Observation) => String(value ?? '')

export const answersIn = (examination: Examination): Answers =>
  Object.fromEntries(measurementsIn(examination).map((one) => [one.name, textOf(one)]))

const answerOf: Record<string, (vital: Measures) => string> = {
  TA: (vital) => bloodPressure(vital).replaceAll(' ', ''),
  Nabız: ({ pulseRate }) => (pulseRate ? typedNumber(pulseRate) : ''),
  Boy: ({ height }) => (height ? typedNumber(height) : ''),
  Kilo: ({ weight }) => (weight ? typedNumber(weight) : ''),
}

const answerIn = ({ name = '' }: Observation, vital: HealthVital): string => answerOf[name]?.(vital) ?? ''

/** What is known of an employee before an examination. */
export interface Measured {
  /** The newest first. */
  vitals: readonly HealthVital[]
  /** When the answers of the last examination were given. */
  answered: number
}

/**
 * Puts what was measured since in the place of the last answers: each measure may have been taken at another time.
 * Answers that are later than the day of the visit say nothing about it either.
 */
export function renewAnswers(
  examination: Examination,
  { vitals, answered }: Measured,
  visit: number | undefined,
): void {
  const isLater = dayOf(answered) > dayOf(visit || clock.now())
  const known = measuredUntil(visit, vitals).filter(
    ({ startTime }) => isLater || Number(startTime) > answered,
  )
  for (const measurement of measurementsIn(examination)) {
    const newest = known.find((vital) => answerIn(measurement, vital))
    if (newest) measurement.value = answerIn(measurement, newest)
    else if (isLater && answerOf[measurement.name ?? '']) measurement.value = ''
  }
}

export function measuresOf(answers: Answers): Measures {
  const [sistolicPressure, diastolicPressure] = (answers.TA ?? '').split('/')
  const texts = {
    sistolicPressure,
    diastolicPressure,
    pulseRate: answers.Nabız,
    height: answers.Boy,
    weight: answers.Kilo,
  }
  return Object.fromEntries(
    Object.entries(texts).flatMap(([name, text]) => {
      const value = leadingNumber(text)
      return value ? [[name, value]] : []
    }),
  )
}
export const measuresIn = (examination: Examination): Measures => measuresOf(answersIn(examination))

export interface AnswerSources {
  /** The newest first. */
  vitals: readonly HealthVital[]
  /** Ids of those that were entered since the form was opened. */
  entered: ReadonlySet<string>
  /** The answers that the form was opened with. */
  atFirst: Answers
  /** The answers as they are without what the user has typed. */
  given: Answers
}

/** Writes what was just measured into the answers that the user hasn't typed; returns the new `given`. */
export function answerWith(
  examination: Examination,
  { vitals, entered, atFirst, given }: AnswerSources,
): Answers {
  const now = { ...given }
  for (const measurement of measurementsIn(examination)) {
    const { name = '' } = measurement
    const newest = vitals.find((vital) => answerIn(measurement, vital))
    const measured = newest && entered.has(newest._id!) ? answerIn(measurement, newest) : ''
    const text = textOf(measurement)
    if (text !== (given[name] ?? '') && (text || !measured)) continue
    now[name] = measured || (atFirst[name] ?? '')
    if (text !== now[name]) measurement.value = now[name]
  }
  return now
}

/**
 * Writes into a vital what the questionnaire says now. Of the answers that were `given` by an earlier examination or
 * another vital, only height and weight fill a gap. What it said `before` the vital was entered replaces nothing.
 */
export function takeOver(vital: HealthVital, now: Measures, before: Measures, given: Measures): void {
  for (const { names, lasts } of measurements) {
    const differsFrom = (earlier: Measures) => names.some((name) => now[name] !== earlier[name])
    const isMissing = names.every((name) => !vital[name])
    if (differsFrom(before) || (isMissing && (lasts || differsFrom(given))))
      for (const name of names) if (now[name]) vital[name] = now[name]
  }
}
