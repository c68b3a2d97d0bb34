import { computed, inject, onBeforeUnmount, reactive, type InjectionKey } from 'vue'
import type {
  LmsAttendanceCheckpointItem,
  LmsCourse,
  LmsCourseItem,
  LmsGateSource,
  LmsItemProgress,
} from '../course/lmsItemModel'
import type { LmsPlaybackFrame, LmsStepFrame } from '../playback/frames'
import type { LmsItemAction, LmsRuntimeIntent, LmsRuntimeResult } from './enrollmentRuntime'

/**
 * What a step of the player can use, and what it offers. A step is a component in `steps/` that gets its frame
 * as the prop `frame`; every frame, also the next page of a PDF, gets a component of its own. With
 * `useStepGate` it holds the trainee until they have done what it asks for.
 */
export interface LmsPlayerApi {
  readonly course: LmsCourse
  readonly frames: readonly LmsPlaybackFrame[]
  readonly currentIndex: number
  readonly isOnLastPlaybackFrame: boolean
  /** Nothing while the run isn't recorded. */
  readonly enrollmentId: string | null
  /** The content token on the page for visitors without an account. */
  readonly identifierToken: string | undefined
  /** Whether steps hold their trainee: always for trainees, by a switch in the preview. */
  readonly isStepValidationEnabled: boolean
  /** Who has to prove that they are there. */
  readonly userForPlaybackAttendance: object | null
  /** How far the trainee has got with an item, once that has been read. */
  progressOf(item: LmsCourseItem): Promise<LmsItemProgress | undefined>
  recordProgress(intent: LmsRuntimeIntent): Promise<LmsRuntimeResult>
  /** Leaves the step as completed: to the next frame, or out of the course on the last one. */
  completeOrAdvancePlayback(): void
  /** Back to the part of a video before a checkpoint that was missed. */
  rollbackPlaybackToPreviousRangedVideoAfterGateTimeout(
    checkpoint: LmsAttendanceCheckpointItem,
  ): Promise<{ rolledBack: boolean }>
}

interface GateHints {
  showScrollToContinueHint?: boolean
  showTimeToContinueHint?: boolean
  showVideoWatchToContinueHint?: boolean
  showPressNextHint?: boolean
  showAnswerAllQuestionsHint?: boolean
  showRetryBeforeContinueHint?: boolean
}

/** All of these may read reactive state: the player follows it. */
export interface LmsStepGate {
  source: LmsGateSource
  /** Whether there is anything to hold the trainee for. Steps that are skippable never hold anybody. */
  applies?(): boolean
  /** While true, Next is disabled. */
  blocksNextButton(): boolean
  /** Next was pressed. Without it, that leads on; with it, the step decides when `proceed` is called. */
  onGoNext?(proceed: () => void): void
  /** Whether a trainee who leaves by another way than Next has done the step; by default, when Next isn't blocked. */
  isMet?(): boolean
  /** A checkpoint that was missed is never reported as done, whichever way it is left. */
  hasTimedOut?(): boolean
  /** Sent when the step is reported as done, with or without a gate. */
  completion?(): Pick<LmsItemAction, 'performedQuiz' | 'presentWithinSec'>
  /** Why the trainee is held, for the step's own texts. */
  hints?(): GateHints
  /** State that helps an author to see in the preview why a step holds. */
  details?(): Record<string, unknown>
}

export interface RegisteredStep extends LmsStepGate {
  /** Whether the gate is in force. */
  isGated(): boolean
}

export interface StepSlot {
  register(step: RegisteredStep): void
  unregister(step: RegisteredStep): void
}

export const playerKey: InjectionKey<LmsPlayerApi & StepSlot> = Symbol('lmsPlayer')

function playerAround() {
  const player = inject(playerKey)
  if (!player) throw new Error('A step needs the course player around it')
  return player
}

export const usePlayer = (): LmsPlayerApi => playerAround()

export interface StepGateState {
  /** Whether the step holds its trainee now. */
  readonly applies: boolean
  /** Empty while it doesn't. */
  readonly hints: GateHints
}

/**
 * Makes a component a step of the player.
 *
 * @example
 * const gate = useStepGate(frame, {
 *   source: 'lmsSlideTime',
 *   blocksNextButton: () => !stay.isOver,
 *   hints: () => ({ showTimeToContinueHint: !stay.isOver }),
 * })
 * const stay = useMinimumStay(frame, gate)
 */
export function useStepGate({ item }: LmsStepFrame, step: LmsStepGate): StepGateState {
  const player = playerAround()
  const applies = computed(
    () => player.isStepValidationEnabled && !item.skippable && (step.applies?.() ?? true),
  )
  const registered: RegisteredStep = { ...step, isGated: () => applies.value }
  player.register(registered)
  onBeforeUnmount(() => player.unregister(registered))
  return reactive({ applies, hints: computed(() => (applies.value && step.hints?.()) || {}) })
}
