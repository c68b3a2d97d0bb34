/*
 * Serves reference lists by path and registers a set of them as soon as the module is imported.
 * The GET route looks for the longest part of the path that names a list and passes what remains
 * to lists that are functions. A second route names the roles that hold a right, and `childrenOf`
 * gathers the descendants of departments and zones.
 */
import { areas, registerArea } from '../areas.ts'
import { moduleIds } from '../modules.ts'
import { recordTypes } from '../recordTypes.ts'
import { notFound } from '../refusal.ts'
import { enums } from '../references/enums.ts'
import { diagnoses } from '../references/health.ts'
import { countries, provinces } from '../references/places.ts'
import { workLists } from '../references/work.ts'
import { holdsRight, roles } from '../roles.ts'

/** Short names of the record classes, such as ".Incident". */
const classAliases = () =>
  Object.fromEntries(
    [...recordTypes.values()].map(({ className }) => [`.${className.split('.').at(-1)}`, className]),
  )

// `classAliases` is handed over uncalled, so the record types are read at each request and not at
// import.
registerArea({
  references: {
    ...workLists,
    medicaldiagnoses: diagnoses,
    countries,
    provinces,
    modules: moduleIds.map((_id) => ({ _id, name: _id })),
    'class-aliases': classAliases,
    enum({ rest: [className = ''] }) {
      // `hasOwn` keeps inherited names such as "constructor" from passing as an enum.
      if (!Object.hasOwn(enums, className)) throw notFound()
      return enums[className]
    },
    'risk-scoring-methods/available': ['MATRIX', 'FINE_KINNEY', 'PEAR_MATRIX_COMBINED'],
    'resource-categories/filtered': [],
    videos: [],
    'videos/applicable': [],
    'applicable-job-scope-ids': () => ['OCCUPATIONALSAFETY', 'OCCUPATIONALHEALTH', 'HEALTHSUPPORT'],
    // Everything below a department or zone, at any depth.
    'department-all-children': ({ records, rest: [, id = ''] }) =>
      childrenOf(records.query('department'), id),
    'zone-all-children': ({ records, rest: [, id = ''] }) => childrenOf(records.query('zone'), id),
  },
  routes(app) {
    app.get('/tulan/reference/*', (c) => {
      // Decoding follows the split, so an encoded slash stays inside its segment.
      const segments = c.req.path.replace('/rest/tulan/reference/', '').split('/').map(decodeURIComponent)
      const language = c.req.query('language')?.toLowerCase() ?? 'tr'
      // Longest first, so "videos/applicable" is found before "videos". For
      // "zone-all-children/7/42" the list is found at length 1 and `rest` is `['7', '42']`.
      for (let length = segments.length; length > 0; length--) {
        const list = areas.reference(segments.slice(0, length).join('/'))
        const rest = segments.slice(length)
        // Whole lists change with a release only, and the client's address names the release.
        if (list && !rest.length) c.header('Cache-Control', 'private, max-age=3600')
        if (typeof list === 'function')
          return c.json(list({ records: c.var.records, language, rest }) as object)
        // A fixed list can't use leftover segments, so it is passed over and the search goes on to
        // shorter names, ending in not found.
        if (list && !rest.length) return c.json(list)
      }
      throw notFound()
    })
    app.post('/tulan/reference/roles-with-right/:tenant', async (c) => {
      const { value } = await c.req.json<{ value: string }>()
      // Each role is asked about alone, so a right held only by a combination would not count.
      return c.json(
        roles.filter(({ _id }) => holdsRight([_id], value)).map(({ _id, name }) => ({ _id, name })),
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
  // The starting id is in the set but not in `children`, so the record itself is not returned.
  const found = new Set<string | undefined>([id])
  const children: Child[] = []
  // Passes repeat until one adds nothing, so records may come in any order. With C under B listed
  // before B under A, the first pass from A finds B, the second C, and the third ends the search.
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
