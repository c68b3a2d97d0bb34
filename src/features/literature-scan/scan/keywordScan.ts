import { openDialog } from '@/ui/dialogs/dialogs'
import KeywordScanPopup from './KeywordScanPopup.vue'
import type { KeywordScanTarget } from './startScan'

/** Shows the earlier keyword scans and starts a new one, whose session then opens. */
export const openKeywordScan = async (target: KeywordScanTarget): Promise<void> =>
  openDialog(KeywordScanPopup, { target })
