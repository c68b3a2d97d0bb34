/*
 * Mounts the duration sections on a hand-made session form, types into their inputs as a user
 * would, and reads the outcome from the reactive session, the page's text and the toasts. The show
 * helper builds the form and collects the writers that join the save, so that a test can run them
 * itself.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { sharedConstants } from '@/core/sharedConstants'
import { toasts } from '@/ui/messages/myalert'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import { provideTrainingSession, type SessionForm, type SessionWriter } from '../training/sessionForm'
import type { SessionSpec, TrainingSession } from '../training/trainingSession'
import SessionDuration from './SessionDuration.vue'
import SpecDuration from './SpecDuration.vue'

// Missing in the test's DOM.
vi.stubGlobal('visualViewport', new EventTarget())

// The tests compare English wording and type dates with the day first, so language, locale and
// texts must be set before anything is mounted.
beforeAll(async () => {
  sharedConstants.setConstants('en', 'en-GB')
  await useRealTexts('en')
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
})

const specs: SessionSpec[] = [
  { _id: 'a', defaultTrainingCategories: [{ _id: 'a.1', name: 'Exits', defaultDurationMins: 60 }] },
  { _id: 'b' },
]

function show(fields: TrainingSession, beingEdited = true) {
  const trainingSession = reactive<TrainingSession>(fields)
  const writers: SessionWriter[] = []
  const form = reactive({
    trainingSession,
    screen: { countFrom: vi.fn() },
    selectedTrainingSpecs: specs,
    isNew: true,
    beingEdited,
    minTrainingDurationInMinutesForAlert: 60,
    onSpecsChosen: () => () => {},
    joinSave(writer: SessionWriter) {
      writers.push(writer)
      return () => {}
    },
  }) as unknown as SessionForm
  // Provided values reach descendants only, so the form is provided in a parent of the sections.
  // Each training gets a section of its own.
  const host = defineComponent(() => {
    provideTrainingSession(form)
    return () => [h(SessionDuration), specs.map((trainingSpec) => h(SpecDuration, { trainingSpec }))]
  })
  // Focus and blur work only on elements that are in the document.
  const view = mount(host, { attachTo: document.body, global: { plugins: [vuetify, texts] } })
  return {
    view,
    form: form as { beingEdited: boolean },
    trainingSession,
    write: () => writers.forEach(({ write }) => write(trainingSession)),
    minutes: () => specs.map(({ _id }) => trainingSession.specDurations?.[_id!]?.duration),
    async type(name: string, text: string) {
      const input = await vi.waitFor(() => view.get<HTMLInputElement>(`input[name="${name}"]`))
      // Without focus, a later blur() would fire no event, and the typed value would never count
      // as finished.
      input.element.focus()
      await input.setValue(text)
      return input.element
    },
  }
}

test('minutes and dates follow what was typed once the user has finished with it', async () => {
  const { view, trainingSession, minutes, type } = show({
    dueDate: new Date(2026, 0, 5, 9).getTime(),
    endDate: new Date(2026, 0, 5, 18).getTime(),
    durationInMilliseconds: 95 * 60_000,
  })
  expect(minutes()).toEqual([48, 48])

  const total = await type('sessionLength', '45')
  expect(minutes()).toEqual([48, 48])
  total.blur()
  // Half of 45, cut off. Until the blur the old shares of 48 stood.
  expect(minutes()).toEqual([22, 22])
  expect(toasts.at(-1)?.message).toContain('at least 60 minutes')

  // The midnight that the first digit stands for on the way must not move the working day.
  const start = await type('dueDate', '06/01/2026 0')
  await view.get('input[name="dueDate"]').setValue('06/01/2026 08:30')
  start.blur()
  // 8:30 is before nine, so the working day starts with its full hour, 8, and ends nine hours
  // later.
  await vi.waitFor(() => expect(view.text()).toContain('8:00 - 17:00'))

  const spec = await type('spec-duration-b', '100')
  spec.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  // 22 minutes of the first training and 100 of the second make 122, which from 8:30 lead to
  // 10:32.
  expect(trainingSession).toMatchObject({
    durationInMinutes: 122,
    endDate: new Date(2026, 0, 6, 10, 32).getTime(),
  })
  expect(toasts.at(-1)?.message).toContain('122')
})

test('a session from elsewhere, which has a total only, is completed with the minutes of its trainings', () => {
  const { minutes, write } = show({ durationInMilliseconds: 120 * 60_000 }, false)
  expect(minutes()).toEqual([undefined, undefined])
  write()
  // The writers fill in what was missing: 120 minutes for two trainings.
  expect(minutes()).toEqual([60, 60])
})

test('the end follows again when editing was cancelled and begins anew', async () => {
  const { form, trainingSession } = show({ autoCalculateTrainingDuration: false, durationInMilliseconds: 1 })
  expect(trainingSession.autoCalculateTrainingDuration).toBe(true)
  form.beingEdited = false
  trainingSession.autoCalculateTrainingDuration = false
  // Vue batches changes: without this tick, beingEdited would go to false and back to true with no
  // difference for a watcher to see.
  await nextTick()
  form.beingEdited = true
  await nextTick()
  expect(trainingSession.autoCalculateTrainingDuration).toBe(true)
})
