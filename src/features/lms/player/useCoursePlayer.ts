import { computed, nextTick, onScopeDispose, provide, reactive, shallowRef, watch } from 'vue'
import { page } from '@/core/page'
import { hasUnsavedWork, mayLeave } from '@/framework/records/lifeCycle/unsavedWork'
import { events } from '@/ui/events'
import {
  isRangedLmsVideoItem,
  lmsItemClassOf,
  lmsItemIdOf,
  type LmsActionType,
  type LmsCourse,
  type LmsCourseItem,
} from '../course/lmsItemModel'
import { playbackFrameExpectedSec } from '../playback/durations'
import { getPlaybackFrames, type LmsPlaybackFrame } from '../playback/frames'
import { useEnrollmentRun, type RunSettings } from './enrollmentRun'
import type { LmsItemAction } from './enrollmentRuntime'
import { playerKey, type LmsPlayerApi, type RegisteredStep, type StepSlot } from './playerApi'
import { areGatesEnforced, pdfSlotFields, progressAt, progressTicks, resumeIndex } from './progress'
import { sizeWholePdfs } from './wholePdfs'

export interface PlayerSettings extends RunSettings {
  enforcePlaybackGates?: unknown
  traineeActor?: object | null
}

const copyOf = (course: LmsCourse) => JSON.parse(JSON.stringify(course)) as LmsCourse

/** Records are sent side by side with what the trainee does next; the request layer tells of failures. */
const inBackground = (sending: Promise<unknown>) => void sending.catch(() => {})

