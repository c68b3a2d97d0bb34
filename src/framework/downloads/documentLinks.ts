import { onCellAction } from '@/framework/renderers/cellActions'

/** Makes the links to stored documents work. */
export function openDocumentsOnClick(): void {
  onCellAction('view-document', async ({ docData, isExternal, ...file }) => {
    const { downloadService } = await import('./downloadService')
    if (docData)
      await downloadService.viewDocument({ ...file, document: docData, isBase64: isExternal === 'true' })
  })
}
