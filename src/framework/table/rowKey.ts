import { toRaw } from 'vue'
import { rowKey as keyWithoutId } from '@/ui/rowKey'

/** What a row is known by, also after its list was read anew. */
export const rowKey = (row: object): string | number =>
  (row as { _id?: string })._id ?? keyWithoutId(toRaw(row))
