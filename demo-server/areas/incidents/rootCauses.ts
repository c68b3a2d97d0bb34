/*
 * Turns outlines of sample causes into stored root cause analyses, and lets analyses be filtered
 * and categories be searched. An outline passes through leavesOf, which makes a flat list of
 * linked leaves, and addAnalysis stores it and marks the owning record. The seed step runs after
 * the incidents: it analyses completed findings and near misses, refreshes the owner references of
 * incident analyses, and finally links actions to critical causes. Filters read the same content
 * and use the category trees from causeList.
 */
import { fold } from '../../../src/ui/fold.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { namedRecordId } from '../../records/recordIds.ts'
import type { StoredRecord } from '../../records/store.ts'
import { day } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { itemOf, rowsOf } from '../../seed/table.ts'
import { analysisMethods, type Cause, causeList, causeLists } from './references.ts'
import { type SampleAnalysis, whyAnalyses } from './sampleCauses.ts'

const model = 'com.halvestor.tulan.model.rootcause'

/**
 * Leaves are stored flat; parentLeafId links them. The index is the readable number such as '2.1',
 * and depth lists the ids from the first level below the top down to the leaf itself, so a top
 * leaf has an empty depth.
 */
interface Leaf {
  _id: string
  name: string
  index: string
  depth: string[]
  criticalFactor: boolean
  parentLeafId?: string
  categoryItemRef?: { _id: string }
}

const contentOf = ({ content }: StoredRecord) =>
  (content ?? {}) as { items?: Leaf[]; categoryListRef?: Reference | null }

/**
 * Builds the leaves in outline order, which the search for parents relies on. Without a list the
 * map is empty, and no leaf gets a category.
 */
function leavesOf(site: Site, owner: StoredRecord, { causes, list }: SampleAnalysis): Leaf[] {
  const categories = list ? causeList(list, site.language)!.itemsMap : {}
  const leaves: Leaf[] = []
  for (const [text = '', category = '', mark] of rowsOf(causes)) {
    // The position of the first character that is not a dash equals the number of dashes: '--
    // text' gives 2.
    const level = text.search(/[^-]/)
    // The parent is the latest leaf one level up, since the length of depth equals the level. A
    // top row looks for length -1 and finds none. Outlines should go down one dash at a time, or a
    // row may end up at the top or under an earlier branch.
    const parent = leaves.findLast(({ depth }) => depth.length === level - 1)
    // Counts the siblings so far: the second child of leaf 3 gets place 2 and index '3.2'.
    const place = leaves.filter(({ parentLeafId }) => parentLeafId === parent?._id).length + 1
    // Owner and position together form the name behind the id, so the leaves of different owners
    // stay apart.
    const _id = namedRecordId(`cause ${owner._id} ${leaves.length}`)
    const leaf = {
      _id,
      _class: `${model}.RootCauseLeaf`,
      name: text.slice(level).trim(),
      parentLeafId: parent?._id,
      index: parent ? `${parent.index}.${place}` : String(place),
      depth: parent ? [...parent.depth, _id] : [],
      criticalFactor: mark === '!',
      categoryItemRef: categories[category] && { _id: category, name: categories[category].name },
      createdByRef: { ...site.safety, type: 'com.halvestor.tulan.model.ManagingUser' },
    }
    leaves.push(leaf)
  }
  return leaves
}

/** Gives a sample record its analysis. */
export function addAnalysis(
  samples: Samples,
  site: Site,
  [path, owner]: [string, StoredRecord],
  sample: SampleAnalysis,
): void {
  const { method, list, view } = sample
  // The analysis is dated five days after its owner, but not later than now, which matters for
  // recent records.
  const analysis = samples.of('root-cause', site, {
    rootCauseAnalysisOwnerEntityRef: { ...refTo(path, owner), uniqueName: owner.uniqueName },
    creationDate: Math.min(Number(owner.creationDate) + 5 * day, Date.now()),
    content: {
      methodDefinitionRef: {
        ...itemOf(analysisMethods, site.language, method),
        type: `${model}.RootCauseMethodDefinition`,
      },
      methodInfo: {
        hierarchyType: 'Tree',
        categoryType: list ? 'WithCategory' : 'WithoutCategory',
        criticalFactorType: 'WithCriticalFactor',
        defaultVisualization: view,
      },
      categoryListRef: list && {
        ...itemOf(causeLists, site.language, list),
        type: `${model}.category.RootCauseCategoryList`,
      },
      items: leavesOf(site, owner, sample),
    },
  })
  // Changes the owner object that was passed in and does not store it; the caller has to do that.
  owner.rootCauseIsRequired = true
  owner.rootCauseAnalysisRef = refTo('root-cause', analysis)
}

