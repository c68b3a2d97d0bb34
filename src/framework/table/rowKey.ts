import { toRaw } from 'vue'
import { rowKey as keyWithoutId } from '@/ui/rowKey'

/** Empty for a row that has none. */
export const idOf = (row: object): string => (row as { _id?: string })._id ?? ''

/** What a row is known by, also after its list was read anew. */
export const rowKey = (row: object): string | number => idOf(row) || keyWithoutId(toRaw(row))
