/*
 * Plays a trainee at two attendance steps, one with a button and one with a text field, and moves
 * the clock by hand. Both steps have 10 seconds. A test mounts a step with showStep, lets fake
 * time pass or sends events, then reads the screen, the mocks of the player and what the step has
 * registered there. Views are unmounted and the real timers come back after each test, so no
 * countdown runs on into the next one.
 */
import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { useRealTexts } from '@/ui/testTexts'
import {
  ClickContinueAttendanceCourseItem,
  UserDataCompareUserAttendenceCheckpointCourseItem,
} from '../../course/lmsItemModel'
import ClickContinueStep from './ClickContinueStep.vue'
import DataCompareStep from './DataCompareStep.vue'
import { showStep } from './testStep'

enableAutoUnmount(afterEach)
// The texts are loaded while the real clock still runs, so that loading can't wait for a timer
// that nobody moves on.
beforeEach(async () => {
  await useRealTexts('en')
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

const click = { _id: 'c1', _class: ClickContinueAttendanceCourseItem, presentWithinSec: 10 } as const
const compare = {
  _id: 'd1',
  _class: UserDataCompareUserAttendenceCheckpointCourseItem,
  presentWithinSec: 10,
} as const

test.each([
  ['pointerdown', 7],
  ['keydown', 7],
  ['input', 7],
  ['pointermove', 3],
])('after 7 of 10 seconds and a %s, the time is over in the expected moment', async (type, more) => {
  const { view, player, step } = showStep(ClickContinueStep, click)
  expect(view.get('[role=timer]').text()).toContain('10')
  await vi.advanceTimersByTimeAsync(7000)
  expect(view.get('[role=timer]').text()).toContain('3')
  document.body.dispatchEvent(new Event(type, { bubbles: true }))
  // After 7 seconds 3 are left. The first three events must give more time, as nothing may be
  // recorded 6.75 seconds after them; a mere move of the pointer is only followed up to 2.75
  // seconds, within the first ten.
  await vi.advanceTimersByTimeAsync(more * 1000 - 250)
  expect(player.recordProgress).not.toHaveBeenCalled()

  // Long enough for the time to run out in each row. The whole list of calls is compared, so a
  // second record of the same failure would show.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(player.recordProgress.mock.calls).toEqual([
    [
      {
        kind: 'itemAction',
        itemId: 'c1',
        itemClass: ClickContinueAttendanceCourseItem,
        actionType: 'CHECKPOINT_FAILED',
        outcome: 'FAILURE',
      },
    ],
  ])
  expect(player.rollbackPlaybackToPreviousRangedVideoAfterGateTimeout).toHaveBeenCalledOnce()
  expect(step().hasTimedOut!()).toBe(true)
  expect(view.text()).toBe('The time to answer is over. Go back a step and try again.')
})

test('a press of the button moves on once, and ends the countdown', async () => {
  const { view, player, isHeld } = showStep(ClickContinueStep, click)
  expect(isHeld()).toBe(true)
  const button = view.get('button')
  // Both clicks are sent before Vue can render again, so a button that is only disabled by the
  // next rendering wouldn't stop the second.
  await Promise.all([button.trigger('click'), button.trigger('click')])
  await vi.advanceTimersByTimeAsync(20_000)
  expect(player.completeOrAdvancePlayback).toHaveBeenCalledOnce()
  expect(player.recordProgress).not.toHaveBeenCalled()
  expect(isHeld()).toBe(false)
})

test('a preview that holds nobody has no countdown until it does', async () => {
  const { view, player } = showStep(ClickContinueStep, click, { isStepValidationEnabled: false })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(view.find('[role=timer]').exists()).toBe(false)
  // The player is reactive, so the mounted step sees the change. Its countdown then starts with
  // all 10 seconds, although 20 have passed.
  Object.assign(player, { isStepValidationEnabled: true })
  await nextTick()
  expect(view.get('[role=timer]').text()).toContain('10')
})

test('a typed answer is checked by Enter, by leaving the field and by Next', async () => {
  const userForPlaybackAttendance = { surname: 'Ilgın' }
  const { view, player, step, proceed, pressNext } = showStep(DataCompareStep, compare, {
    userForPlaybackAttendance,
  })
  const field = view.get('input')
  await field.trigger('blur')
  expect(view.text()).toContain("doesn't match")
  expect(view.text()).toContain('Hint: I…n')
  await field.setValue('Ilgaz')
  pressNext()
  expect(proceed).not.toHaveBeenCalled()
  expect(step().isMet!()).toBe(false)

  // Neither the small letter nor the dotted i in place of the ı in "Ilgın" makes the answer wrong.
  // Enter and the blur after it both check it, yet the player may move on only once.
  await field.setValue('ilgin')
  await field.trigger('keydown', { key: 'Enter' })
  await field.trigger('blur')
  expect(player.completeOrAdvancePlayback).toHaveBeenCalledOnce()
  pressNext()
  expect(proceed).toHaveBeenCalledOnce()
  expect(step().isMet!()).toBe(true)
})

test('after the time is over the right answer comes too late', async () => {
  const { view, proceed, pressNext } = showStep(DataCompareStep, compare, {
    userForPlaybackAttendance: { surname: 'Ilgın' },
  })
  // Typing alone doesn't hand the answer in. It is right, but Next comes only after the 10
  // seconds.
  await view.get('input').setValue('Ilgın')
  await vi.advanceTimersByTimeAsync(10_000)
  pressNext()
  expect(proceed).not.toHaveBeenCalled()
})
