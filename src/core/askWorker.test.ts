/*
 * Checks that a failing worker is ended and its event handed on as the rejection, and that a plain
 * Event, unlike an ErrorEvent, is noted as a missing script.
 */
import { expect, test, vi } from 'vitest'
import { askWorker } from './askWorker'
import { newRelease } from './newRelease'

test.each([
  ['a script that is gone', new Event('error'), 1],
  ['a task that failed', new ErrorEvent('error', { message: 'No workbook' }), 0],
])('looks for a new release after %s', async (_what, failure, times) => {
  const noteMissing = vi.spyOn(newRelease, 'noteMissing').mockReset().mockReturnValue()
  const end = vi.fn()
  // Only what askWorker uses: events, postMessage and terminate.
  const worker = Object.assign(new EventTarget(), { postMessage: () => {}, terminate: end })
  const answer = askWorker(worker as unknown as Worker, {})
  worker.dispatchEvent(failure)
  await expect(answer).rejects.toBe(failure)
  expect(noteMissing).toHaveBeenCalledTimes(times)
  expect(end).toHaveBeenCalled()
})
