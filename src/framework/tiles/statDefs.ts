import type { StatDef } from '@/catalog/tiles/statDef'

export type * from '@/catalog/tiles/statDef'

/** The tiles that features add when the page starts; `statService` puts those of the catalogue before them. */
export const statDefs: StatDef[] = []
