/*
 * Sends one request with `fetch` and turns the outcome into an `Answer`. Failures while sending or
 * reading give `noAnswer` instead of an exception, so callers tell by status 0 that nothing is
 * known of the server's decision.
 */
import { isHtmlPage } from '@/core/http/htmlPage'
import { withoutNulls } from '@/core/http/json'
import type { Upload } from './database'
import { openedFile } from './healthSeal'
import type { Write } from './queue'
import { type DeviceRequest, fallbackHeader, parsed } from './requests'

export interface Answer {
  ok: boolean
  /** 0 when the server gave none. */
  status: number
  data: unknown
}

/**
 * One shared object for every such case, so callers must not change it.
 */
const noAnswer: Answer = { ok: false, status: 0, data: null }

/** How long a small question to the server may take. */
export const checkTime = 10_000

async function formOf(upload: Upload): Promise<FormData> {
  const { fields, fileField, fileName } = upload
  const form = new FormData()
  // Text is sent as JSON too, so a string arrives in quotes.
  for (const [name, value] of Object.entries(fields)) form.append(name, JSON.stringify(value))
  form.append(fileField, await openedFile(upload), fileName)
  return form
}

/** Asks the server itself, without messages or caches. What the worker or a network's sign-in page says is no answer. */
export async function sendDirectly(
  request: DeviceRequest & Partial<Write>,
  timeout = 120_000,
): Promise<Answer> {
  const { method, url, data, upload } = request
  const headers = new Headers({ Accept: 'application/json, text/plain, */*', ...request.headers })
  // For an upload the content type is left to `fetch`, which has to add the form's boundary.
  const isJson = !upload && (method === 'POST' || method === 'PUT')
  if (isJson) headers.set('Content-Type', 'application/json')
  try {
    const response = await fetch(url, {
      method,
      headers,
      body: isJson ? JSON.stringify(data) : upload && (await formOf(upload)),
      credentials: 'include',
      cache: 'no-store',
      signal: AbortSignal.timeout(upload ? 600_000 : timeout),
    })
    const { ok, status } = response
    const text = await response.text()
    if (response.headers.get(fallbackHeader) === 'true') return noAnswer
    // An error page with a failing status still counts as the server's answer.
    if (ok && isHtmlPage(text, response.headers.get('Content-Type'))) return noAnswer
    return { ok, status, data: withoutNulls(parsed(text)) }
  } catch {
    // A write may have reached the server even so, for example when time ran out while it
    // answered.
    return noAnswer
  }
}
