/*
 * Names measurements after their parameter and, on import, works out whether a value lies outside
 * its limits. Imported cells are read from text first and then pass through `named`, the same
 * check that posted and updated measurements go through.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { Refusal } from '../../refusal.ts'
import { measuredSubjects } from '../equipment/references.ts'
import { Fault } from '../general/imports.ts'

type Fields = Record<string, unknown>

/**
 * Holds the parameters in both languages one after the other, so an import may use either. The
 * Turkish entries come first and win where a text fits both.
 */
const parameters = ['tr', 'en'].flatMap((language) =>
  measuredSubjects(language).flatMap(({ children }) => children),
)

function readParameter(text: string) {
  // Base sensitivity ignores case and accents, for ids as well as names.
  const isMeant = (own: string) => own.localeCompare(text, 'tr', { sensitivity: 'base' }) === 0
  const found = parameters.find(({ _id, name }) => isMeant(_id) || isMeant(name))
  if (found) return { _id: found._id, name: found.name }
  throw new Fault([`“${text}” parametre listesinde yok.`, `“${text}” is not in the list of parameters.`])
}

function readNumber(text: string): number {
  // Reads a decimal comma: “3,5” becomes 3.5. Only the first comma is replaced, so “1,234,5” is no
  // number and is refused.
  const number = Number(text.replace(',', '.'))
  if (Number.isFinite(number)) return number
  throw new Fault([`“${text}” bir sayı değil.`, `“${text}” is no number.`])
}

/** A measurement is called after its parameter. */
function named(measurement: Fields): Fields {
  const name = (measurement.qualitativeSubjectRef as Reference | undefined)?.name
  // The test is for the type and not for truth, so that a measured value of 0 passes.
  if (!name || typeof measurement.measuredValue !== 'number') throw new Refusal(400, 'MALFORMED_REQUEST')
  return { ...measurement, name }
}

export default defineArea({
  imports: {
    measurements: {
      readers: () => ({
        qualitativeSubject: readParameter,
        lowerLimit: readNumber,
        upperLimit: readNumber,
        measuredValue: readNumber,
        location: String,
      }),
      finish({ qualitativeSubject, zoneRef, ...row }) {
        // A missing limit becomes infinite and cannot be exceeded. The limits themselves are still
        // allowed: with an upper limit of 80, a value of 80 is not exceeded and 81 is.
        const { measuredValue, lowerLimit = -Infinity, upperLimit = Infinity } = row as Record<string, number>
        return named({
          ...row,
          qualitativeSubjectRef: qualitativeSubject,
          zoneRefs: zoneRef && [zoneRef],
          exceeded: measuredValue! > upperLimit || measuredValue! < lowerLimit,
        })
      },
    },
  },
  routes(app) {
    app.post('/tulan/measurements', async (c) =>
      c.json(c.var.records.create('measurements', named(await c.req.json<Fields>()))),
    )
    app.put('/tulan/measurements', async (c) =>
      c.json(c.var.records.update('measurements', named(await c.req.json<Fields>()))),
    )
  },
})
