import { showMedia } from '@/ui/dialogs/dialogs'
import { clientConfig } from './config'

export interface ViewedDocument {
  /** A stored document's id, or a data address. */
  document: string
  /** Set where the document belongs to a page opened by a token. */
  tokenId?: string
  title?: string
  video?: boolean
  mimeType?: string
}

type ResourceLoader = (address: string) => Promise<string>
let loadResource: ResourceLoader = async (address) => address

/** For web views that can't show a server address themselves: answers with a source that they can. */
export function registerResourceLoader(loader: ResourceLoader): void {
  loadResource = loader
}

const isData = (document: string): boolean => document.startsWith('data:')

export function documentAddress({ document, tokenId }: ViewedDocument): string {
  if (isData(document)) return document
  const id = encodeURIComponent(document)
  const path = tokenId
    ? `tokened-content/${encodeURIComponent(tokenId)}/managed-resource/data/${id}`
    : `resource/binary-resource/${id}`
  return `${clientConfig.restBaseUrl}/tulan/${path}`
}

export const isVideo = ({ document, video, mimeType = '' }: ViewedDocument): boolean =>
  Boolean(video) || /^(data:)?video\//.test(document) || mimeType.startsWith('video/')

/** Shows a stored image or video above the page. */
export async function showDocument(viewed: ViewedDocument): Promise<void> {
  const address = documentAddress(viewed)
  const source = isData(viewed.document) ? address : await loadResource(address)
  await showMedia({ source, title: viewed.title, video: isVideo(viewed) })
}
