/*
 * Plans examinations into a physician's free time, prints a company's appointments as a PDF and
 * removes waiting entries once an appointment is made. An appointment without a dueDate is one
 * that waits. The auto-generate route takes moments in order from beginnings, skips those that
 * collide with the physician's other work, and writes the rest onto the waiting appointments until
 * either side runs out.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { Refusal } from '../../refusal.ts'
import { samplePdf } from '../../seed/drawings.ts'
import { day } from '../../seed/random.ts'
import { type Schedulable, worksIn } from './schedule.ts'

interface Slot {
  beginInMillis: number
  endInMillis: number
}

interface Planning {
  beginDate: number
  endDate: number
  availabilityIntervalInMillis: Slot[]
  /** Monday is 1. */
  includedWeekDays: number[]
  assigneeRef: Reference
  departmentId?: string
  durationMillis: number
  companyRef: Reference
}

/** Slots that follow each other are one stretch of time. */
function stretchesOf(slots: readonly Slot[]): Slot[] {
  const stretches: Slot[] = []
  for (const { beginInMillis, endInMillis } of slots.toSorted((a, b) => a.beginInMillis - b.beginInMillis)) {
    // The stretches are new objects, so lengthening the last one leaves the slots of the request
    // as they were.
    const last = stretches.at(-1)
    // Slots of 9:00 to 10:00 and 10:00 to 11:00 become one stretch, in which examinations of 40
    // minutes fit at 9:00, 9:40 and 10:20; apart they would give only 9:00 and 10:00. Math.max
    // keeps the longer end when a slot lies inside the one before. This needs the slots sorted by
    // their beginning.
    if (last && last.endInMillis >= beginInMillis) last.endInMillis = Math.max(last.endInMillis, endInMillis)
    else stretches.push({ beginInMillis, endInMillis })
  }
  return stretches
}

/** Every moment at which an examination could begin, in order. */
function* beginnings(planning: Planning): Generator<number> {
  const { beginDate, endDate, durationMillis: duration, includedWeekDays } = planning
  const stretches = stretchesOf(planning.availabilityIntervalInMillis)
  const date = new Date(Math.max(beginDate, Date.now()))
  // Stepping with setDate stays at local midnight when the clocks change, which adding 24 hours
  // would not.
  for (date.setHours(0, 0, 0, 0); date.getTime() < endDate; date.setDate(date.getDate() + 1)) {
    // getDay gives 0 for Sunday, which becomes 7 to fit weekdays counted from Monday as 1.
    if (!includedWeekDays.includes(date.getDay() || 7)) continue
    // An examination may end exactly with the stretch. The step is the duration, so a duration of
    // 0 would loop forever; the route refuses that before it comes here.
    for (const { beginInMillis, endInMillis } of stretches)
      for (let time = beginInMillis; time + duration <= endInMillis; time += duration) {
        // The milliseconds since midnight go in as the last argument and carry over into hours:
        // 32,400,000 gives 9:00 on the clock. The copy keeps the loop's own date at midnight.
        const begin = new Date(date).setHours(0, 0, 0, time)
        // The walk starts at midnight of the first day, so moments before the period or already
        // past are dropped here.
        if (begin >= Math.max(beginDate, Date.now()) && begin + duration <= endDate) yield begin
      }
  }
}

const timeOf = (date: number) =>
  new Date(date).toLocaleString('tr', { dateStyle: 'short', timeStyle: 'short' })

