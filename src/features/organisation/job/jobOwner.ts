import type { EntityReference, TulanRecord } from '@/core/records/types'

/** Also the segment of the paths under which jobs are made, and the address of the records. */
export type OwnerKind = 'company' | 'department' | 'zone'

/** A company, a department or a zone. */
export type JobOwner = TulanRecord | (EntityReference & Pick<TulanRecord, 'companyRef'>)

/** Takes class names and type codes alike. */
export function ownerKindOf(type = ''): OwnerKind {
  const name = type.toLowerCase()
  if (name.includes('zone')) return 'zone'
  return name.includes('department') ? 'department' : 'company'
}

export const ownerKindLabels: Record<OwnerKind, string> = {
  company: 'COMPANY.NAME',
  department: 'DEPARTMENT.NAME',
  zone: 'ZONE.NAME',
}
