import { clientConfig } from '@/core/config'
import { addressPath } from '@/core/http/calls'
import { rest } from '@/core/http/myrest'
import { tellNothingFound } from '@/framework/downloads/fetchFile'

/** Where the server makes a report; nowhere while the record has no id. */
export const reportAddress = (...segments: (string | undefined)[]): string =>
  segments.every(Boolean)
    ? clientConfig.restBaseUrl + addressPath({ method: 'GET', root: 'tulan', segments })
    : ''

/** A report's address with further words for its query. */
export function withParams(address: string, params: Record<string, string | undefined>): string {
  const given = Object.entries(params).flatMap(([name, value]) =>
    value ? `${name}=${encodeURIComponent(value)}` : [],
  )
  if (!given.length) return address
  return `${address}${address.includes('?') ? '&' : '?'}${given.join('&')}`
}

/** The address below that of the server's interface. */
export const pathOf = (address: string): string => address.replace(`${clientConfig.restBaseUrl}/`, '')

/** Shows a report in a window of its own; the phone app stores and opens it. */
export function openReport(address: string): void {
  const { deviceBridge } = window
  if (deviceBridge) deviceBridge.writeUrl(address)
  else window.open(address, '_blank', 'noopener')
}

/** Nothing when the server has made none. */
async function readReport(address: string): Promise<Blob | undefined> {
  const [path = '', query] = pathOf(address).split('?')
  const [root = '', ...segments] = path.split('/').map(decodeURIComponent)
  const params = Object.fromEntries(new URLSearchParams(query))
  const wanted = { root, segments, params, responseType: 'arraybuffer' } as const
  const data = await rest<ArrayBuffer | null>({ method: 'GET', ...wanted })
  return data?.byteLength ? new Blob([data], { type: 'application/pdf' }) : undefined
}

let paper: HTMLIFrameElement | undefined

/** Prints a report at once where the browser can show it within the page. Rejects when it can't be read. */
export async function printReport(address: string): Promise<void> {
  if ('deviceBridge' in window || !navigator.pdfViewerEnabled) return openReport(address)
  const report = await readReport(address)
  if (!report) return tellNothingFound()
  const source = URL.createObjectURL(report)
  if (paper) URL.revokeObjectURL(paper.src)
  paper?.remove()
  // It stays until the next one: nothing tells when the user is done with it.
  const frame = (paper = document.createElement('iframe'))
  frame.className = 'visually-hidden'
  frame.ariaHidden = 'true'
  frame.src = source
  frame.addEventListener('load', () => frame.contentWindow!.print(), { once: true })
  document.body.append(frame)
}
