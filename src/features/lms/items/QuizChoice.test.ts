/*
 * Mounts QuizChoice with a stub in place of the quiz chooser. The stub exposes the `ownerEntity`
 * it was given as `owner`; a test writes to that as the chooser would, waits a tick, and reads the
 * record or the text.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import type { QuizOwner } from '@/features/training-content'
import type { QuizInfo } from '../course/lmsItemModel'
import QuizChoice from './QuizChoice.vue'

let owner: QuizOwner
vi.mock('@/features/training-content', () => ({
  ChooseOnlineTrainingQuiz: defineComponent({
    props: ['ownerEntity'],
    setup: (props: { ownerEntity?: QuizOwner }) => () => {
      // Set while rendering and not in setup, so that `owner` is the newest one after a re-render.
      owner = props.ownerEntity!
      return h('div', owner.quizInfo?.numberOfQuestion)
    },
  }),
}))

const quizSpecRef = { _id: 'quiz', name: 'Quiz' }

function show(isCheckpoint: boolean, quizInfo: QuizInfo | null) {
  const record = reactive({ quizInfo })
  const view = mount(
    defineComponent(
      () => () =>
        h(QuizChoice, {
          course: {},
          isCheckpoint,
          modelValue: record.quizInfo,
          'onUpdate:modelValue': (info?: QuizInfo | null) => void (record.quizInfo = info ?? null),
        }),
    ),
  )
  return { record, view }
}

it.each([true, false])(
  'what is typed before a quiz is chosen belongs to it (checkpoint: %s)',
  async (isCheckpoint) => {
    const { record, view } = show(isCheckpoint, null)
    owner.quizInfo = { ...owner.quizInfo, numberOfQuestion: 7 }
    await nextTick()
    expect(view.text()).toBe('7')
    expect(record.quizInfo?.quizSpecRef ?? null).toBeNull()
    owner.quizInfo = { ...owner.quizInfo, quizSpecRef }
    await nextTick()
    // The 7 from before the choice survives it. No test line sets 100, so that score comes from
    // the component.
    expect(record.quizInfo).toEqual({ quizSpecRef, numberOfQuestion: 7, requiredScore: 100 })
  },
)

it('a quiz that is not necessary is taken back', async () => {
  const { record } = show(false, { quizSpecRef, numberOfQuestion: 3, requiredScore: 80 })
  owner.quizRequired = false
  await nextTick()
  expect(record.quizInfo).toBeNull()
  // The refusal clears the record but is not itself remembered: `quizRequired` reads true again.
  expect(owner.quizRequired).toBe(true)
  expect(owner.quizInfo?.quizSpecRef).toBeNull()
})
