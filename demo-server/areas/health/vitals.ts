import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { minute } from '../../seed/random.ts'

const path = 'health-vital'
type Fields = Record<string, unknown>

/** The server works the index out. */
function withBodyMass({ bodyMassIndex: _old, ...vital }: Fields): Fields {
  const [height, weight] = [Number(vital.height), Number(vital.weight)]
  if (!height || !weight) return vital
  return { ...vital, bodyMassIndex: Number((weight / (height / 100) ** 2).toFixed(1)) }
}

const employeeOf = ({ employeeRef }: StoredRecord) => (employeeRef as Reference | undefined)?._id

function isLast(vital: StoredRecord, records: Records): boolean {
  const others = records.all(path).filter((one) => employeeOf(one) === employeeOf(vital))
  return others.every(({ startTime }) => Number(startTime) <= Number(vital.startTime))
}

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
        const startTime = Number(row.startTime ?? Date.now())
        return { ...row, startTime, endTime: startTime + 10 * minute }
      },
    },
  },
})
