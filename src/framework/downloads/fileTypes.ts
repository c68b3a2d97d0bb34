interface FileType {
  mimeType: string
  /** With its point. */
  extension: string
}

export interface NamedFile extends FileType {
  /** Missing when nothing names it. */
  name?: string
}

const excel: FileType = {
  mimeType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  extension: '.xlsx',
}

/** By the format that is asked for. Of formats with the same MIME type the first one counts. */
const downloadFileTypes: ReadonlyMap<string, FileType> = new Map(
  Object.entries({
    pdf: { mimeType: 'application/pdf', extension: '.pdf' },
    excel,
    xlsx: excel,
    xls: { mimeType: 'application/vnd.ms-excel', extension: '.xls' },
    docx: {
      mimeType: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
      extension: '.docx',
    },
    doc: { mimeType: 'application/msword', extension: '.doc' },
    pptx: {
      mimeType: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
      extension: '.pptx',
    },
    ppt: { mimeType: 'application/vnd.ms-powerpoint', extension: '.ppt' },
    png: { mimeType: 'image/png', extension: '.png' },
    jpg: { mimeType: 'image/jpeg', extension: '.jpg' },
    jpeg: { mimeType: 'image/jpeg', extension: '.jpg' },
    gif: { mimeType: 'image/gif', extension: '.gif' },
    webp: { mimeType: 'image/webp', extension: '.webp' },
    bmp: { mimeType: 'image/bmp', extension: '.bmp' },
    txt: { mimeType: 'text/plain', extension: '.txt' },
    csv: { mimeType: 'text/csv', extension: '.csv' },
    zip: { mimeType: 'application/zip', extension: '.zip' },
    rar: { mimeType: 'application/vnd.rar', extension: '.rar' },
  }),
)

/** How the bytes of some formats begin. */
const beginnings = { '25504446': 'pdf', '89504e47': 'png', ffd8ff: 'jpg', '47494638': 'gif' }

const formatOf = (name: string): string => name.toLowerCase().split('.').at(-1)!

function formatByBytes(bytes: Uint8Array): string | undefined {
  const start = Array.from(bytes.subarray(0, 8), (byte) => byte.toString(16).padStart(2, '0')).join('')
  return Object.entries(beginnings).find(([beginning]) => start.startsWith(beginning))?.[1]
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** The name that the server gives a file; one with letters of all languages has a field of its own. */
function sentName(disposition: string): string | undefined {
  const value = /(?:utf-8'[^']*')?(?:"([^"]*)"|([^;\r\n]*))/.source
  const [, quoted, plain] =
    new RegExp(`filename\\*\\s*=\\s*${value}`, 'i').exec(disposition) ??
    new RegExp(`filename\\s*=\\s*${value}`, 'i').exec(disposition) ??
    []
  return decoded((quoted ?? plain ?? '').trim()) || undefined
}

function extensionIn(name = ''): string | undefined {
  const ending = /\.([^.]{1,5})$/.exec(name)?.[1]
  return ending && `.${ending.toLowerCase()}`
}

export interface ReceivedFile {
  /** As it was asked for: a key of the file types, also with a point before it. */
  format?: string
  /** The caller's own, which counts more than the server's. */
  fileName?: string
  defaultName?: string
  header?(name: string): string | null
  bytes: Uint8Array
}

/** What a file is and is called: as it was asked for, else as the server says, else as it looks. */
export function resolveDownloadFileType(file: ReceivedFile): NamedFile {
  const { format = '', fileName, defaultName, header = () => null, bytes } = file
  const asked = downloadFileTypes.get(format.toLowerCase().replace(/^\./, ''))
  const sentType = header('Content-Type')?.split(';')[0]!.trim() || undefined
  const known = [...downloadFileTypes.values()].find(({ mimeType }) => mimeType === sentType?.toLowerCase())
  const sent = sentName(header('Content-Disposition') ?? '')
  const mimeType = asked?.mimeType ?? sentType
  const extension = asked?.extension ?? known?.extension ?? extensionIn(sent)
  const guessed =
    mimeType && extension
      ? undefined
      : downloadFileTypes.get(formatByBytes(bytes) ?? formatOf(fileName ?? ''))
  return {
    mimeType: mimeType ?? guessed?.mimeType ?? 'application/octet-stream',
    extension: extension ?? guessed?.extension ?? '',
    name: fileName || sent || defaultName,
  }
}
