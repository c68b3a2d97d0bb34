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
  // How the list's report or sheet is drawn.
  'withPhoto',
  'comparisonNeeded',
  'companyContainers',
  'companyContainerClassToUseForComparison',
  'reportsToFilter',
  'listHidden',
])

export class UnknownWord extends Refusal {
  constructor(word: string, path: string) {
    super(400, 'UNKNOWN_QUERY_WORD', [word, path])
  }
}

/** What queries have said that their records don't know. Every browser test fails on an entry. */
export const unknownWords: string[] = []

/**
 * Ignored, a word would find everybody's records: one that no type has is refused. One of other types only ends up
 * in the list, so that whoever tries the client isn't stopped by a missing declaration.
 */
export function demandKnownWords(path: string, query: object): void {
  const own = areas.queryWords(path)
  for (const [word, wanted] of Object.entries(query)) {
    if (wanted === undefined || common.has(word) || own.has(word)) continue
    unknownWords.push(`No query of "${path}" knows the word "${word}"`)
    if (!areas.isQueryWord(word)) throw new UnknownWord(word, path)
  }
}
