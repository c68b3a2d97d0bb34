import { toRaw } from 'vue'

/** What a row is known by, also after its list was read anew. */
export const rowKey = (row: object): unknown => (row as { _id?: string })._id ?? toRaw(row)
