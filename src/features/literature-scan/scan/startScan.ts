import { rest } from '@/core/http/myrest'
import type { EntityQuery, TulanRecord } from '@/core/records/types'
import type { LiteratureScanSession } from '../scanSession/scanSession'

/** Whose keywords are looked for: those of a drug, or of all drugs of a company. */
export interface KeywordScanTarget {
  context: 'drug' | 'company'
  entity: TulanRecord & { scanFromDate?: number }
}

/** The earlier scans that the dialog lists. */
export const scanLogQuery = ({ context, entity }: KeywordScanTarget): EntityQuery => ({
  ...(context === 'drug' ? { drugIds: [entity._id] } : { companyIds: [entity._id!] }),
  pageSize: context === 'drug' ? 20 : 50,
  currentPage: 1,
  notPaged: false,
})

/**
 * Has the server look for the keywords in the articles. The caller has asked the user.
 * It is a GET that acts, so it is never answered from the cache.
 */
export const startScan = (context: KeywordScanTarget['context'], id = ''): Promise<LiteratureScanSession> =>
  rest({
    method: 'GET',
    root: 'tulan',
    segments: ['pharma', 'literature-scan', 'scan', context, id],
    cacheable: false,
    confirmation: '',
  })
