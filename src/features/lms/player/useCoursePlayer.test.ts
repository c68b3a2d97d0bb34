/*
 * Drives the player without its real steps: a bare host component runs it, and the tests register
 * steps by hand to say whether a gate is open, met or timed out. The enrollment service is mocked
 * and writes each intent into a list, whose order most tests compare. Two switches make chosen
 * intents fail, either refused or lost on the way. What the player keeps for a later visit lies in
 * localStorage, so playing twice within one test stands for two visits.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { RestFailure } from '@/core/http/myrest'
import {
  ClickContinueAttendanceCourseItem,
  LmsPdfRangeItem,
  LmsVideoItem,
  type LmsAttendanceCheckpointItem,
  type LmsCourse,
  type LmsCourseItem,
} from '../course/lmsItemModel'
import type { LmsRuntimeIntent } from './enrollmentRuntime'
import type { RegisteredStep } from './playerApi'
import { useCoursePlayer, type PlayerSettings } from './useCoursePlayer'

/**
 * Vitest moves vi.mock above the imports, so the object that its factory hands out has to be
 * hoisted as well.
 */
const service = vi.hoisted(() => ({ submit: vi.fn(), listItemProgressForEnrollment: vi.fn() }))
vi.mock('./enrollmentRuntime', () => ({ lmsEnrollmentRuntimeService: service }))
// The PDF item names only its first page and so is played whole: with 3 pages the course has 1 + 1
// + 3 = 5 steps.
vi.mock('../pdf/pdfRenderService', () => ({ getNumPages: async () => 3 }))

const checkpoint = { _class: ClickContinueAttendanceCourseItem, id: 'check' } as LmsAttendanceCheckpointItem
const items: LmsCourseItem[] = [
  { _class: LmsVideoItem, id: 'video', segmentStartSec: 0, segmentEndSec: 5 },
  checkpoint,
  { _class: LmsPdfRangeItem, id: 'pdf', pdfPageIndices: [0], pdfResourceRef: { _id: 'file' } },
]
const course = (): LmsCourse => ({
  _id: 'c1',
  sections: [{ introFrameHiddenFromTrainee: true, contentItems: structuredClone(items) }],
})

/** What was sent, such as "STEP_ENTERED video". */
let sent: string[]
/**
 * A refused intent is answered with status 400, a lost one gets no answer and has status 0. Both
 * are noted as sent first, so the list shows attempts, not successes.
 */
let refuses: (what: string) => boolean
let loses: (what: string) => boolean
beforeEach(() => {
  localStorage.clear()
  sent = []
  refuses = loses = () => false
  service.listItemProgressForEnrollment.mockResolvedValue([])
  service.submit.mockImplementation(async (_context, intent: LmsRuntimeIntent) => {
    const what = intent.kind === 'itemAction' ? `${intent.actionType} ${intent.itemId}` : intent.kind
    sent.push(what)
    if (refuses(what)) throw new RestFailure(null, 400)
    if (loses(what)) throw new RestFailure(null, 0)
    return { _id: 'run' }
  })
})

async function play(settings: Partial<PlayerSettings> = {}) {
  let player!: ReturnType<typeof useCoursePlayer>
  const given: PlayerSettings = reactive({ relatedLmsCourse: course(), preview: false, ...settings })
  // The player provides itself to its steps and cleans up with its scope, so it has to be called
  // in the setup of a component.
  const Host = defineComponent(() => {
    player = useCoursePlayer(given)
    return () => h('div')
  })
  const view = mount(Host)
  // Lets the loading end: the enrollment, the progress and the entry into the first frame.
  await flushPromises()
  /** A step as its component would register it. */
  const hold = (step: Partial<RegisteredStep> = {}) =>
    player.api.register({
      source: 'lmsVideoWatch',
      // Gated but not blocking Next: without isMet, such a step counts as done.
      isGated: () => true,
      blocksNextButton: () => false,
      ...step,
    })
  return { player, hold, view }
}

