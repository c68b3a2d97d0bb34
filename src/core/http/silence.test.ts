/*
 * These tests measure how long `send` waits on a line that carries nothing. `fetch` is replaced by
 * one that never answers and ends only when aborted, and the state of the line is set by two flags
 * behind the registered offline hooks. Fake timers let a minute pass at once. The steps of the
 * test build on each other, since `silence.ts` remembers between requests that the line was
 * silent.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { registerOffline } from './hooks'
import { send } from './transport'
import type { RequestConfig } from './types'

let isOffline: boolean
let isDead: boolean
/**
 * A dead line becomes known as offline only when it is checked, as `watchSilence` does before it
 * gives up. Once set, `isOffline` stays set until the next test.
 */
const checkLine = vi.fn(async () => void (isOffline ||= isDead))

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('innerWidth', 360)
  window.dispatchEvent(new Event('resize'))
  vi.stubGlobal(
    'fetch',
    (_url: string, { signal }: RequestInit) =>
      new Promise((_resolve, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  )
  isOffline = isDead = false
  registerOffline({ isOffline: () => isOffline, checkLine })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/** The seconds after which a request without an answer is given up, or none within a minute. */
async function givenUpAfter(request: Partial<RequestConfig> = {}): Promise<number | undefined> {
  const config = { method: 'GET', url: 'https://server/rest/tulan/zone', headers: {}, ...request }
  let hasEnded = false
  void send(config as RequestConfig).then(() => (hasEnded = true))
  // The end is looked at before each half second passes, so an abort at 6000 ms is seen when
  // `time` is 6. A minute stays well below the general timeout of ten.
  for (let time = 0; time < 60; time += 0.5) {
    if (hasEnded) return time
    await vi.advanceTimersByTimeAsync(500)
  }
  return undefined
}

it('waits for a slow server, but not on a dead line', async () => {
  expect(await givenUpAfter()).toBeUndefined()
  // The first request finds out after 6 seconds and starts a memory of 30 seconds; the next one
  // falls within it and waits only 1.5.
  isDead = true
  expect(await givenUpAfter()).toBe(6)
  expect(await givenUpAfter()).toBe(1.5)

  const url = 'https://server/rest/tulan/inspection/generate-identifier/with-entity'
  expect(await givenUpAfter({ method: 'POST', url })).toBe(1.5)

  // Nobody could tell whether the server has done it.
  expect(await givenUpAfter({ method: 'PUT' })).toBeUndefined()
  // The unwatched PUT before this used up a full minute, so the 30 seconds of memory are over and
  // the first of these waits 6 seconds again. The header marks a write that the device may keep,
  // which is why it is watched at all.
  const headers = { 'X-Offline-Enabled': 'true' }
  expect(await givenUpAfter({ method: 'PUT', headers })).toBe(6)
  expect(await givenUpAfter({ method: 'PUT', headers })).toBe(1.5)
})
