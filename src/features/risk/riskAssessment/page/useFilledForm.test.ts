import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { type FormEditor, provideFormEditor } from '../editor/formEditor'
import { getChildByCode, rowsOf } from '../tree/elements'
import type { FilledForm } from '../tree/form'
import { storedFields } from '../tree/formHolder'
import { newFoodForm, template } from '../tree/testForms'
import { type FilledFormScreen, useFilledForm } from './useFilledForm'

const server = testServer()

/** Rolls the same numbers for the same seed. */
function diceOf(seed: number) {
  let state = seed
  return (sides: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff
    return Math.floor((state / 0x80000000) * sides)
  }
}

async function play(seed: number): Promise<void> {
  const roll = diceOf(seed)
  const expected = new Set<string>()
  let count = 0
  function word(): string {
    expected.add(`word${++count}`)
    return ` word${count}`
  }
  /** Typed since the row's own save, which was still running. */
  const late = new Set<string>()
  const wordsIn = (content: unknown): string[] => JSON.stringify(content).match(/word\d+/g) ?? []

  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  function changeByColleague(): void {
    const rows = Object(stored.data!.food).silo.data as Record<string, unknown>[]
    if (roll(2)) rows.unshift({ code: word(), completed: false })
    else rows[roll(rows.length)]![`note${count}`] = { name: 'Note', value: word() }
  }
  let isShaky = true
  server.answer = async ({ method, body }) => {
    const fate = isShaky && method === 'PUT' ? roll(8) : undefined
    await clock.wait(roll(750))
    if (fate === 0) return { status: 500 }
    if (method === 'PUT') stored = body as FilledForm
    else if (!roll(3)) changeByColleague()
    const answer = structuredClone(stored)
    await clock.wait(roll(750))
    return fate === 1 ? { status: 504 } : { body: answer }
  }

  let screen!: FilledFormScreen
  let editor!: FormEditor
  const setup = () => {
    screen = useFilledForm({
      opened: { template, templateNames: [], loaded: structuredClone(stored) },
      place: {},
      isRevisionHandled: true,
      checkFields: async () => true,
      inHand: () => editor.opened,
      onSaved() {},
    })
    editor = provideFormEditor({ form: screen.form!, host: screen })
    return () => ''
  }
  const view = mount(defineComponent({ setup }))
  const root = screen.form!.selectedElement!
  const typed = () => wordsIn(rowsOf(root).map(({ children }) => children.map(({ value }) => value)))

  const moves = [
    function type() {
      const item = editor.opened && getChildByCode(editor.opened, roll(2) ? 'dangers' : 'precautions')
      if (!item) return
      item.value = `${item.value ?? ''}${word()}`
      if (editor.isBusy) late.add(`word${count}`)
    },
    function rename() {
      screen.fields.name += word()
      void attempt(screen.save)
    },
    function openRow() {
      if (!editor.isBusy) late.clear()
      void editor.open(rowsOf(root)[roll(rowsOf(root).length)]!)
    },
    function addRow() {
      if (!editor.isBusy) late.clear()
      void editor.add(root.children[0]!)
    },
    function saveRow() {
      if (!editor.isBusy) late.clear()
      void editor.submit()
    },
    function cancelRow() {
      if (editor.isBusy) return
      const before = typed()
      editor.cancel()
      for (const one of before) if (!typed().includes(one)) expected.delete(one)
      const isKept = typed().some((one) => late.has(one))
      expect(isKept, `${seed}: half of what was cancelled is stored`).toBe(false)
      late.clear()
    },
  ]
  const played = Array.from({ length: 10 }, () => moves[roll(moves.length)]!)
  for (const move of played) {
    move()
    await vi.advanceTimersByTimeAsync(roll(2) * roll(1500))
  }
  await vi.advanceTimersByTimeAsync(20_000)
  isShaky = false
  void editor.leave()
  await vi.advanceTimersByTimeAsync(5000)
  // What the page says is unsaved can be saved.
  if (hasUnsavedWork()) void attempt(screen.saveAll)
  await vi.advanceTimersByTimeAsync(5000)

  const story = `${seed}: ${played.map(({ name }) => name).join(', ')}`
  expect(new Set(wordsIn(stored)), story).toEqual(expected)
  expect(stored.data, story).toEqual(storedFields(screen.form!).data)
  expect(hasUnsavedWork(), story).toBe(false)
  view.unmount()
}

test('what was typed and not cancelled is stored, or said to be unsaved, in whatever order it happens', async () => {
  vi.useFakeTimers()
  const permissionsMap = { RISKASSESSMENT_MODIFY_CREATEDBY_SELF: true }
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap } })
  for (let seed = 1; seed <= 250; seed++) await play(seed)
})
