import type { Read } from '@/core/read/useRead'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** The account of somebody who represents one or more firms. */
export interface SubcontractorUser extends TulanRecord {
  ownerIds?: string[]
  account: { _class?: string; givenName?: string; surname?: string; email?: string; phone?: string }
  relatedContractorRefs?: EntityReference[]
}

/** The accounts of the firm whose page is shown. */
export interface FirmAccounts {
  /** Without the right to list users it has no `data`, but for accounts that were made here. */
  readonly users: Read<SubcontractorUser[]>
  /** Opens the form of an account, or of a new one of the firm. */
  edit(user?: SubcontractorUser): Promise<void>
}
