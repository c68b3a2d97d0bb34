import { createReference } from '@/core/records/references'
import type { EntityReference } from '@/core/records/types'
import { t } from '@/ui/translate'
import { type MetricSpec, metricName } from './metric'
import { isCalculated, metricCategory } from './metricSpecs'

/** A metric as it is offered and chosen: its reference or the specification itself, with what is shown of it. */
export interface SpecItem extends Partial<Omit<MetricSpec, '_id'>>, EntityReference {
  name: string
  displayName?: string
  icon?: string
  group?: string
  /** Names of its categories. */
  categories?: string[]
}

/** Stands for all metrics in it. */
export interface CategoryItem {
  _id: string
  name: string
  displayName: string
  isCategory: true
  icon: string
  group: string
  metricSpecs: SpecItem[]
  inputtedMetricSpecs: SpecItem[]
  dependentMetricSpecs: SpecItem[]
}

export const isCategory = (item: SpecItem | CategoryItem): item is CategoryItem => 'isCategory' in item

/** What is shown of a metric wherever it comes from. */
export const shownSpec = <Item extends SpecItem>(item: Item): Item => ({
  ...item,
  icon: 'fa-tachometer',
  group: t('METRIC.SELECT.METRICSPECS'),
  displayName: metricName(item),
})

function newCategory(_id: string): CategoryItem {
  const name = metricCategory(_id)
  return {
    _id,
    name,
    displayName: name,
    isCategory: true,
    icon: 'fa-layer-group',
    group: t('METRIC.SELECT.CATEGORIES'),
    metricSpecs: [],
    inputtedMetricSpecs: [],
    dependentMetricSpecs: [],
  }
}

/** What the chooser offers: the categories, then the metrics. */
export function specItems(
  specs: readonly MetricSpec[],
  { asRecords = false } = {},
): (CategoryItem | SpecItem)[] {
  const categories = new Map<string, CategoryItem>()
  const items = specs.map((spec) => {
    const { categoryIds = [] } = spec
    const item: SpecItem = {
      ...shownSpec(asRecords ? spec : { ...createReference(spec), name: spec.name }),
      categories: categoryIds.map(metricCategory),
    }
    for (const id of categoryIds) {
      const category = categories.get(id) ?? newCategory(id)
      categories.set(id, category)
      category.metricSpecs.push(item)
      category[isCalculated(spec) ? 'dependentMetricSpecs' : 'inputtedMetricSpecs'].push(item)
    }
    return item
  })
  const inOrder = <Item extends { displayName?: string }>(list: Item[]) =>
    list.toSorted((one, other) => one.displayName!.localeCompare(other.displayName!))
  return [...inOrder([...categories.values()]), ...inOrder(items)]
}

/** Adds those that aren't chosen yet. */
export function withSpecs(chosen: readonly SpecItem[], added: readonly SpecItem[]): SpecItem[] {
  const ids = new Set(chosen.map(({ _id }) => _id))
  return [...chosen, ...added.filter(({ _id }) => !ids.has(_id))]
}
