/*
 * Holds the rules of the measurement form, apart from any component. Choosing a parameter runs
 * `takeLimits`, which fills in limits and unit and then judges the value again. `planEntryFor` and
 * `planEntryName` prepare an entry for the monitoring plan from the company's jobs and the
 * measurement, and the last functions group and search the parameters on offer.
 */
import dayjs from 'dayjs'
import type { CompanyRecord } from '@/core/companies/company'
import type { Job } from '@/core/companies/job'
import { dayHere } from '@/core/days'
import { fillIn } from '@/core/records/fillIn'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { fold } from '@/ui/fold'
import { t } from '@/ui/translate'
import type { Measurement, MeasurementParameter, MeasurementParameterGroup } from './measurement'

/**
 * The limits themselves are allowed: with 10 to 20, 20 passes and 20.1 doesn't. A missing limit
 * becomes infinite and so can't be exceeded, and without a numeric value the answer is false.
 */
export const isExceeded = ({ measuredValue: value, lowerLimit, upperLimit }: Measurement): boolean =>
  typeof value === 'number' && (value > (upperLimit ?? Infinity) || value < (lowerLimit ?? -Infinity))

/**
 * The result is stored in the record, so this has to run again after each change of value or
 * limits.
 */
export const compareWithLimits = (measurement: Measurement): void =>
  void (measurement.exceeded = isExceeded(measurement))

/**
 * Only a parameter's first entry counts. Undefined means there is none, which `takeLimits` treats
 * differently from an entry with a missing limit.
 */
function usualLimits(parameter?: MeasurementParameter): Measurement | undefined {
  const first = parameter?.limits?.[0]
  return first && { lowerLimit: first.lowerLimit, upperLimit: first.upperLimit, measurementUnit: first.unit }
}

/**
 * Fills in the parameter's limits and unit, also in place of those that were typed for another one. A parameter
 * without any takes away only what the one before it had filled in.
 */
export function takeLimits(
  measurement: Measurement,
  parameter: MeasurementParameter,
  previous?: MeasurementParameter,
): void {
  const limits = usualLimits(parameter)
  const { lowerLimit, upperLimit, measurementUnit } = measurement
  // `before` tells `fillIn` which values may be replaced. Passing the current ones gives up typed
  // limits too when one parameter with limits follows another. Otherwise only what the previous
  // parameter had filled in is given up: its 85 goes, a typed 80 stays.
  const before = previous && limits ? { lowerLimit, upperLimit, measurementUnit } : usualLimits(previous)
  fillIn(measurement, limits ?? {}, before)
  // Comes last, as the judgement depends on the limits just set.
  compareWithLimits(measurement)
}

export interface PlanEntry extends TulanRecord {
  relatedConcept: 'MEASUREMENT'
  fromDate?: number
  untilDate?: number
  jobId?: string
  relatedJob: Job
  cronExpression: string
}

function periodOf({ durationScope: scope }: Job): Pick<PlanEntry, 'fromDate' | 'untilDate'> {
  if (!scope) return {}
  const isOpenEnded = scope._class === '.NonTimeFramed'
  // An open-ended job is planned for one year, counted from the local day: a start on 1 March 2023
  // gives 1 March 2024.
  const untilDate = isOpenEnded ? dayjs(dayHere(scope.startDate)).add(1, 'year').valueOf() : scope.endDate
  return { fromDate: scope.startDate, untilDate }
}

/** Plans further measurements under the company's first safety job, if it has one. */
export function planEntryFor(company: CompanyRecord): PlanEntry | undefined {
  // The order of the company's jobs decides if several have this scope.
  const job = company.jobs?.find(
    ({ jobContract }) => jobContract?.contractScopeRef?._id === 'OCCUPATIONALSAFETY',
  )
  return (
    job && {
      _class: '.Monitorable',
      relatedConcept: 'MEASUREMENT',
      ...periodOf(job),
      jobId: job._id,
      relatedJob: job,
      companyRef: createReference(company, 'COMPANY'),
      cronExpression: '',
    }
  )
}

/**
 * An empty location or subject is left out together with its separator.
 */
export const planEntryName = ({ location, qualitativeSubjectRef }: Measurement): string =>
  [t('MEASUREMENT.PLAN_ENTRY.NAME'), location, qualitativeSubjectRef?.name].filter(Boolean).join(' - ')

/**
 * Types keep the order of their first appearance; a missing one becomes '', the same value
 * `findParameters` compares with.
 */
export const subjectTypesOf = (groups: readonly MeasurementParameterGroup[]): string[] => [
  ...new Set(groups.map(({ subjectType }) => subjectType ?? '')),
]

/**
 * Id, name and all limit values can be searched, so "lux" finds a parameter by its unit. The line
 * breaks keep a match from running across two fields.
 */
const textOf = ({ _id, name, limits = [] }: MeasurementParameter) =>
  fold([_id, name, ...limits.flatMap((limit) => Object.values(limit))].join('\n'))

/** The groups of one type, each with those of its parameters that contain the text. */
export const findParameters = (groups: readonly MeasurementParameterGroup[], type: string, text: string) =>
  groups
    .filter(({ subjectType }) => (subjectType ?? '') === type)
    .map(({ name, children = [] }) => ({
      name,
      children: children.filter((parameter) => textOf(parameter).includes(fold(text.trim()))),
    }))
