/*
 * Mounts a step component with a reactive player whose methods are mocks, so that a test can both
 * drive the step and see what it asked for. The step gets the player by injection and registers
 * with it; the helpers returned here read that registration, and so work only while there is one.
 */
import { mount } from '@vue/test-utils'
import { reactive, shallowRef, type Component } from 'vue'
import { vi } from 'vitest'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { LmsCourseItem } from '../../course/lmsItemModel'
import type { LmsStepFrame } from '../../playback/frames'
import { playerKey, type LmsPlayerApi, type RegisteredStep } from '../playerApi'

const frameOf = (item: LmsCourseItem): LmsStepFrame => ({
  kind: 'step',
  item,
  pdfSlot: null,
  section: null,
  group: null,
})

/**
 * Shows one step as the player does, for a test that plays the part of the trainee.
 *
 * @example const { view, step, player } = showStep(QuizStep, item)
 */
export function showStep(
  component: Component,
  item: LmsCourseItem,
  { next, ...settings }: Partial<LmsPlayerApi> & { next?: LmsCourseItem } = {},
) {
  const step = shallowRef<RegisteredStep>()
  // Without a next item the step stands on the last frame; with one there are two frames, and it
  // doesn't.
  const player = reactive({
    course: {},
    frames: [item, next].filter((one) => !!one).map(frameOf),
    currentIndex: 0,
    isOnLastPlaybackFrame: !next,
    enrollmentId: 'run',
    identifierToken: undefined,
    isStepValidationEnabled: true,
    userForPlaybackAttendance: null,
    progressOf: vi.fn<LmsPlayerApi['progressOf']>(async () => undefined),
    recordProgress: vi.fn<LmsPlayerApi['recordProgress']>(async () => ({ skipped: true, reason: 'preview' })),
    completeOrAdvancePlayback: vi.fn<() => void>(),
    rollbackPlaybackToPreviousRangedVideoAfterGateTimeout: vi.fn<() => Promise<{ rolledBack: boolean }>>(
      async () => ({ rolledBack: false }),
    ),
    register: (registered: RegisteredStep) => void (step.value = registered),
    unregister: () => void (step.value = undefined),
  })
  // Comes after the defaults, so a test can replace any of them, mocks included.
  Object.assign(player, settings)
  const view = mount(component, {
    attachTo: document.body,
    props: { frame: frameOf(item) },
    global: { plugins: [vuetify, texts], provide: { [playerKey as symbol]: player } },
  })
  const proceed = vi.fn<() => void>()
  return {
    view,
    player,
    proceed,
    // Read anew at each call, since a step may register again.
    step: () => step.value!,
    isHeld: () => step.value!.isGated() && step.value!.blocksNextButton(),
    // Each press hands over the same mock, so its calls add up over a test.
    pressNext: () => step.value!.onGoNext!(proceed),
  }
}
