import type { NamedEntry } from '@/framework/fields/picker/entries'
import type { HierarchicalRecord } from '../hierarchy/hierarchyTree'

export interface Zone extends HierarchicalRecord {
  description?: string
  /** A part of the site, or something within such a part. */
  zoneType?: 'AREA' | 'UNIT'
  tags?: NamedEntry[]
}

export const zoneClass = 'com.halvestor.tulan.model.company.Zone'

/** Units of the same name may be in different areas. */
export function isSameZone({ name, parentRef }: Zone, other: Zone): boolean {
  if (name !== other.name) return false
  return parentRef?.name ? parentRef.name === other.parentRef?.name : !parentRef && !other.parentRef
}
