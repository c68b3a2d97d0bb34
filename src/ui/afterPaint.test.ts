/*
 * Checks that `afterPaint` runs its work once, whether the frame or a click comes first.
 */
import { expect, it, vi } from 'vitest'
import { afterPaint } from './afterPaint'

it('does the work once: after the next frame, or before the next thing the user does', async () => {
  const work = vi.fn()
  afterPaint(work)
  expect(work).not.toHaveBeenCalled()
  await vi.waitFor(() => expect(work).toHaveBeenCalledTimes(1))

  afterPaint(work)
  const seen = vi.fn(() => expect(work).toHaveBeenCalledTimes(2))
  // The window listener runs in the capture phase, ahead of this one on the body, so the work is
  // already done here.
  document.body.addEventListener('click', seen, { once: true })
  document.body.click()
  expect(seen).toHaveReturned()
  await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 10)))
  expect(work).toHaveBeenCalledTimes(2)
})
