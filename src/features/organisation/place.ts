import type { EntityReference, TulanRecord } from '@/core/records/types'

/** A company or a part of one, as a record or as a reference to it. */
export type Place = EntityReference | TulanRecord | null
