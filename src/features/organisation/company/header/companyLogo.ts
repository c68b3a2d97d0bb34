import { entityService } from '@/core/records/entityService'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import { documentsAddress, type ResourcesQuery, type StoredDocument } from '@/framework/documents/documents'

/** A company, or the tenant itself. */
export interface LogoOwner extends TulanRecord {
  logo?: StoredDocument
}

export const companyLogoQuery = ({ _id }: TulanRecord): ResourcesQuery => ({
  companyIds: [_id!],
  resourceCategoryIds: ['RC12'],
})

/** Newest first. A logo gets its date when it is chosen: one that was only uploaded has 0. */
export const inOrder = (logos: readonly StoredDocument[]): StoredDocument[] =>
  logos.toSorted((one, other) => (other.documentDate ?? 0) - (one.documentDate ?? 0))

export const currentLogo = (logos: readonly StoredDocument[]): StoredDocument | undefined =>
  inOrder(logos).find(({ documentDate }) => documentDate !== 0)

/** The logo is no part of the record: what is not enumerable is not saved with it. */
export function setLogo(owner: LogoOwner, value: StoredDocument | undefined): void {
  Object.defineProperty(owner, 'logo', { value, writable: true, configurable: true })
}

export const readLogos = (query: ResourcesQuery): Promise<StoredDocument[]> =>
  entityService.queryList(documentsAddress, query as EntityQuery)
