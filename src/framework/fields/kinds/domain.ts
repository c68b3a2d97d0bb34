import type { Definitions, FieldType } from '../fieldKinds'
import { showNumber } from '../inputs/numbers'
import { type Entry, titleOf } from '../picker/entries'
import { showReferences } from '../showReferences'

/**
 * Kinds whose features aren't built yet: they only show what was chosen. A feature moves its kind from here
 * to the `fieldKinds` of its module.
 */
export interface DomainKinds {
  metric: FieldType<number>
  metricSpecChooseMultiple: FieldType<Entry[]>
  companyContainerSelect: FieldType<Entry[]>
  sustainabilityCategory: FieldType<Entry[], { entity?: object }>
}

const records = { show: showReferences }
const names = {
  show: (entries: Entry | Entry[]) =>
    [entries]
      .flat()
      .map((entry) => titleOf(entry))
      .join('\n'),
}

export const domainKinds: Definitions<DomainKinds> = {
  metric: { show: showNumber },
  metricSpecChooseMultiple: names,
  companyContainerSelect: records,
  sustainabilityCategory: names,
}
