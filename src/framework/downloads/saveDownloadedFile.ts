import { i18nService } from '@/core/i18n/i18nService'
import { saveFile } from '@/ui/files/saveFile'
import { clock } from '@/ui/clock'
import type { NamedFile } from './fileTypes'

/** What browsers show without running anything in it. */
const shownByBrowsers = /^(application\/pdf|image\/(png|jpeg|gif|webp|bmp)|text\/plain)$/i

/** False when the browser has no way to show it, or keeps new windows back. */
const openFile = (file: File): boolean =>
  !('deviceBridge' in window) &&
  shownByBrowsers.test(file.type) &&
  !!window.open(URL.createObjectURL(file), '_blank')

export function withoutEnding(name: string, extension: string): string {
  const hasEnding = name.toLowerCase().endsWith(extension.toLowerCase())
  return hasEnding ? name.slice(0, name.length - extension.length) : name
}

export interface DownloadedFile extends NamedFile {
  bytes: BlobPart
  /** Opens it where that is possible. */
  view?: boolean
}

/** Saves a file under its name and today's date, or shows it. */
export function saveDownloadedFile({ bytes, mimeType, extension, name, view }: DownloadedFile): void {
  const today = view ? '' : `-${i18nService.getDateValueAsString(clock.now(), 'YYYY-MM-DD')}`
  const fileName = withoutEnding(name || 'document', extension) + today + extension
  const file = new File([bytes], fileName, { type: mimeType })
  if (!view || !openFile(file)) saveFile(file)
}