test('a step counts as done when its gate is met, whichever way it is left', async () => {
  const { player, hold } = await play()
  expect(sent).toEqual(['startOrResume', 'STEP_ENTERED video'])
  expect(player.progress.stepCount).toBe(5)

  hold({ blocksNextButton: () => true })
  player.goNext()
  expect(player.state.currentIndex).toBe(0)
  hold()
  player.goNext()
  await flushPromises()
  // An isMet that says no outweighs the free Next button, so going back completes nothing. The
  // timeout below does the same for the video. Nobody unregisters here: each step stays until the
  // next hold replaces it.
  hold({ isMet: () => false })
  void player.goPrev()
  await flushPromises()
  hold({ hasTimedOut: () => true })
  player.leave()
  await flushPromises()
  expect(sent.slice(2)).toEqual(['STEP_COMPLETED video', 'STEP_ENTERED check', 'STEP_ENTERED video'])
})

test('a player that is closed before its first step is shown has completed nothing', async () => {
  // The progress never arrives, so the player stays in its loading state, in which no step counts
  // as done.
  service.listItemProgressForEnrollment.mockReturnValueOnce(new Promise(() => {}))
  const { player } = await play()
  player.leave()
  await flushPromises()
  expect(sent).toEqual(['startOrResume'])
})

test('a page that is closed out of sight leaves to the next visit what was done', async () => {
  const hide = () => document.dispatchEvent(new Event('visibilitychange'))
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  const { hold, view } = await play()
  // A step that isn't done must leave nothing in the storage when the page is hidden; the open one
  // after it is kept.
  hold({ blocksNextButton: () => true })
  hide()
  const untouched = localStorage.length
  hold()
  hide()
  view.unmount()
  hidden.mockRestore()
  sent = []
  await play()
  // The kept step is sent once the enrollment is there. The mocked progress is still empty, so
  // this visit begins at the video again.
  expect([untouched, sent]).toEqual([0, ['startOrResume', 'STEP_COMPLETED video', 'STEP_ENTERED video']])
})

test('a step that hands in its answer while it is left moves one frame only', async () => {
  const { player, hold } = await play()
  // The first call moves to frame 1 and raises the visit, so the second is out of date. The direct
  // call below skips that check, but is ignored until the next tick because a move is under way.
  hold({ onGoNext: (proceed) => (proceed(), proceed()) })
  player.goNext()
  player.api.completeOrAdvancePlayback()
  expect(player.state.currentIndex).toBe(1)
  await nextTick()
  await flushPromises()
  player.api.completeOrAdvancePlayback()
  expect(player.state.currentIndex).toBe(2)
})

test('a missed checkpoint leads back to the part of the video before it', async () => {
  const { player, hold } = await play()
  // The player is still on the first frame, and no part of a video comes before it.
  expect(await player.api.rollbackPlaybackToPreviousRangedVideoAfterGateTimeout(checkpoint)).toEqual({
    rolledBack: false,
  })
  hold()
  player.goNext()
  await flushPromises()
  hold({ hasTimedOut: () => true })
  await player.api.rollbackPlaybackToPreviousRangedVideoAfterGateTimeout(checkpoint)
  await flushPromises()
  expect(player.state.currentIndex).toBe(0)
  // No STEP_COMPLETED stands between these: the rollback leaves the checkpoint without reporting
  // it.
  expect(sent.slice(-3)).toEqual(['STEP_ENTERED check', 'SEGMENT_ROLLBACK video', 'STEP_ENTERED video'])
})

test('the course is completed when the server says so, and only once', async () => {
  // Video and checkpoint are frames 0 and 1, the PDF pages frames 2 to 4. Slots count from 0, so
  // after slot 1 the trainee goes on at slot 2, which is frame 4, the last.
  service.listItemProgressForEnrollment.mockResolvedValue([
    ...['video', 'check'].map((_id) => ({ itemRef: { _id }, progressStatus: 'COMPLETED' })),
    { itemRef: { _id: 'pdf' }, progressStatus: 'IN_PROGRESS', lastCompletedPdfPlaybackSlotIndex: 1 },
  ])
  const { player } = await play()
  expect(player.isOnLastPlaybackFrame).toBe(true)
  refuses = (what) => what === 'complete'
  player.goNext()
  await flushPromises()
  expect(player.state.playbackCourseFinished).toBe(false)
  expect(player.isNextDisabled).toBe(false)
  refuses = () => false
  player.goNext()
  await flushPromises()
  expect(player.state.playbackCourseFinished).toBe(true)

  // Going back takes the finished state away, and finishing again restores it without asking the
  // server. The two requests are the refused one and the one that succeeded.
  void player.goPrev()
  await flushPromises()
  player.goNext()
  await flushPromises()
  player.goNext()
  await flushPromises()
  expect(player.state.playbackCourseFinished).toBe(true)
  expect(sent.filter((what) => what === 'complete')).toHaveLength(2)
})

