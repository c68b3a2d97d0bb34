import { documentAddress } from '@/core/documentViewer'
import { rest } from '@/core/http/myrest'
import type { StoredDocument } from '@/framework/documents/documents'
import { sendReport } from '@/framework/documents/print/reportMail'
import { attempt } from '@/ui/attempt'

async function readFile({ _id, name = '', mimeType, extension }: StoredDocument): Promise<File> {
  const segments = ['resource', 'binary-resource', _id]
  const content = await rest<Blob>({ method: 'GET', root: 'tulan', segments, responseType: 'blob' })
  const ending = extension && !name.toLowerCase().endsWith(`.${extension}`) ? `.${extension}` : ''
  return new File([content], name + ending, { type: mimeType })
}

/** Hands a document to another app of the phone; where the browser can't do that, it goes by e-mail. */
export const shareDocument = (document: StoredDocument): void =>
  void attempt(async () => {
    const files = 'canShare' in navigator ? [await readFile(document)] : []
    if (!files.length || !navigator.canShare({ files }))
      return sendReport({ report: documentAddress({ document: document._id! }) })
    // Rejects when the user gives it up.
    await navigator.share({ files, title: document.name }).catch(() => {})
  })
