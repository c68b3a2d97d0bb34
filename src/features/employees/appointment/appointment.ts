/*
 * Turns what is typed of a single appointment, or of an automatic planning, into requests to the
 * server. For a single one it suggests an assignee and the types to choose from, then posts the
 * entry, with a lookup through the agenda's schedules in case the answer is lost. For the
 * automatic planning, the slots and weekdays fill a default that can be changed, and are converted
 * to milliseconds and day numbers just before they are sent.
 */
import dayjs from 'dayjs'
import { loadScopes } from '@/core/companies/company'
import { i18nService } from '@/core/i18n/i18nService'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { userService } from '@/features/administration'
import { labelService } from '@/framework/modules/labels'
import type { PendingValues } from '@/framework/router/stateDef'
import { clock } from '@/ui/clock'
import { appointmentClass, type Schedulable, scheduleService } from '../agenda/schedule'

export interface AppointmentType {
  _id: string
  name?: string
}

/** What is typed of a single appointment. */
export interface NewAppointment {
  selectedAssignee?: EntityReference
  employee?: EntityReference
  appointmentType?: AppointmentType
  dueDate?: number
  durationInMins?: number
}

const concept = 'APPOINTMENT'

/** Whom a new appointment is suggested for; nobody while the company has no jobs. */
export async function selectedAssignee({ company }: PendingValues): Promise<EntityReference | undefined> {
  await loadScopes()
  const { hasJobs, getJobsRelatedToConcept } = await company.then((one) => ({
    hasJobs: one.hasJobs(),
    getJobsRelatedToConcept: one.getJobsRelatedToConcept(concept),
  }))
  // Only the first job related to the concept counts. A company may have jobs of which none is
  // related; then undefined is passed on in its place.
  return hasJobs
    ? userService.getJobRelatedDefaultUser(getJobsRelatedToConcept[0], page.user! as EntityReference)
    : undefined
}

export async function appointmentTypes(): Promise<AppointmentType[]> {
  const types = await entityService.getReferenceList<object>('appointment-types')
  // Only the keys of the list are used; the names come from the labels registered for
  // `appointmentType`.
  return Object.keys(types).map((_id) => ({ _id, name: labelService.label('appointmentType', _id) }))
}

const minute = 60_000

/** What the server has made of an appointment whose answer was lost: the same employee's at the same time. */
async function findSaved(
  { dueDate: begin = 0, employee, appointmentType }: NewAppointment,
  companyId: string,
): Promise<Schedulable | undefined> {
  // The period is a single millisecond from the begin, which keeps the answer small.
  const params = { begin, end: begin + 1, companyIds: [companyId], classes: [appointmentClass] }
  const all = await scheduleService.read([{ kind: 'APPOINTMENT', concept: 'COMPANY', params }], {
    showError: false,
  })
  // What waits to be planned comes with every period, so the time is compared again here. Employee
  // and type must match as well, since several appointments can begin at once.
  return all.find(
    (one) =>
      one.dueDate === begin &&
      one.employeeRef?._id === employee?._id &&
      one.appointmentType === appointmentType?._id,
  )
}

export function saveAppointment(
  appointment: NewAppointment,
  companyRef: EntityReference,
): Promise<Schedulable> {
  // Without a typed duration, 0 is sent rather than nothing.
  const { selectedAssignee, employee, appointmentType, dueDate, durationInMins = 0 } = appointment
  return post('appointment', {
    data: {
      _class: appointmentClass,
      appointmentType: appointmentType?._id,
      companyRef,
      assigneeRefs: [createReference(selectedAssignee, 'MANAGING_USER')],
      employeeRef: createReference(employee, 'EMPLOYEE'),
      durationInMilliseconds: durationInMins * minute,
      dueDate,
    },
    findOutcome: () => findSaved(appointment, companyRef._id),
  })
}

/** Half an hour, counted in milliseconds from the start of a day. */
export interface Slot {
  name: string
  beginInMillis: number
  endInMillis: number
}

const halfHour = 30 * minute
/**
 * Slot 17 gives 8 whole hours and an odd half, so "08:30". Slot 48 would be hour 24, which the
 * remainder turns into "00:00".
 */