export default defineArea({
  defaults: {
    appointment: ({ name, employeeRef, dueDate, durationInMilliseconds }) => ({
      name: name ?? (employeeRef as Reference | undefined)?.name,
      ...(dueDate ? { endDate: Number(dueDate) + Number(durationInMilliseconds) } : {}),
    }),
  },
  afterCreate: {
    // Whoever has an appointment no longer waits for one.
    appointment({ _id, employeeRef, appointmentType }, records, { store }) {
      // The new appointment is spared by its id, since it may itself have no date. Only entries of
      // the same employee and the same appointment type go, so waiting for another type of
      // examination continues.
      const waiting = records
        .all<Schedulable>('appointment')
        .filter((one) => !one.dueDate && one._id !== _id && one.appointmentType === appointmentType)
        .filter((one) => one.employeeRef?._id === (employeeRef as Reference | undefined)?._id)
      for (const one of waiting) store.remove('appointment', one._id)
    },
  },
  routes(app, { store }) {
    app.post('/tulan/appointment/auto-generate', async (c) => {
      const { records } = c.var
      records.demand('APPOINTMENT_CREATE')
      const planning = await c.req.json<Planning>()
      const { beginDate, endDate, durationMillis, assigneeRef, departmentId, companyRef } = planning
      // The comparisons are negated so that missing values are refused as well: comparing with
      // undefined gives false.
      if (!(beginDate < endDate) || !(durationMillis > 0) || !assigneeRef?._id || !companyRef?._id)
        throw new Refusal(400, 'MALFORMED_REQUEST')

      const waiting = records
        .query<Schedulable>('appointment', { companyIds: [companyRef._id] })
        .filter(({ dueDate }) => !dueDate)
        .filter((one) => !departmentId || worksIn(records, one, departmentId))
      // This looks for the physician's engagements by assignee and not by company, as work
      // elsewhere blocks the time too.
      const taken = ['appointment', 'visit'].flatMap((path) =>
        records
          .query<Schedulable>(path, { assigneeIds: [assigneeRef._id] })
          // The physician examines during the visits to the company itself.
          .filter((one) => one.dueDate && (path === 'appointment' || !isOf(one, companyRef))),
      )
      const isFree = (begin: number) =>
        !taken.some(({ dueDate, durationInMilliseconds = 0 }) => {
          const start = Number(dueDate)
          // Touching ends don't collide: an appointment from 9:00 to 9:30 leaves 9:30 free. An
          // entry without a duration blocks a moment only if it starts strictly within the
          // examination.
          return start < begin + durationMillis && start + durationInMilliseconds > begin
        })
      let planned = 0
      // The list of taken times isn't extended by what is planned here; the loop relies on
      // beginnings for moments that don't overlap one another.
      for (const dueDate of beginnings(planning)) {
        if (planned === waiting.length) break
        if (!isFree(dueDate)) continue
        const times = { dueDate, durationInMilliseconds: durationMillis, endDate: dueDate + durationMillis }
        // The counter is also the index of the next waiting appointment, and the check at the top
        // of the loop keeps it within the list.
        store.put('appointment', { ...waiting[planned++]!, ...times, assigneeRefs: [assigneeRef] })
      }
      return c.json({ totalGeneratedAppointments: planned, totalUnScheduledsLeft: waiting.length - planned })
    })

    app.get('/tulan/appointment/pdf/:companyId', (c) => {
      const { records } = c.var
      records.demand('APPOINTMENT_LIST')
      const company = records.get('company', c.req.param('companyId'))
      // Waiting appointments drop out here, because Number(undefined) is NaN and compares as
      // false. The sorting and printing below depend on that when they take dueDate as given.
      const lines = records
        .query<Schedulable>('appointment', { companyIds: [company._id] })
        .filter(({ dueDate }) => Number(dueDate) > Date.now() - day)
        .toSorted((one, other) => one.dueDate! - other.dueDate!)
        .map(
          ({ dueDate, employeeRef, assigneeRefs }) =>
            `${timeOf(dueDate!)}   ${employeeRef?.name ?? ''}   (${assigneeRefs?.[0]?.name ?? ''})`,
        )
      const title = `${String(company.name)} - Randevu Plani`
      return c.body(new Uint8Array(samplePdf(title, lines)), 200, { 'Content-Type': 'application/pdf' })
    })
  },
})

const isOf = (one: Schedulable, { _id }: Reference) => (one.companyRef as Reference | undefined)?._id === _id
