/*
 * Holds two linked catalogues of sustainability standards and tells which records are classified
 * under their items. The text tables are parsed into items for a language, each placed in its
 * category. The reference lists, the header search and the sample seed all draw on that one
 * catalogue. The links between the two standards are parsed once at load, and their keys also
 * decide which ids the owner routes accept. Those routes pass the ids to `ownersOf`, which picks
 * the fitting records of the candidate types through `ownersByType`.
 */
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { fold } from '../../../src/ui/fold.ts'
import { defineArea, type SeedContext } from '../../areas.ts'
import type { Records } from '../../records/records.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { itemOf, itemsOf, rowsOf } from '../../seed/table.ts'
import { ownersByType } from './owners.ts'

/** Categories of the standards, and below some of them sub-categories: id | names | category. */
const groups = `
  GRI-300 | Çevresel konular | Environmental topics
  GRI-302 | Enerji | Energy | GRI-300
  GRI-303 | Su ve atık sular | Water and effluents | GRI-300
  GRI-305 | Emisyonlar | Emissions | GRI-300
  GRI-306 | Atık | Waste | GRI-300
  GRI-400 | Sosyal konular | Social topics
  GRI-403 | İş sağlığı ve güvenliği | Occupational health and safety | GRI-400
  PEOPLE | İnsan | People
  PLANET | Gezegen | Planet
  PROSPERITY | Refah | Prosperity`

/** Their items: id | names | category or sub-category | matching items of the other standard. */
const standards: Record<string, { class: string; items: string }> = {
  GRI: {
    class: 'GriSustainabilityStandard',
    items: `
      302-1 | Kuruluş içindeki enerji tüketimi | Energy consumption within the organisation | GRI-302 | SDG-7 SDG-13
      303-5 | Su tüketimi | Water consumption | GRI-303 | SDG-6
      305-1 | Doğrudan sera gazı emisyonları | Direct greenhouse gas emissions | GRI-305 | SDG-13
      306-3 | Oluşan atık | Waste generated | GRI-306 | SDG-12
      403-1 | İSG yönetim sistemi | Occupational health and safety management system | GRI-403 | SDG-8
      403-5 | Çalışanların İSG eğitimi | Worker training on health and safety | GRI-403 | SDG-4 SDG-8
      403-9 | İşe bağlı yaralanmalar | Work-related injuries | GRI-403 | SDG-3 SDG-8`,
  },
  SDG: {
    class: 'SdgSustainabilityStandard',
    items: `
      SDG-3 | Sağlık ve kaliteli yaşam | Good health and well-being | PEOPLE | 403-9
      SDG-4 | Nitelikli eğitim | Quality education | PEOPLE | 403-5
      SDG-6 | Temiz su ve sanitasyon | Clean water and sanitation | PLANET | 303-5
      SDG-7 | Erişilebilir ve temiz enerji | Affordable and clean energy | PROSPERITY | 302-1
      SDG-8 | İnsana yakışır iş ve ekonomik büyüme | Decent work and economic growth | PROSPERITY | 403-1 403-5 403-9
      SDG-12 | Sorumlu üretim ve tüketim | Responsible consumption and production | PLANET | 306-3
      SDG-13 | İklim eylemi | Climate action | PLANET | 302-1 305-1`,
  },
}

/**
 * A row without a fourth cell is a top category and maps to undefined: GRI-302 gives GRI-300,
 * while GRI-300 gives undefined. `placeOf` ends its recursion on that.
 */
const parents = new Map(rowsOf(groups).map(([id = '', , , parent]) => [id, parent]))

/** Where an item stands in its standard. */
function placeOf(groupId: string, language: string): Record<string, string> {
  const { _id, name } = itemOf(groups, language, groupId)
  const parent = parents.get(groupId)
  if (!parent) return { categoryId: _id, category: name }
  // The parent is resolved first and the sub-category added to it. GRI-302 in English gives
  // categoryId GRI-300 with "Environmental topics", then subcategoryId GRI-302 with "Energy". Both
  // tables stop at two levels; with a third, the innermost sub-category would overwrite the one
  // between.
  return { ...placeOf(parent, language), subcategoryId: _id, subCategory: name }
}

/**
 * Built anew on each call because the names depend on the language. The result is keyed by
 * standard, GRI and SDG. Only the first cell after the names is used here, as the group; the cell
 * of matching items is read by `matches`.
 */
const catalogue = (language: string) =>
  Object.fromEntries(
    Object.entries(standards).map(([standard, { class: name, items }]) => [
      standard,
      itemsOf(items, language, (_id, [group = '']) => ({
        _class: `com.halvestor.tulan.model.sustainability.${name}`,
        ...placeOf(group, language),
      })),
    ]),
  )
