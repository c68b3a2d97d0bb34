import type { Definitions, FieldType } from '../fieldKinds'
import { type Entry, titleOf } from '../picker/entries'

/**
 * Kinds whose features aren't built yet: they only show what was chosen. A feature moves its kind from here
 * to the `fieldKinds` of its module.
 */
export interface DomainKinds {
  sustainabilityCategory: FieldType<Entry[], { entity?: object }>
}

const names = {
  show: (entries: Entry | Entry[]) =>
    [entries]
      .flat()
      .map((entry) => titleOf(entry))
      .join('\n'),
}

export const domainKinds: Definitions<DomainKinds> = {
  sustainabilityCategory: names,
}