/** Plays a course frame by frame, and records what the trainee does. */
export function useCoursePlayer(settings: PlayerSettings) {
  const run = useEnrollmentRun(settings)
  /** The course as it is played: its PDFs name all of their pages. */
  const course = shallowRef(settings.relatedLmsCourse)
  const frames = shallowRef<LmsPlaybackFrame[]>([])
  const step = shallowRef<RegisteredStep>()
  const state = reactive({
    isLoading: true,
    /** Without an answer from the server nobody can tell where the trainee goes on. */
    hasFailed: false,
    currentIndex: 0,
    /** Counts the frames that were entered, so that each gets a step of its own. */
    visit: 0,
    isFinishing: false,
    playbackCourseFinished: false,
    /** The trainee was away from the screen: they see a part of a video again, and have to know why. */
    isRolledBack: false,
    /** The preview's switch. */
    stepValidationEnabled: false,
  })
  let isCompletionStored = false
  let isMoving = false

  const frame = computed(() => frames.value[state.currentIndex])
  const weights = computed(() => frames.value.map((one) => playbackFrameExpectedSec(one, course.value)))
  const isOnLastPlaybackFrame = computed(
    () => !!frames.value.length && state.currentIndex >= frames.value.length - 1,
  )
  const isStepValidationEnabled = computed(() =>
    settings.preview ? state.stepValidationEnabled : areGatesEnforced(settings.enforcePlaybackGates),
  )
  const gate = computed(() => (step.value?.isGated() ? step.value : undefined))
  const isPrevDisabled = computed(() => state.currentIndex === 0 || state.isFinishing)
  const isNextDisabled = computed(
    () => state.playbackCourseFinished || state.isFinishing || !!gate.value?.blocksNextButton(),
  )

  const actionOn = (item: LmsCourseItem, actionType: LmsActionType, fields: object = {}): LmsItemAction => ({
    kind: 'itemAction',
    itemId: lmsItemIdOf(item),
    itemClass: lmsItemClassOf(item),
    actionType,
    outcome: 'INFO',
    ...fields,
  })

  /** The trainee did what the step asks for, or it asks for nothing. */
  function isStepDone(): boolean {
    if (step.value?.hasTimedOut?.()) return false
    return !gate.value || (gate.value.isMet?.() ?? !gate.value.blocksNextButton())
  }

  /** Nothing while the step isn't done, or not even shown. */
  function doneStep(): LmsItemAction | undefined {
    const isShown = !state.isLoading && !state.hasFailed
    if (frame.value?.kind !== 'step' || !isShown || !isStepDone()) return undefined
    const fields = { ...pdfSlotFields(frame.value), ...step.value?.completion?.() }
    return actionOn(frame.value.item, 'STEP_COMPLETED', fields)
  }

  async function reportStep(): Promise<void> {
    const done = doneStep()
    if (done) await run.record(done)
  }

  /** A phone may close a page that is out of sight; the trainee then hasn't watched a video for nothing. */
  function keepStep(): void {
    const done = document.hidden && !state.playbackCourseFinished && doneStep()
    if (done) run.doneSteps.keepForNextVisit(done)
  }
  document.addEventListener('visibilitychange', keepStep)
  onScopeDispose(() => document.removeEventListener('visibilitychange', keepStep))

  function enterFrame(itemBefore?: LmsCourseItem): void {
    const entered = frame.value
    if (entered?.kind !== 'step') return
    const isSameItem =
      entered.item === itemBefore ||
      (!!itemBefore &&
        lmsItemIdOf(entered.item) != null &&
        lmsItemIdOf(entered.item) === lmsItemIdOf(itemBefore))
    if (!isSameItem) inBackground(run.record(actionOn(entered.item, 'STEP_ENTERED', pdfSlotFields(entered))))
  }

  function moveTo(index: number): void {
    const itemBefore = frame.value?.kind === 'step' ? frame.value.item : undefined
    state.playbackCourseFinished = state.isRolledBack = false
    state.currentIndex = index
    state.visit++
    // What the step that is left still does, such as handing in an answer as it goes, moves nobody again.
    isMoving = true
    void nextTick(() => (isMoving = false))
    enterFrame(itemBefore)
  }

  function goToPlaybackFrameIndex(index: number, { skipStepCompletedOnLeave = false } = {}): void {
    if (!frames.value[index] || index === state.currentIndex) return
    if (!skipStepCompletedOnLeave) inBackground(reportStep())
    moveTo(index)
  }

  /** The course is completed once the server has said so; after a failure the trainee finishes again. */
  async function finish(): Promise<void> {
    if (state.isFinishing || state.playbackCourseFinished) return
    state.isFinishing = true
    try {
      await reportStep().catch(() => {})
      if (!(await run.doneSteps.sendAll())) return
      if (!isCompletionStored) {
        const answer = await run.record({ kind: 'complete' })
        if (answer.skipped && !run.isUnrecorded) return
        isCompletionStored = true
        const { lmsEnrollment } = settings
        if (!answer.skipped && answer.enrollmentStatus === 'COMPLETED' && lmsEnrollment)
          Object.assign(lmsEnrollment, answer)
      }
      state.playbackCourseFinished = true
      events.emit('refresh-trainings')
    } catch {
      // The request layer has told of it.
    } finally {
      state.isFinishing = false
    }
  }

  function completeOrAdvancePlayback(): void {
    if (isMoving || state.playbackCourseFinished) return
    if (isOnLastPlaybackFrame.value) void finish()
    else goToPlaybackFrameIndex(state.currentIndex + 1)
  }

  function goNext(): void {
    const { visit } = state
    const proceed = () => {
      if (visit === state.visit) completeOrAdvancePlayback()
    }
    if (gate.value?.onGoNext) gate.value.onGoNext(proceed)
    else if (!isNextDisabled.value) proceed()
  }

  const api: LmsPlayerApi & StepSlot = reactive({
    course,
    frames,
    currentIndex: computed(() => state.currentIndex),
    isOnLastPlaybackFrame,
    enrollmentId: computed(() => run.enrollmentId),
    identifierToken: computed(() => settings.identifierToken),
    isStepValidationEnabled,
    userForPlaybackAttendance: computed(
      () => settings.traineeActor ?? (settings.identifierToken ? null : (page.user ?? null)),
    ),
    progressOf: run.progressOf,
    recordProgress: run.record,
    completeOrAdvancePlayback,
    async rollbackPlaybackToPreviousRangedVideoAfterGateTimeout() {
      const { visit } = state
      const index = frames.value.findLastIndex(
        (one, at) => at < state.currentIndex && one.kind === 'step' && isRangedLmsVideoItem(one.item),
      )
      const target = frames.value[index]
      if (target?.kind !== 'step') return { rolledBack: false }
      await run.record(actionOn(target.item, 'SEGMENT_ROLLBACK')).catch(() => {})
      // The trainee may have gone back by themselves meanwhile.
      if (visit !== state.visit) return { rolledBack: false }
      goToPlaybackFrameIndex(index, { skipStepCompletedOnLeave: true })
      state.isRolledBack = true
      return { rolledBack: true }
    },
    register: (registered: RegisteredStep) => (step.value = registered),
    unregister(registered: RegisteredStep) {
      if (step.value === registered) step.value = undefined
    },
  })
  provide(playerKey, api)

  let resumed = ''
  /** Once for each enrollment: to where the trainee left it. */
  function resume(earliest = 0): void {
    const key = `${settings.relatedLmsCourse._id}|${run.enrollmentId}`
    if (!run.enrollmentId || key === resumed) return
    resumed = key
    const index = resumeIndex(course.value, frames.value, run.progress.byItem)
    state.currentIndex = Math.max(index, earliest)
  }

  let newest = 0
  async function load(): Promise<void> {
    const call = ++newest
    Object.assign(state, { isLoading: true, hasFailed: false })
    try {
      await begin(() => call === newest)
    } catch {
      if (call === newest) state.hasFailed = true
    }
    if (call === newest) state.isLoading = false
  }

  async function begin(isNewest: () => boolean): Promise<void> {
    const played = copyOf(settings.relatedLmsCourse)
    await sizeWholePdfs(played, settings.identifierToken)
    if (!isNewest()) return
    course.value = played
    frames.value = getPlaybackFrames(played)
    state.playbackCourseFinished = isCompletionStored = false
    if (!frames.value[state.currentIndex]) state.currentIndex = 0
    if (!frames.value.length) return
    await run.ensureEnrollment()
    await run.readProgress()
    if (!isNewest()) return
    resume()
    state.visit++
    enterFrame()
  }
  watch(
    () => {
      const { _id, sections, flattenedCourseItems } = settings.relatedLmsCourse
      return JSON.stringify([_id, sections, flattenedCourseItems])
    },
    load,
    { immediate: true },
  )
  // An enrollment that couldn't be begun at first may have steps from another day.
  watch(
    () => run.enrollmentId,
    async () => {
      if (state.isLoading || state.hasFailed) return
      const isRead = await run.readProgress().then(
        () => true,
        () => false,
      )
      if (!isRead) return
      const { currentIndex } = state
      const itemBefore = frame.value?.kind === 'step' ? frame.value.item : undefined
      // What was done since then is on its way: nobody is sent back.
      resume(currentIndex)
      if (state.currentIndex === currentIndex) return
      state.visit++
      enterFrame(itemBefore)
    },
  )

  return reactive({
    state,
    api,
    run,
    frame,
    step,
    gate,
    progress: computed(() => progressAt(weights.value, state.currentIndex)),
    ticks: computed(() => progressTicks(frames.value, weights.value)),
    isOnLastPlaybackFrame,
    isPrevDisabled,
    isNextDisabled,
    load,
    goNext,
    async goPrev(): Promise<void> {
      const { visit } = state
      // The answers to a quiz that wasn't handed in go with it.
      if (hasUnsavedWork() && !(await mayLeave())) return
      if (visit === state.visit) goToPlaybackFrameIndex(state.currentIndex - 1)
    },
    /** Before the player is closed. */
    leave: () => inBackground(reportStep()),
  })
}
