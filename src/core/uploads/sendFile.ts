import { asFailure, isHtmlPage } from '@/core/http/htmlPage'
import { parseAnswer } from '@/core/http/json'
import type { HttpAnswer, RequestConfig } from '@/core/http/types'

export interface Sending {
  /** Gets the percentage that has left the device. */
  onProgress?(percent: number): void
  /** Stops the upload. */
  signal?: AbortSignal
  /** Gets what the server made of a file that it had whole when the upload was stopped. */
  onLateAnswer?(answer: unknown): void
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
  { onProgress, signal, onLateAnswer }: Sending,
): Promise<HttpAnswer> {
  return new Promise((resolve) => {
    const request = new XMLHttpRequest()
    const headers = (name: string) => request.getResponseHeader(name)
    let hasLeft = false
    request.upload.addEventListener('progress', ({ loaded, total }) => {
      hasLeft = loaded === total
      onProgress?.(total ? Math.round((100 * loaded) / total) : 0)
    })
    request.addEventListener('loadend', () => {
      const { responseText, status } = request
      const answer = { data: bodyOf(responseText), status, headers, config }
      resolve(status < 300 && isHtmlPage(responseText, headers('Content-Type')) ? asFailure(answer) : answer)
      if (signal?.aborted && status >= 200 && status < 300) onLateAnswer?.(answer.data)
    })
    request.open(config.method, config.url)
    request.withCredentials = config.withCredentials
    for (const [name, value] of Object.entries(config.headers)) request.setRequestHeader(name, value)
    signal?.addEventListener('abort', () =>
      hasLeft ? resolve({ data: null, status: 0, headers, config }) : request.abort(),
    )
    request.send(form)
  })
}
