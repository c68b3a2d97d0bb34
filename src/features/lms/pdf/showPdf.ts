import { openDialog } from '@/ui/dialogs/dialogs'
import PdfDialog from './PdfDialog.vue'

export interface ShownPdf {
  /** An address that the signed-in user may read. */
  source: string
  title: string
}

/** Settles once the user has closed it. */
export const showPdf = async (pdf: ShownPdf): Promise<void> => openDialog(PdfDialog, { ...pdf })
