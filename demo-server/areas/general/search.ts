/*
 * Searches the names of records across all types that the user may list and answers with one group
 * for each type that has hits. The route folds the text once, and search picks the types, queries
 * each through the user's records and names the groups. Root-cause categories and sustainability
 * standards are added at the end if both the tenant's modules and the user's rights allow it.
 */
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { fold } from '../../../src/ui/fold.ts'
import type { Tenant } from '../../access/tenants.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import { type RecordType, recordTypes } from '../../records/recordTypes.ts'
import type { StoredRecord } from '../../records/store.ts'
import { findCategories } from '../incidents/rootCauses.ts'
import { findStandards } from '../metrics/standards.ts'

const mostPerGroup = 10

/** Types that references name by a code instead of their class. */
const codes: Record<string, string> = { company: 'COMPANY', employee: 'EMPLOYEE', user: 'MANAGING_USER' }

function groupName(path: string, name: string): string {
  if (codes[path]) return `SEARCH.GROUP.${path.toUpperCase()}`
  // The type codes of the drug-safety edition lack the underscores of their texts.
  const [, words] = /^(?:pharma\/|(?=crawl-))(.+)/.exec(path) ?? []
  // The path pharma/literature-scan gives LITERATURE_SCAN.MULTIPLE_NAME. A path that starts with
  // crawl- keeps that prefix, because the lookahead consumes nothing. Other paths use the name of
  // the type.
  return `${words?.toUpperCase().replaceAll('-', '_') ?? name}.MULTIPLE_NAME`
}

/**
 * The text must be folded already, since only the names are folded here. A match may lie anywhere
 * in either name.
 */
const isNamed = (text: string) => (record: StoredRecord) =>
  [record.name, record.uniqueName].some((name) => typeof name === 'string' && fold(name).includes(text))

/** Parts of other records, such as the questions of a quiz, have no pages of their own. */
const isPart = (className: string) => !!entityRegistry.get(className)?.registry.accompanyingOfEntityClassName

/** Another view of the same records, such as the employees who are due for an examination. */
const isView = ({ className, keptIn }: RecordType) => !!keptIn && typeOf(keptIn).className === className

function search(records: Records, text: string) {
  // Types with a gather function are put together from records of other types, so searching them
  // would show the same record twice. A type without a list right is open to every user.
  const types = [...recordTypes.values()].filter(
    (type) =>
      !type.gather &&
      !isView(type) &&
      !isPart(type.className) &&
      (!type.rights.list || records.holds(type.rights.list)),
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
  routes(app, { store }) {
    app.post('/tulan/search-everywhere/query', async (c) => {
      const { text = '' } = await c.req.json<{ text?: string }>()
      const wanted = fold(text.trim())
      // An empty text is contained in every name and would match all named records.
      if (!wanted) return c.json([])
      const { records, user } = c.var
      // A user may belong to several tenants, whose modules are pooled. An owner that the store
      // doesn't find adds none.
      const modules = user.ownerIds.flatMap(
        (id) => store.get<Tenant>('managing-entity', id)?.activeModules.map(({ module }) => module._id) ?? [],
      )
      const has = (id: string) => modules.includes(id) && records.holds(`MODULE_${id}`)
      const categories = has('RCA_INSIGHT') ? findCategories(wanted, user.languageId) : []
      const standards = has('SUSTAINABILITY') ? findStandards(wanted, user.languageId) : []
      return c.json([...search(records, wanted), ...categories, ...standards])
    })
  },
})
