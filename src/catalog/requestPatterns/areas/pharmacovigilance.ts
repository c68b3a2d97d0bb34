import type { RequestPatterns } from '../requestPattern'

export const pharmacovigilance: RequestPatterns = {
  clearReport: {
    request: 'DELETE:/tulan/pharma/literature-scan-report/clear/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteAdverse: {
    request: 'DELETE:/tulan/pharma/adverse-reaction/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteCrawlContainer: {
    request: 'DELETE:/tulan/crawl-container/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteCrawlResult: {
    request: 'DELETE:/tulan/crawl-result/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteLastCrawlResults: {
    request: 'DELETE:/tulan/crawl-result/action/delete/last-resource-results/<id>',
    toast: true,
    analytics: true,
  },
  deleteCrawlSession: {
    request: 'DELETE:/tulan/crawl-result/action/reset/session/<id>',
    toast: true,
    analytics: true,
  },
  deleteDrug: { request: 'DELETE:/tulan/pharma/drug/<id>', toast: true, overlay: true, analytics: true },
  deleteLiteratureScan: {
    request: 'DELETE:/tulan/pharma/literature-scan/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteLiteratureScanReport: {
    request: 'DELETE:/tulan/pharma/literature-scan-report/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteLiteratureScanSession: {
    request: 'DELETE:/tulan/pharma/literature-scan-session/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deletePeriodic: {
    request: 'DELETE:/tulan/pharma/periodic-report/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deletePharmaPatient: {
    request: 'DELETE:/tulan/pharma/patient/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deletePharmaPrescription: {
    request: 'DELETE:/tulan/pharma/prescription/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  listAdverseReactions: { request: 'GET|POST:/tulan/pharma/adverse-reaction/query', overlay: true },
  listDrugs: { request: 'GET|POST:/tulan/pharma/drug/query', overlay: true },
  listLiteratureScans: { request: 'GET|POST:/tulan/pharma/literature-scan/query', overlay: true },
  listPeriodicReports: { request: 'GET|POST:/tulan/pharma/periodic-report/query', overlay: true },
  listPharmaPrescriptions: { request: 'GET|POST:/tulan/pharma/prescription/query/<any>', overlay: true },
  listSystemMainFiles: { request: 'GET|POST:/tulan/pharma/system-main-file/query', overlay: true },
  markCrawlResourceResultsAsInitial: {
    request: 'GET:/tulan/crawl-result/action/reset/mark-resource-results-as-initial/<id>',
    toast: true,
    analytics: true,
  },
  markCrawlResourceResultsAsNotInitial: {
    request: 'GET:/tulan/crawl-result/action/reset/mark-resource-results-as-not-initial/<id>',
    toast: true,
    analytics: true,
  },
  markCrawlSessionAsInitial: {
    request: 'GET:/tulan/crawl-result/action/reset/mark-session-as-initial/<id>',
    toast: true,
    analytics: true,
  },
  markLastCrawlResultsAsInitial: {
    request: [
      'GET:/tulan/crawl-result/action/reset/mark-last-resource-results-as-initial/<id>',
      'GET:/tulan/crawl-result/action/reset/mark-session-resource-results-as-initial/<id>/<word>',
    ],
    toast: true,
    analytics: true,
  },
  markLastCrawlResultsAsNotInitial: {
    request: [
      'GET:/tulan/crawl-result/action/reset/mark-last-resource-results-as-not-initial/<id>',
      'GET:/tulan/crawl-result/action/reset/mark-session-resource-results-as-not-initial/<id>/<word>',
    ],
    toast: true,
    analytics: true,
  },
  markResultAsInitial: {
    request: 'GET:/tulan/crawl-result/action/reset/mark-result-as-initial/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  resetCrawlResourceIndex: {
    request: 'DELETE:/tulan/crawl-result/action/reset/resource/<id>',
    toast: true,
    analytics: true,
  },
  resetScanDrugLog: {
    request: 'GET:/tulan/pharma/literature-scan/reset-log/drug/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  resetScanDrugLogWithDate: {
    request: 'POST:/tulan/pharma/literature-scan/reset-log/drug/date/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  saveSystemMainFile: { request: 'POST|PUT:/tulan/pharma/system-main-file', overlay: true },
  scanDrug: {
    request: 'GET:/tulan/pharma/literature-scan/scan/drug/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  startCrawl: { request: 'GET:/tulan/crawl-result/action/crawl/<id>', toast: true, analytics: true },
  updateAllLiteratureResultItems: {
    request: 'POST:/tulan/pharma/literature-scan/update-all-resultitems/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
}
