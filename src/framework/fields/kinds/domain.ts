import type { Definitions, FieldType } from '../fieldKinds'
import type { Entry } from '../picker/entries'
import { showReferences } from '../showReferences'

/**
 * Kinds whose features aren't built yet: they only show what was chosen. A feature moves its kind from here
 * to the `fieldKinds` of its module.
 */
export interface DomainKinds {
  companyContainerSelect: FieldType<Entry[]>
}

export const domainKinds: Definitions<DomainKinds> = {
  companyContainerSelect: { show: showReferences },
}