test('a trainee whose enrollment can’t be begun goes on, but isn’t told that they are done', async () => {
  service.submit.mockImplementation(async (_context, { kind }: LmsRuntimeIntent) => {
    if (kind === 'startOrResume') throw new Error('No connection')
    return { skipped: true, reason: 'missing-enrollment' }
  })
  const { player } = await play()
  // Each round has to wait: until the next tick a further move is ignored, and a loop without a
  // pause would never end.
  while (!player.isOnLastPlaybackFrame) {
    player.goNext()
    await flushPromises()
  }
  player.goNext()
  await flushPromises()
  expect(player.state.isFinishing).toBe(false)
  expect(player.state.playbackCourseFinished).toBe(false)
})

test('what was done while the line was down is sent before the course is completed, or at the next visit', async () => {
  const goToTheEnd = async (player: Awaited<ReturnType<typeof play>>['player']) => {
    while (!player.isOnLastPlaybackFrame) {
      player.goNext()
      await flushPromises()
    }
    sent = []
    player.goNext()
    await flushPromises()
  }
  loses = (what) => what === 'STEP_COMPLETED video'
  const first = await play()
  await goToTheEnd(first.player)
  // Finishing reports the current page first and then tries the lost step again. As that is lost
  // once more, "complete" isn't sent.
  expect(sent).toEqual(['STEP_COMPLETED pdf', 'STEP_COMPLETED video'])
  expect(first.player.state.playbackCourseFinished).toBe(false)
  first.view.unmount()

  loses = () => false
  sent = []
  const second = await play()
  expect(sent).toEqual(['startOrResume', 'STEP_COMPLETED video', 'STEP_ENTERED video'])
  // Refused, not lost: the server has answered, so the step isn't sent again and doesn't hold up
  // the completion.
  refuses = (what) => what === 'STEP_COMPLETED check'
  await goToTheEnd(second.player)
  expect(sent).toEqual(['STEP_COMPLETED pdf', 'complete'])
  expect(second.player.state.playbackCourseFinished).toBe(true)
})

test('a trainee whose progress can’t be read tries again, and doesn’t begin anew', async () => {
  // Only the first reading fails. The second load finds the video completed and goes on at frame
  // 1.
  service.listItemProgressForEnrollment.mockRejectedValueOnce(new RestFailure(null, 0))
  service.listItemProgressForEnrollment.mockResolvedValue([
    { itemRef: { _id: 'video' }, progressStatus: 'COMPLETED' },
  ])
  const { player } = await play()
  expect([player.state.hasFailed, sent]).toEqual([true, ['startOrResume']])
  await player.load()
  expect([player.state.hasFailed, player.state.currentIndex]).toEqual([false, 1])
})

test('a preview records nothing unless it was given an enrollment', async () => {
  const made = { _id: 'preview run', authoringPreview: true }
  const contexts = () => service.submit.mock.calls.map(([{ mode, enrollmentId }]) => [mode, enrollmentId])
  // Drops the calls made so far, as the comparison below covers the whole list: one call for each
  // of the three visits.
  service.submit.mockClear()
  await play({ preview: true })
  await play({ preview: true, previewEnrollmentBootstrap: made, persistPreviewToServer: false })
  await play({ preview: true, previewEnrollmentBootstrap: made })
  expect(contexts()).toEqual([
    ['preview', null],
    ['preview', null],
    ['live', 'preview run'],
  ])
})
