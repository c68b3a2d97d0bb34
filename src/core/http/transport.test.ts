/*
 * These tests check what `send` makes of an answer: how its body is read, when a request without
 * an answer ends, and when an HTML page counts as a failure although its status is 200. Each test
 * stubs `fetch` for itself and passes a plain GET configuration, changed only where the case needs
 * it.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { send } from './transport'
import type { RequestConfig, ResponseType } from './types'

const read = (responseType?: ResponseType): RequestConfig => ({
  method: 'GET',
  url: 'https://server/rest/tulan/x',
  withCredentials: true,
  cache: false,
  showError: true,
  headers: {},
  responseType,
})
const answer = (body: string, type: string, status = 200) =>
  vi.stubGlobal('fetch', async () => new Response(body, { status, headers: { 'Content-Type': type } }))

afterEach(() => vi.useRealTimers())

describe('the body of an answer', () => {
  // JSON is recognised by its type or by a leading brace or bracket, so `[1]` is parsed even as
  // plain text. The 24 digits have neither and stay text; as a number they would lose their last
  // digits.
  it.each([
    ['{"a":1}', 'application/json', { a: 1 }],
    ['true', 'application/json;charset=UTF-8', true],
    ['[1]', 'text/plain', [1]],
    // An id of digits only must not become a number.
    ['123456789012345678901234', 'text/plain', '123456789012345678901234'],
    ['', 'application/json', null],
  ])('%s as %s', async (body, type, expected) => {
    answer(body, type)
    expect((await send(read())).response.data).toEqual(expected)
  })

  // `responseType` holds for successful answers only. The 500 is read as text and parsed, so that
  // the caller finds `Def` in it instead of a buffer.
  it('is raw when asked for, but a failure can always be read', async () => {
    answer('{"a":1}', 'application/json')
    const { data } = (await send(read('arraybuffer'))).response
    expect(new TextDecoder().decode(data as ArrayBuffer)).toBe('{"a":1}')
    answer('{"Def":"X"}', 'application/json', 500)
    expect(await send(read('arraybuffer'))).toMatchObject({
      ok: false,
      response: { data: { Def: 'X' }, status: 500 },
    })
  })
})

it('gives up after ten minutes without an answer', async () => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'fetch',
    (_url: string, { signal }: RequestInit) =>
      new Promise((_resolve, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  )
  const ended = vi.fn()
  void send(read()).then(({ ok, response }) => ended(ok, response.status))
  // One millisecond before the limit of 600,000 the request must still be waiting; the next one
  // aborts it, and it ends with status 0 rather than with an exception.
  await vi.advanceTimersByTimeAsync(599_999)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(ended).toHaveBeenCalledWith(false, 0)
})

describe('an HTML page with status 200', () => {
  const page = '\n<!DOCTYPE html><title>Sign in</title>'
  const html = { 'Content-Type': 'text/html; charset=utf-8' }

  // The columns are name, body, headers, options and the expected `ok`. With a binary
  // `responseType` the headers alone decide, and `Content-Disposition` marks a stored file.
  // Otherwise the text itself is looked at: a page is found under a JSON type too, while a bare
  // identifier sent as HTML passes.
  it.each<[string, string, Record<string, string>, Partial<RequestConfig>, boolean]>([
    ['in place of a record', page, html, {}, false],
    ['under a wrong type', page, { 'Content-Type': 'application/json' }, {}, false],
    ['that only redirects', '<meta http-equiv="refresh" content="0">', html, {}, false],
    ['in place of a file', page, html, { responseType: 'arraybuffer' }, false],
    [
      'as an attachment',
      page,
      { ...html, 'Content-Disposition': 'attachment' },
      { responseType: 'blob' },
      true,
    ],
    ['asked for as text', page, html, { responseType: 'text' }, true],
    ['that the call accepts', page, html, { acceptsHtml: true }, true],
    ['that is only an identifier', 'NCR-2026-0012', html, {}, true],
  ])('%s', async (_name, body, headers, options, isOk) => {
    // A `Response` without a given status has 200, so `ok` can become false only through the page.
    vi.stubGlobal('fetch', async () => new Response(body, { headers }))
    expect((await send({ ...read(), ...options })).ok).toBe(isOk)
  })
})
