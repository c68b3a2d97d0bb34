import { fold } from '../../../src/ui/fold.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import type { StoredRecord } from '../../records/store.ts'
import { findCategories } from '../incidents/rootCauses.ts'
import { findStandards } from '../metrics/standards.ts'

const mostPerGroup = 10

/** Types that references name by a code instead of their class. */
const codes: Record<string, string> = { company: 'COMPANY', employee: 'EMPLOYEE', user: 'MANAGING_USER' }

const groupName = (path: string, name: string) =>
  codes[path] ? `SEARCH.GROUP.${path.toUpperCase()}` : `${name}.MULTIPLE_NAME`

const isNamed = (text: string) => (record: StoredRecord) =>
  [record.name, record.uniqueName].some((name) => typeof name === 'string' && fold(name).includes(text))

function search(records: Records, text: string) {
  const types = [...recordTypes.values()].filter(
    ({ rights, gather }) => !gather && (!rights.list || records.holds(rights.list)),
  )
  return types
    .map(({ path, className, name }) => ({
      _class: 'com.halvestor.tulan.rest.dto.NamedNameableEntityList',
      name: groupName(path, name),
      entities: records
        .query(path)
        .filter(isNamed(text))
        .slice(0, mostPerGroup)
        .map(({ _id, name, uniqueName, companyRef }) => ({
          type: codes[path] ?? className,
          _id,
          name,
          uniqueName,
          companyName: (companyRef as Reference | undefined)?.name,
        })),
    }))
    .filter(({ entities }) => entities.length)
}

export default defineArea({
  routes(app) {
    app.post('/tulan/search-everywhere/query', async (c) => {
      const { text = '' } = await c.req.json<{ text?: string }>()
      const wanted = fold(text.trim())
      if (!wanted) return c.json([])
      const { records, user } = c.var
      const categories = records.holds('MODULE_RCA_INSIGHT') ? findCategories(wanted, user.languageId) : []
      const standards = records.holds('MODULE_SUSTAINABILITY') ? findStandards(wanted, user.languageId) : []
      return c.json([...search(records, wanted), ...categories, ...standards])
    })
  },
})
