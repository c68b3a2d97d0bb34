import { areas } from '../areas.ts'
import { Refusal } from '../refusal.ts'

/** Words that a query of every record type understands. */
const common = new Set([
  'ids',
  'classes',
  'nameLike',
  'ownerIds',
  'companyIds',
  'departmentIds',
  'zoneIds',
  'locationIds',
  'createdByActorIds',
  'creationDateFrom',
  'creationDateTo',
  'dueDateStartDate',
  'dueDateEndDate',
  'stemmingEntityRefIds',
  'withOriginalId',
  'includeArchiveds',
  'onlyArchiveds',
  'includeTemporaries',
  'fields',
  'excludedFields',
  'sort',
  'pageSize',
  'currentPage',
  'notPaged',
  // How the list's report is drawn.
  'comparisonNeeded',
  'companyContainers',
  'companyContainerClassToUseForComparison',
  'reportsToFilter',
  'listHidden',
])

/** Ignored, the word would have found everybody's records. */
export class UnknownWord extends Refusal {
  constructor(word: string, path: string) {
    super(400, 'UNKNOWN_QUERY_WORD', [word, path])
    this.message = `No query of "${path}" knows the word "${word}"`
  }
}

/** Refuses a query with a word that neither every type nor this one has. */
export function demandKnownWords(path: string, query: object): void {
  const own = areas.queryWords(path)
  for (const [word, wanted] of Object.entries(query))
    if (wanted !== undefined && !common.has(word) && !own.has(word)) throw new UnknownWord(word, path)
}