/** The categories of all lists whose names contain a folded text, as the search of the header shows them. */
export function findCategories(text: string, language: string) {
  // The text must arrive already folded, because only the names are folded here. Without a hit the
  // result is an empty list and not an empty group.
  const entities = rowsOf(causeLists)
    .flatMap(([id]) => Object.values(causeList(id!, language)!.itemsMap))
    .filter(({ name }) => fold(name).includes(text))
    .map(({ _id, name }) => ({ _id, name }))
  const group = { _class: '.NamedRootCauseCategoryItemResult', name: 'ROOT_CAUSE.CATEGORY_SELECT', entities }
  return entities.length ? [group] : []
}

const idsOf = (wanted: unknown) => [wanted].flat() as string[]
/**
 * The category itself comes first, then its descendants: PROCEDURE gives PROCEDURE,
 * PROCEDURE_MISSING and PROCEDURE_IGNORED.
 */
const branchOf = ({ _id, children }: Cause): string[] => [_id, ...children.flatMap(branchOf)]

/** A category also stands for those below it. */
function hasCauseIn(wanted: unknown, analysis: StoredRecord): boolean {
  const { items = [], categoryListRef } = contentOf(analysis)
  // Only ids are compared, so the language makes no difference here. An analysis without a list
  // has no known categories.
  const known = causeList(categoryListRef?._id ?? '', 'en')?.itemsMap ?? {}
  // Ids outside the list of this analysis are kept as they are. Object.hasOwn keeps inherited
  // names such as 'constructor' from passing for categories.
  const ids = idsOf(wanted).flatMap((id) => (Object.hasOwn(known, id) ? branchOf(known[id]!) : id))
  return items.some(({ categoryItemRef }) => categoryItemRef && ids.includes(categoryItemRef._id))
}

export default defineArea({
  filters: {
    'root-cause': {
      rootCauseOwnerEntityIds: (wanted, { rootCauseAnalysisOwnerEntityRef: owner }) =>
        idsOf(wanted).includes((owner as Reference | undefined)?._id ?? ''),
      leafIdsIn: (wanted, analysis) =>
        !!contentOf(analysis).items?.some(({ _id }) => idsOf(wanted).includes(_id)),
      rootCauseCategoryIds: hasCauseIn,
      rootCauseCategoryListIds: (wanted, analysis) =>
        idsOf(wanted).includes(contentOf(analysis).categoryListRef?._id ?? ''),
    },
  },
  seeds: {
    rootCauses: {
      after: ['incidents'],
      fill({ samples, sites, store }) {
        for (const site of sites)
          for (const path of ['non-conformity', 'near-miss']) {
            const closed = samples.ofSite(path, site).findLast(({ state }) => state === 'Completed')
            if (!closed) continue
            // A copy, because addAnalysis writes to its owner; the put below then saves the copy
            // with its link to the analysis.
            const owner = { ...closed }
            addAnalysis(samples, site, [path, owner], whyAnalyses[site.language])
            store.put(path, owner)
          }

        // Incidents got their reference numbers only after their analyses were made.
        for (const incident of store.all('incident')) {
          const { _id = '' } = (incident.rootCauseAnalysisRef ?? {}) as Partial<Reference>
          const analysis = store.get('root-cause', _id)
          const owner = { ...refTo('incident', incident), uniqueName: incident.uniqueName }
          if (analysis) store.put('root-cause', { ...analysis, rootCauseAnalysisOwnerEntityRef: owner })
        }

        // The action that followed an accident answers its first critical cause.
        const actions = store.all('preventive')
        for (const analysis of store.all('root-cause')) {
          const owner = analysis.rootCauseAnalysisOwnerEntityRef as Reference
          const stemmers = (one: StoredRecord) => (one.stemmingEntityRefs ?? []) as Reference[]
          // The first action that names the owner among its origins is taken; without one, or
          // without a critical cause, the analysis is passed over.
          const action = actions.find((one) => stemmers(one).some(({ _id }) => _id === owner._id))
          const cause = contentOf(analysis).items?.find(({ criticalFactor }) => criticalFactor)
          if (!action || !cause) continue
          const links = [
            { type: `${model}.RootCauseLeaf`, _id: cause._id, name: cause.name },
            { ...refTo('root-cause', analysis), uniqueName: analysis.uniqueName },
          ]
          // Existing origins stay in front, so the action can still be traced to the record it
          // came from.
          store.put('preventive', { ...action, stemmingEntityRefs: [...stemmers(action), ...links] })
        }
      },
    },
  },
})
