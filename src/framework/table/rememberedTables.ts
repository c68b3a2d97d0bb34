/** How tables were left, by their keys; kept as long as the page. */
export const rememberedTables = new Map<string, TableState>()

export interface TableState {
  page: number
  searched: string
  sortBy: SortItem[]
}

/** The key is a column's place among the table's columns. */
export interface SortItem {
  key: string
  order: 'asc' | 'desc'
}
