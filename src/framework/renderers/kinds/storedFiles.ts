import { clientConfig } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import { documentAddress } from '@/core/documentViewer'
import { html, type Html } from '@/ui/html'
import { t } from '@/ui/translate'
import { actionLink, emptyCell, shortened } from '../markup'
import type { Cell, RendererKind } from '../rendererKind'

/** A document record, as far as it is known. */
export interface StoredFile {
  _id?: string
  name?: string
  extension?: string
  mimeType?: string
  /** Set where the document belongs to a page opened by a token. */
  tokenId?: string
  image?: boolean
  video?: unknown
  /** In Base64, like `data`. */
  thumbnail?: string
  data?: string
  /** The text of a note. */
  content?: string
}

type FileValue = string | StoredFile | readonly (string | StoredFile)[] | null | undefined
type ShownFile = StoredFile & { _id: string; name: string }

const typeIcons: Record<string, string> = {
  xls: 'fa-file-excel',
  xlsx: 'fa-file-excel',
  pdf: 'fa-file-pdf',
  doc: 'fa-file-word',
  docx: 'fa-file-word',
  ppt: 'fa-file-powerpoint',
  pptx: 'fa-file-powerpoint',
  zip: 'fa-file-archive',
  rar: 'fa-file-archive',
  '7zip': 'fa-file-archive',
  gzip: 'fa-file-archive',
  png: 'fa-file-image',
  jpg: 'fa-file-image',
  jpeg: 'fa-file-image',
  gif: 'fa-file-image',
  webp: 'fa-file-image',
  bmp: 'fa-file-image',
}
const videoExtensions = new Set(['mp4', 'webm', 'ogg', 'mov', 'avi', 'mkv', 'flv', 'wmv', '3gp'])
const longestContent = 50

function extensionOf({ extension, name }: StoredFile): string {
  if (extension) return extension.toLowerCase()
  const ending = name?.match(/\.([a-z\d]{2,5})$/i)?.[1] ?? ''
  return /\D/.test(ending) ? ending.toLowerCase() : ''
}

const isVideo = ({ video, mimeType, extension = '' }: StoredFile): boolean =>
  Boolean(video) || Boolean(mimeType?.startsWith('video/')) || videoExtensions.has(extension)

const isPhoneApp = () => 'deviceBridge' in window

const dataAddress = (data: string, mimeType: string) => `data:${mimeType};base64,${data}`

/** The name with a sign of what it is, which names don't always tell. */
const named = (name: string, icon = 'fa-file'): Html =>
  html`<i class="far ${icon} quiet" aria-hidden="true"></i> ${name}`

function picture({ _id, name, thumbnail, mimeType = '' }: ShownFile, isLazy?: boolean): Html {
  const imageType = mimeType.startsWith('image/') ? mimeType : 'image/png'
  const path = `tulan/resource/binary-resource/thumbnail/${encodeURIComponent(_id)}`
  const address = thumbnail ? dataAddress(thumbnail, imageType) : `${clientConfig.restBaseUrl}/${path}`
  // The web view there can't read what the server protects.
  const isFetched = !thumbnail && isPhoneApp() && deviceDetectorService.isIos
  const source = isFetched ? html`ngp-src="${address}"` : html`src="${address}"`
  return html`<img class="cell-thumbnail" ${source} alt="${name}" ${isLazy && html` loading="lazy"`} />`
}

/** Opens an image or a video above the page. */
function mediaLink(file: ShownFile, content: Html, usualType: string): Html {
  const { _id, data, tokenId, mimeType } = file
  const param = data ? dataAddress(data, mimeType ?? usualType) : _id
  const video = usualType.startsWith('video') && { 'is-video': 'true', 'mime-type': mimeType }
  return actionLink('show-document-modal', { param, 'token-id': tokenId, ...video }, content)
}

/** Opens a document in the way of the device. */
function viewLink(
  { _id, name, tokenId, extension, mimeType }: ShownFile,
  content: Html,
  data?: string,
): Html {
  const source = data ? { 'doc-data': data, 'is-external': 'true' } : { 'doc-data': _id, 'token-id': tokenId }
  return actionLink(
    'view-document',
    { ...source, 'file-name': name, extension, 'mime-type': mimeType },
    content,
  )
}

function fileLink(file: ShownFile, content: Html): Html {
  const { _id, tokenId, extension, mimeType = 'application/pdf', data } = file
  if (extension === 'pdf') return viewLink({ ...file, mimeType }, content, data)
  if (isPhoneApp()) return viewLink(file, content)
  const address = documentAddress({ document: _id, tokenId })
  // Texts and the like are shown by the browser, which would leave the page for them.
  return html`<a href="${address}" target="_blank" rel="noopener">${content}</a>`
}

/** A note has a text and no name. */
function contentOf({ content }: StoredFile): Cell {
  if (!content) return t('FORMS.UNKNOWN')
  if (content.length <= longestContent) return content
  return html`<abbr title="${content}">${shortened(content, longestContent)}</abbr>`
}

/** The row is the file's record, unless the value itself tells of another one. */
function recordOf(value: FileValue, row: StoredFile): StoredFile {
  const file = [value].flat()[0]
  if (!file || typeof file === 'string') return { ...row, _id: file || undefined }
  return file.name && file._id !== row._id ? file : { ...row, _id: file._id }
}

export interface FileOptions {
  /** Pictures are read when they come into view. */
  lazy?: boolean
  /** Only images open. */
  viewOnly?: boolean
}

/** A stored file: its picture, or its name. */
export const storedFile =
  ({ lazy, viewOnly }: FileOptions = {}): RendererKind<FileValue, StoredFile> =>
  (value, type, row) => {
    const { _id, name, ...more } = recordOf(value, row)
    if (!_id) return emptyCell(type)
    if (type !== 'display') return name || t('UNDEFINED')
    if (!name) return contentOf(more)
    const file = { ...more, _id, name, extension: extensionOf({ name, ...more }) }
    if (isVideo(file) && !viewOnly)
      return mediaLink(file, file.thumbnail ? picture(file) : named(name, 'fa-file-video'), 'video/mp4')
    if (file.image) return mediaLink(file, picture(file, lazy), 'image/png')
    const content = named(name, typeIcons[file.extension])
    return viewOnly ? content : fileLink(file, content)
  }
