/*
 * Handles measurements such as weight and blood pressure, and works out the body mass index
 * itself. Creating, updating and seeding all go through withBodyMass, so an index sent by a client
 * is not taken over on update. Imports turn cells into numbers and add the times of the
 * measurement. The seed gives raised pressures a history of earlier measurements.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { day, minute } from '../../seed/random.ts'

const path = 'health-vital'
type Fields = Record<string, unknown>

/** The server works the index out. */
function withBodyMass({ bodyMassIndex: _old, ...vital }: Fields): Fields {
  // Height is in centimetres, hence the division by 100: 170 and 70 give 70 / 1.7², rounded to
  // 24.2. If either is missing, zero or not a number, the record comes back without an index, and
  // the old one is dropped too.
  const [height, weight] = [Number(vital.height), Number(vital.weight)]
  if (!height || !weight) return vital
  return { ...vital, bodyMassIndex: Number((weight / (height / 100) ** 2).toFixed(1)) }
}

const employeeOf = ({ employeeRef }: StoredRecord) => (employeeRef as Reference | undefined)?._id

function isLast(vital: StoredRecord, records: Records): boolean {
  // The measurement itself is among these, which does no harm because the comparison below allows
  // equality. Two with the same start both count as last.
  const others = records.all(path).filter((one) => employeeOf(one) === employeeOf(vital))
  return others.every(({ startTime }) => Number(startTime) <= Number(vital.startTime))
}

/**
 * The limit itself is not raised: 143 is left out, 144 is in.
 */
const isRaised = ({ sistolicPressure }: StoredRecord) => Number(sistolicPressure) > 143
/** How much higher everything was; the pulse was not always taken. */
const earlier: [pressure: number, weight: number, pulse?: number][] = [
  [18, 4, 9],
  [14, 4],
  [15, 2, 5],
  [6, 1, 2],
]

/**
 * Accepts the decimal comma of Turkish sheets: “36,6” becomes 36.6.
 */
const measured = (text: string) => Number(text.replace(',', '.'))

export default defineArea({
  defaults: { [path]: (sent) => ({ bodyMassIndex: withBodyMass(sent).bodyMassIndex }) },
  filters: { [path]: { onlyLast: (wanted, vital, records) => !wanted || isLast(vital, records) } },
  routes(app) {
    app.put(`/tulan/${path}`, async (c) =>
      c.json(c.var.records.update(path, withBodyMass(await c.req.json<Fields>()))),
    )
  },
  imports: {
    [path]: {
      readers: () =>
        Object.fromEntries(
          ['height', 'weight', 'bodyTemperature', 'pulseRate', 'sistolicPressure', 'diastolicPressure'].map(
            (name) => [name, measured],
          ),
        ),
      finish(row) {
        // A row without a start time is taken as measured now, and each measurement lasts ten
        // minutes.
        const startTime = Number(row.startTime ?? Date.now())
        return { ...row, startTime, endTime: startTime + 10 * minute }
      },
    },
  },
  seeds: {
    /** Whoever had a raised pressure at an examination had been measured in the infirmary for months. */
    vitals: {
      after: ['health'],
      fill({ samples, sites }) {
        // The filter makes a new array before anything is added, so the loop doesn't run over the
        // measurements that it creates, which may be raised themselves.
        for (const site of sites)
          for (const vital of samples.ofSite(path, site).filter(isRaised))
            for (const [index, [pressure, weight, pulse]] of earlier.entries()) {
              // Steps of 28 days, oldest first: with four entries, index 0 lies 112 days before
              // the examination and index 3 lies 28 days before.
              const startTime = Number(vital.startTime) - (earlier.length - index) * 28 * day
              const { employeeRef, createdByRef, height } = vital
              // The offsets are added to the examination's values: a systolic 150 had been 168,
              // 164, 165 and 156. The diastolic value rises by half, rounded, so 15 adds 8. An
              // entry without a pulse leaves pulseRate out altogether. The index is worked out
              // from the earlier weight.
              samples.of(path, site, {
                employeeRef,
                createdByRef,
                startTime,
                endTime: startTime + 10 * minute,
                creationDate: startTime,
                ...withBodyMass({ height, weight: Number(vital.weight) + weight }),
                ...(pulse && { pulseRate: Number(vital.pulseRate) + pulse }),
                sistolicPressure: Number(vital.sistolicPressure) + pressure,
                diastolicPressure: Number(vital.diastolicPressure) + Math.round(pressure / 2),
              })
            }
      },
    },
  },
})
