/*
 * Answers requests for reference data. A wildcard route finds the registered list whose key is the
 * longest prefix of the address and hands it the segments left over, along with the caller's
 * records and language. The lists for departments and zones use those segments to collect
 * everything below one record through childrenOf. Two POST routes filter imported lists by a right
 * or by diagnoses.
 */
import { areas, defineArea } from '../../areas.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import { notFound } from '../../refusal.ts'
import { prescriptionTemplates } from '../health/medicine.ts'
import { holdsRight, roles } from '../../access/roles.ts'

/** Short names of the record classes, such as ".Incident". */
const classAliases = () =>
  Object.fromEntries(
    [...recordTypes.values()].map(({ className }) => [`.${className.split('.').at(-1)}`, className]),
  )

export default defineArea({
  references: {
    'class-aliases': classAliases,
    // Everything below a department or zone, at any depth.
    'department-all-children': ({ records, rest: [, id = ''] }) =>
      childrenOf(records.query('department'), id),
    'zone-all-children': ({ records, rest: [, id = ''] }) => childrenOf(records.query('zone'), id),
  },
  routes(app) {
    app.get('/tulan/reference/*', (c) => {
      const address = c.req.path.replace('/rest/tulan/reference/', '')
      const segments = address.split('/').filter(Boolean).map(decodeURIComponent)
      const query = c.req.query()
      const language = query.language?.toLowerCase() ?? 'tr'
      // Keys may contain slashes, so the longest candidate comes first. If zone-all-children/x/42
      // has no longer key, length 1 matches and rest is x and 42, of which the list takes the
      // second as its id.
      for (let length = segments.length; length > 0; length--) {
        const list = areas.reference(segments.slice(0, length).join('/'))
        if (!list) continue
        const rest = segments.slice(length)
        const whole = rest.length ? undefined : list
        const answer =
          typeof list === 'function' ? list({ records: c.var.records, language, rest, query }) : whole
        // A plain list with segments left over gives undefined, as does a function that finds
        // nothing. Null is let through as a valid answer.
        if (answer === undefined) throw notFound()
        // Whole lists change with a release only, and the client's address names the release.
        if (!rest.length) c.header('Cache-Control', 'private, max-age=3600')
        return c.json(answer as object)
      }
      throw notFound()
    })
    app.post('/tulan/reference/roles-with-right/:tenant', async (c) => {
      const { value } = await c.req.json<{ value: string }>()
      return c.json(
        roles.filter(({ _id }) => holdsRight([_id], value)).map(({ _id, name }) => ({ _id, name })),
      )
    })
    app.post('/tulan/reference/prescription-templates', async (c) => {
      const { diagnosisIds = [] } = await c.req.json<{ diagnosisIds?: string[] }>()
      return c.json(
        prescriptionTemplates.filter(({ diagnosis }) =>
          diagnosis.some(({ diagnosisRef }) => diagnosisIds.includes(diagnosisRef._id)),
        ),
      )
    })
  },
})

interface Child {
  _id: string
  parentRef?: { _id: string }
}

/** All records below one, at any depth; a loop among parents ends where it began. */
function childrenOf(records: unknown[], id: string): Child[] {
  const found = new Set<string | undefined>([id])
  const children: Child[] = []
  // A child may stand before its parent, so passes repeat until one adds nothing. With C below B
  // and B below A, stored in that order, the first pass from A finds B, the second C, and the
  // third ends the loop.
  for (let size = 0; size < found.size;) {
    size = found.size
    for (const record of records as Child[]) {
      if (found.has(record._id) || !found.has(record.parentRef?._id)) continue
      found.add(record._id)
      children.push(record)
    }
  }
  return children
}