const allItems = (language: string) => Object.values(catalogue(language)).flat()

/**
 * Each link is written out in both tables, 302-1 naming SDG-7 and SDG-7 naming 302-1, and nothing
 * derives one side from the other, so a change to a link has to be made twice. The keys are the
 * ids of all items of both standards, which `ownersOf` relies on to recognise an id.
 */
const matches = new Map(
  Object.values(standards).flatMap(({ items }) =>
    rowsOf(items).map(([id, , , , others = '']) => [id, others.split(' ')] as const),
  ),
)

/** The items whose names or ids contain a folded text, as the search of the header shows them. */
export function findStandards(text: string, language: string) {
  // Only the item is folded here, so the caller must pass a text that is folded already. Id and
  // name are joined by a space, so either can match. An empty text matches every item.
  const entities = allItems(language)
    .filter(({ _id, name }) => fold(`${_id} ${name}`).includes(text))
    .map(({ _id, name }) => ({ _id, name }))
  const group = {
    _class: '.NamedSustainabilityStandartResult',
    name: 'SUSTAINABILITY.STANDARDS.MULTIPLE_NAME',
    entities,
  }
  // Without a hit the result has no group at all, rather than a group with no entities.
  return entities.length ? [group] : []
}

/**
 * A record that was never classified has no such field and counts as having no standards.
 */
const standardsOf = (record: StoredRecord) => (record.relatedStandardRefs ?? []) as { _id: string }[]

/** Types made for it are named also while none of their records is classified so. */
function ownersOf(ids: string[], records: Records): Record<string, StoredRecord[]> {
  records.demand('MODULE_SUSTAINABILITY')
  // One unknown id refuses the whole request. An empty list passes, since `every` holds for it,
  // and then no record matches.
  if (!ids.every((id) => matches.has(id))) throw notFound()
  // Types with a `gather` are left out of the candidates. A record fits as soon as one of its
  // standards is among the ids, so asking for 403-9 and SDG-8 together does not need a record to
  // have both.
  return ownersByType(
    records,
    [...recordTypes.values()].filter(({ gather }) => !gather),
    (record) => standardsOf(record).some(({ _id }) => ids.includes(_id)),
    ({ className }) =>
      entityRegistry.get(className)?.interfaces.includes('SustainabilityStandardRelatedEntity'),
  )
}

/** By type: the items, and one of how many records is classified under them. */
const sampleUses: Record<string, [ids: string[], every: number]> = {
  operation: [['403-9', 'SDG-8'], 2],
  'workplace-policy': [['403-1'], 4],
  incident: [['403-9'], 9],
  risk: [['403-9'], 21],
  'non-conformity': [['306-3', 'SDG-12'], 27],
}

function classifySamples({ store }: SeedContext): void {
  for (const [path, [ids, every]] of Object.entries(sampleUses)) {
    // The references are whole catalogue items with their category, not bare ids, and carry the
    // Turkish names whatever language a reader uses later. They stand in catalogue order, not in
    // the order of `ids`.
    const relatedStandardRefs = allItems('tr').filter(({ _id }) => ids.includes(_id))
    // Index 0 always fits, so a type with at least one record gets a classified one. For
    // incidents, with 9, these are the indexes 0, 9, 18 and so on.
    const chosen = store.all(path).filter((_, index) => index % every === 0)
    // For the other paths this is false, and spreading false adds no field.
    const domain = path === 'workplace-policy' && { domainContext: 'SUSTAINABILITY' }
    store.putAll(
      path,
      chosen.map((record) => ({ ...record, ...domain, relatedStandardRefs })),
    )
  }
}

/**
 * The seed reads records that are already in the store and adds to them, so it has to run after
 * the seeds that create them.
 */
export default defineArea({
  references: {
    'sustainability-categories-map': ({ language }) => catalogue(language),
    'matching-sustainability-standard': ({ language, rest: [id = ''] }) => {
      const wanted = matches.get(id)
      // An unknown id yields undefined instead of a list. For 403-9 the answer is SDG-3 and SDG-8,
      // in the language of the request.
      return wanted && allItems(language).filter(({ _id }) => wanted.includes(_id))
    },
  },
  seeds: {
    standards: { after: ['cooperation', 'incidents', 'operationRelations'], fill: classifySamples },
  },
  routes(app) {
    const path = '/tulan/sustainability/sustainability-standard-owners'
    app.get(`${path}/:id`, (c) => c.json(ownersOf([c.req.param('id')], c.var.records)))
    app.post(path, async (c) => {
      const ids = await c.req.json<string[]>()
      // The type given to `json` is not checked at run time. Without this test, a body such as a
      // plain string would fail inside `ownersOf`, where `every` is called on it.
      if (!Array.isArray(ids)) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(ownersOf(ids, c.var.records))
    })
  },
})
