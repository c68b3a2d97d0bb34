/*
 * Checks when the connection switches between online and offline, on fake timers that step to the
 * millisecond before and after a change. Most of the cases use a scripted probe and collect the
 * switches in a list, where false stands for going offline. The others run the real probe against
 * slow, missing or late answers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { createConnectivity, probeConnectivity } from './connectivity'
import { isOffline } from './mode'

// `isOffline` is shared by the whole module, so a test that ends offline would otherwise change
// the next one.
beforeEach(() => {
  vi.useFakeTimers()
  isOffline.value = false
})
afterEach(() => void vi.useRealTimers())

/**
 * The probe uses up the given answers in order and says true once they run out.
 */
function start(...answers: boolean[]) {
  const switches: boolean[] = []
  const probe = vi.fn(async () => answers.shift() ?? true)
  return { switches, probe, ...createConnectivity((online) => switches.push(online), probe) }
}
const wait = vi.advanceTimersByTimeAsync

test('goes offline once, and back only when a probe and its confirmation succeed', async () => {
  const { setOffline, switches, probe } = start(false, true, false)
  setOffline(true)
  setOffline(true)
  // Polls at 8000 (false) and 16000 (true) lead to a confirmation at 19500, which fails. The poll
  // at 24000 succeeds, and its confirmation at 27500 switches back: five probes in all, and none
  // after that.
  await wait(3 * 8000 + 3499)
  expect(switches).toEqual([false])
  await wait(1)
  expect(switches).toEqual([false, true])
  await wait(60_000)
  expect(probe).toHaveBeenCalledTimes(5)
})

test('events of the platform restart and cancel the confirmation, and a failed probe alone switches nothing', async () => {
  const { listen, switches } = start(false)
  listen()
  const raise = async (target: EventTarget, name: string, time: number) => {
    target.dispatchEvent(new Event(name))
    await wait(time)
  }
  // The failed probe starts polling; the later successes stop it again without a switch, because
  // the mode was never offline.
  await raise(window, 'online', 20_000)
  expect(switches).toEqual([])

  await raise(document, 'offline', 0)
  await raise(window, 'online', 1000)
  // This comes 1000 ms into a confirmation of 3500 ms and cancels it, so the 3000 ms that follow
  // pass without a switch.
  await raise(window, 'offline', 3000)
  await raise(document, 'online', 100)
  await raise(document, 'online', 3499)
  expect(switches).toEqual([false])
  await wait(1)
  expect(switches).toEqual([false, true])
})

test('a request that waits long has the line checked, once for all of them', async () => {
  const { checkLine, setOffline, switches, probe } = start(true, false, false)
  await Promise.all([checkLine(), checkLine()])
  expect([switches, probe.mock.calls.length]).toEqual([[], 1])
  // A slow server answers what was asked before the probe.
  const checked = checkLine()
  // While online this only counts an answer, which is enough for the pending check to disregard
  // its failed probe.
  setOffline(false)
  await checked
  expect(switches).toEqual([])
  await checkLine()
  expect(switches).toEqual([false])
})

test.each([2300, 4800])('a phone comes back on a line where each answer takes %i ms', async (time) => {
  // Built on `setTimeout`, so that the fake clock drives the time limit too.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((limit) => {
    const abort = new AbortController()
    setTimeout(() => abort.abort(), limit)
    return abort.signal
  })
  const answerSlowly = (_address: string, { signal }: RequestInit) =>
    new Promise((resolve, reject) => {
      signal!.addEventListener('abort', reject)
      setTimeout(() => resolve(Response.json({})), time)
    })
  vi.stubGlobal('fetch', answerSlowly)
  const switches: boolean[] = []
  createConnectivity((online) => switches.push(online)).setOffline(true)
  // At 4800 ms, the poll of 8000 is answered at 12800 and the confirmation, begun at 16300, at
  // 21100. The answer at 20800 to the poll of 16000 must not restart it.
  await wait(25_000)
  expect(switches).toEqual([false, true])
})

test('each answer is a sign that the server is there, and none puts off the return', async () => {
  const { setOffline, switches } = start()
  setOffline(true)
  for (let second = 0; second < 4; second++) {
    setOffline(false)
    await wait(1000)
  }
  // The first answer sets the confirmation for 3500; if each one restarted it, the return would
  // come at 6500.
  expect(switches).toEqual([false, true])
})

test.each([
  ['the server', { body: {} }, true],
  ['no answer', null, false],
  ['a busy server', { status: 503 }, false],
  ["the worker's copy", { body: {}, headers: { 'X-Offline-Cache-Fallback': 'true' } }, false],
])('a probe that meets %s', async (_what, answer, expected) => {
  testServer(() => answer)
  expect(await probeConnectivity()).toBe(expected)
})

test.each([
  ['is made again', 1, true],
  ['each time, as a hidden page does, has failed', 3, false],
])('a probe that a busy or sleeping page gives up late %s', async (_what, lateOnes, expected) => {
  let probes = 0
  testServer(() => {
    if (++probes > lateOnes) return { body: {} }
    // 7000 ms exceeds the limit of 5000 plus the tolerance of 100, so the probe counts as late and
    // is repeated once. With three late ones the second fails as well, and no third is made.
    vi.setSystemTime(Date.now() + 7000)
    return null
  })
  expect(await probeConnectivity()).toBe(expected)
})