const clockTime = (slot: number) =>
  `${String(Math.floor(slot / 2) % 24).padStart(2, '0')}:${slot % 2 ? '30' : '00'}`

/**
 * The index is the number of half hours since midnight, so the default `slice(16, 34)` runs from
 * 08:00 to 17:00. The last slot is named as ending at 00:00, but its `endInMillis` stays
 * 86,400,000, so that an end is always greater than its begin.
 */
export const slots: readonly Slot[] = Array.from({ length: 48 }, (_, index) => ({
  name: `${clockTime(index)} - ${clockTime(index + 1)}`,
  beginInMillis: index * halfHour,
  endInMillis: (index + 1) * halfHour,
}))

export interface Weekday {
  /** Monday is 1, whatever day a week begins with in the user's language. */
  id: string
  name: string
}

export function weekdays(): Weekday[] {
  // This date was a Monday, so counting on from it gives the ids 1 to 7 in a fixed order. Only the
  // names depend on the language.
  const monday = dayjs('2024-01-01')
  return Array.from({ length: 7 }, (_, index) => ({
    id: String(index + 1),
    name: i18nService.getMoment(monday.add(index, 'day').valueOf())!.format('dddd'),
  }))
}

/** What the automatic planning may use. */
export interface Planning {
  beginDate?: number
  endDate?: number
  availableHours?: Slot[]
  availableDays?: Weekday[]
  assignee?: EntityReference
  departmentId?: string
  examDurationInMins?: number
}

/** Working days and hours. */
export const newPlanning = (assignee?: EntityReference): Planning => ({
  availableHours: slots.slice(16, 34),
  availableDays: weekdays().slice(0, 5),
  assignee,
  examDurationInMins: 15,
})

/** The first day with an hour that the planning may use: what begins at a weekend has it in the next week. */
export function firstDayOf({ beginDate = 0, availableDays = [], availableHours = [] }: Planning): number {
  // Sunday has the id 7 here but is 0 for `day()`; the remainder maps one to the other and leaves
  // 1 to 6 as they are.
  const days = new Set(availableDays.map(({ id }) => Number(id) % 7))
  // Only the latest end matters, so gaps between the chosen hours are not considered.
  const end = Math.max(...availableHours.map(({ endInMillis }) => endInMillis))
  // A begin that is missing or already past is replaced by the present time.
  let day = dayjs(Math.max(beginDate, clock.now()))
  // A day is of no use if its weekday isn't chosen, or if the time since its start has reached the
  // latest end.
  const isOver = () => !days.has(day.day()) || day.diff(day.startOf('day')) >= end
  // Each step goes to the next midnight, so a Friday at 23:30 passes Saturday and Sunday and stops
  // at Monday 00:00. Seven steps try every weekday; the limit also ends the loop when no days or
  // no hours are chosen, and the result is then simply the day a week later.
  for (let tries = 0; tries < 7 && isOver(); tries++) day = day.add(1, 'day').startOf('day')
  return day.valueOf()
}

/**
 * The begin is sent as it was entered, not moved to `firstDayOf`. Weekdays go out as numbers in
 * the order of the list, and minutes as milliseconds: 15 become 900,000, a missing length becomes
 * 0.
 */
export const planningRequest = (planning: Planning, companyRef: EntityReference) => ({
  beginDate: planning.beginDate,
  endDate: planning.endDate,
  availabilityIntervalInMillis: planning.availableHours,
  includedWeekDays: planning.availableDays?.map(({ id }) => Number(id)),
  assigneeRef: planning.assignee,
  departmentId: planning.departmentId,
  durationMillis: (planning.examDurationInMins ?? 0) * minute,
  companyRef,
})

export interface PlanningResult {
  totalGeneratedAppointments: number
  totalUnScheduledsLeft: number
}

export const autoCreateAppointments = (
  planning: Planning,
  companyRef: EntityReference,
): Promise<PlanningResult> =>
  post('appointment/auto-generate', { data: planningRequest(planning, companyRef) })
