/*
 * Answers questions about departments, zones and locations: which records refer to one, who
 * belongs to a department, a zone's QR code, and sample map tiles and address search. Each owners
 * route passes its path's fields to `ownersOf`, which scans the record types for references with
 * the same `_id`. Records are looked up through the request's `records`; the department change
 * also writes to the store, and the sample search reads the store directly.
 */
import { encodeQR } from 'qr'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { recordTypes, typeCodes } from '../../records/recordTypes.ts'
import type { Records } from '../../records/records.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { mapTile } from '../../seed/drawings.ts'
import type { StoredRecord } from '../../records/store.ts'
import { codeOf } from '../documents/qrLabels.ts'

/** How other records name them. */
const namingFields: Record<string, string[]> = {
  department: ['departmentRef', 'parentRef'],
  zone: ['zoneRef', 'zoneRefs', 'parentRef'],
  location: ['locationRef'],
}

/** The records that name one in any of these fields, by their types. */
export function ownersOf(records: Records, fields: string[], id: string): Record<string, StoredRecord[]> {
  // A missing field counts as no references. Wrapping and `flat` bring both shapes to one list: a
  // single reference `a` becomes `[a]`, and a list `[a, b]` stays `[a, b]`.
  const names = (record: StoredRecord) =>
    fields.some((field) =>
      [(record[field] ?? []) as Reference | Reference[]].flat().some(({ _id }) => _id === id),
    )
  // Types with `gather` or `keptIn` are passed over. A type with a `list` right is scanned only if
  // the user holds it; a type without one is scanned for everyone.
  const types = [...recordTypes.values()].filter(
    ({ rights, gather, keptIn }) => !gather && !keptIn && (!rights.list || records.holds(rights.list)),
  )
  // The key is the type's short code, or its class name where `typeCodes` has none.
  const found = types.map((type) => {
    const naming = records.all(type.path).filter((record) => !record.archived && names(record))
    return [typeCodes[type.path] ?? type.className, naming] as const
  })
  // Types without a match are dropped, so a record that nothing refers to gives `{}`.
  return Object.fromEntries(found.filter(([, list]) => list.length))
}

interface Addressed extends StoredRecord {
  address?: { addressText?: string; geolocation?: { latitude?: number; longitude?: number } }
}

export default defineArea({
  routes(app, { store }) {
    for (const path of Object.keys(namingFields))
      app.get(`/tulan/${path}/${path}-owners/:id`, (c) => {
        const { records } = c.var
        return c.json(ownersOf(records, namingFields[path]!, records.get(path, c.req.param('id'))._id))
      })

    // The body is the complete list of the department's employees, not a change to it. If A and B
    // are in the department and the body is `[B, C]`, A loses its department, B is left alone, and
    // C moves here even from another department.
    app.post('/tulan/employee/department/:id', async (c) => {
      const { records } = c.var
      const { _id, _class: type, name } = records.get('department', c.req.param('id'))
      const wanted = await c.req.json<string[]>()
      if (!Array.isArray(wanted)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const isHere = ({ departmentRef }: StoredRecord) =>
        (departmentRef as Reference | undefined)?._id === _id
      records.together(() => {
        // Only employees whose membership differs from the wanted one are checked and written, and
        // the check comes before each write. An id in the body that no employee has changes
        // nothing.
        for (const employee of records.all('employee'))
          if (wanted.includes(employee._id) !== isHere(employee)) {
            records.demandChange('employee', employee, 'modify')
            const departmentRef = isHere(employee) ? undefined : { _id, type, name }
            store.put('employee', { ...employee, departmentRef })
          }
      })
      return c.json({ value: true })
    })

    app.get('/tulan/zone/:id/qr-code', (c) => {
      const zone = c.var.records.get('zone', c.req.param('id'))
      // The code is built from the origin of this very request, so it follows the host under which
      // the server was called.
      const picture = encodeQR(codeOf(new URL(c.req.url).origin, zone), 'svg')
      return c.body(picture, 200, { 'Content-Type': 'image/svg+xml' })
    })

    // In place of the services outside that the settings of a real installation name.
    app.get('/sample-map/:zoom/:x/:y', (c) => {
      // `parseInt` lets the last segment carry an ending: "5.png" gives 5. `x` has to be a whole
      // number by itself, and the zoom is not used in choosing the tile.
      const [x, y] = [Number(c.req.param('x')), Number.parseInt(c.req.param('y'), 10)]
      if (!Number.isInteger(x) || !Number.isInteger(y)) throw notFound()
      c.header('Cache-Control', 'private, max-age=3600')
      return c.body(new Uint8Array(mapTile(x, y)), 200, { 'Content-Type': 'image/png' })
    })
    app.get('/sample-map/search', (c) => {
      const text = c.req.query('q') ?? ''
      // Companies are searched before locations, and the first hit wins. The query has to contain
      // the whole stored address, not the other way round: "Long Street 5, Ankara" finds a record
      // with "Long Street 5".
      const found = [...store.all<Addressed>('company'), ...store.all<Addressed>('location')]
        .flatMap(({ address }) => address ?? [])
        .find(({ addressText, geolocation }) => addressText && geolocation && text.includes(addressText))
      const { latitude, longitude } = found?.geolocation ?? {}
      return c.json(found ? [{ lat: String(latitude), lon: String(longitude) }] : [])
    })
  },
})
