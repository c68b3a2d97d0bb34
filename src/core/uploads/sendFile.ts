import { asFailure, isHtmlPage } from '@/core/http/htmlPage'
import { parseAnswer } from '@/core/http/json'
import type { HttpAnswer, RequestConfig } from '@/core/http/types'

export interface Sending {
  /** Gets the percentage that has left the device. */
  onProgress?(percent: number): void
  /** Stops the upload. */
  signal?: AbortSignal
}

function bodyOf(text: string): unknown {
  try {
    return text ? parseAnswer(text) : null
  } catch {
    return text
  }
}

/** Posts a form and tells how far it got, which `fetch` can't. Without an answer the status is 0. */
export function sendFile(
  config: RequestConfig,
  form: FormData,
  { onProgress, signal }: Sending,
): Promise<HttpAnswer> {
  return new Promise((resolve) => {
    const request = new XMLHttpRequest()
    request.upload.addEventListener('progress', ({ loaded, total }) =>
      onProgress?.(total ? Math.round((100 * loaded) / total) : 0),
    )
    request.addEventListener('loadend', () => {
      const { responseText, status } = request
      const headers = (name: string) => request.getResponseHeader(name)
      const answer = { data: bodyOf(responseText), status, headers, config }
      resolve(status < 300 && isHtmlPage(responseText, headers('Content-Type')) ? asFailure(answer) : answer)
    })
    request.open(config.method, config.url)
    request.withCredentials = config.withCredentials
    for (const [name, value] of Object.entries(config.headers)) request.setRequestHeader(name, value)
    signal?.addEventListener('abort', () => request.abort())
    request.send(form)
  })
}
