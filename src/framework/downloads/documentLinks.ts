import type { ActionData } from '@/framework/renderers/cellActions'
import { downloadService } from './downloadService'

/** Handles a click on a link to a stored document. */
export async function viewLinkedDocument({ docData, isExternal, ...file }: ActionData): Promise<void> {
  if (docData)
    await downloadService.viewDocument({ ...file, document: docData, isBase64: isExternal === 'true' })
}
