import { baseStats } from '@/catalog/tiles'
import type { StatDef } from '@/catalog/tiles/statDef'

export type * from '@/catalog/tiles/statDef'

/** The tiles of all pages; features add theirs when the page starts. */
export const statDefs: StatDef[] = [...baseStats]
