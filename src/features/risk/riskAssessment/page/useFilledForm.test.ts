/*
 * Drives a mounted form screen and its row editor against a scripted server, and checks what ends
 * up stored, what is shown and what counts as unsaved. `open` mounts the two together; most tests
 * then type in a row, start saves without awaiting them, and move fake time on to reach a chosen
 * moment within a request. The server's copy is usually a local `stored` that a test also changes
 * directly, as a colleague would. One test plays seeded random moves, the others pin down single
 * situations. `server`, its `seen` list and the open dialogs are shared, so a test sets its own
 * answer before it opens a form.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { go, registerStates, useState } from '@/framework/router/router'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { type FormEditor, provideFormEditor } from '../editor/formEditor'
import { setForGood, startEditing } from '../tree/editing'
import { arrange, getChildByCode, rowsOf, type TreeElement } from '../tree/elements'
import type { FilledForm } from '../tree/form'
import { storedFields } from '../tree/formHolder'
import { changesLinks, storeElement } from '../tree/rowActions'
import { addFieldToBaseElementOverride } from '../tree/rowFields'
import { removeFile } from '../tree/rowFiles'
import { item, newFoodForm, riskRow, template } from '../tree/testForms'
import { type FilledFormOptions, type FilledFormScreen, useFilledForm } from './useFilledForm'

const server = testServer()

/** Rolls the same numbers for the same seed. */
function diceOf(seed: number) {
  // The mask keeps 31 bits, so the state is never negative and the quotient stays below 1: a roll
  // gives 0 to `sides - 1`. Seed 1 first becomes 1103527590, about 0.514 of the range, so
  // `roll(2)` gives 1 and `roll(8)` gives 4.
  let state = seed
  return (sides: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff
    return Math.floor((state / 0x80000000) * sides)
  }
}

/**
 * The loaded form is cloned, so a test can change its own copy as the server's without touching
 * what the page knows. `given` comes last and replaces the defaults above it.
 */
function open(given: Partial<FilledFormOptions> & { loaded?: FilledForm }) {
  let screen!: FilledFormScreen
  let editor!: FormEditor
  const setup = () => {
    screen = useFilledForm({
      opened: { template, templateNames: [], loaded: structuredClone(given.loaded) },
      place: {},
      checkFields: async () => true,
      areFieldsValid: () => true,
      // Read only when called: the editor is made after the screen, because it needs the screen as
      // its host.
      inHand: () => editor.opened,
      onSaved() {},
      ...given,
    })
    editor = provideFormEditor({ form: screen.form!, host: screen })
    return () => ''
  }
  const view = mount(defineComponent({ setup }))
  return { screen, editor, view }
}

/**
 * Plays ten random moves on one form with a slow, failing server and a busy colleague, then
 * compares the words stored with those that ought to be. The seed decides each roll, so a failing
 * game can be played again by its number.
 */
async function play(seed: number): Promise<void> {
  const roll = diceOf(seed)
  const expected = new Set<string>()
  let count = 0
  // A word is expected from the moment it is made; only a cancelled row takes it out again. The
  // number makes each one unique, and the leading space keeps it apart from the text it is added
  // to.
  function word(): string {
    expected.add(`word${++count}`)
    return ` word${count}`
  }
  /** Typed since the row's last save was asked for, which was still running. */
  const late = new Map<string, TreeElement>()
  const wordsIn = (content: unknown): string[] => JSON.stringify(content).match(/word\d+/g) ?? []

  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  function changeByColleague(): void {
    const rows = Object(stored.data!.food).silo.data as Record<string, unknown>[]
    // The key is worked out before `word()` counts on: with `count` at 4, the row gets `note4`
    // holding ` word5`. As the count only grows, no note replaces an earlier one.
    if (roll(2)) rows.unshift({ code: word(), completed: false })
    else rows[roll(rows.length)]![`note${count}`] = { name: 'Note', value: word() }
  }
  let isShaky = true
  server.answer = async ({ method, body }) => {
    // Of eight shaky saves, about one is refused before anything is stored (0) and one is stored
    // but answered with an error (1). The page can't tell from the failure alone which words the
    // server has.
    const fate = isShaky && method === 'PUT' ? roll(8) : undefined
    await clock.wait(roll(750))
    if (fate === 0) return { status: 500 }
    // A save replaces the whole form, so a page that doesn't merge first would wipe out the
    // colleague's words. The colleague strikes on about one in three of the other requests, before
    // the answer is copied.
    if (method === 'PUT') stored = body as FilledForm
    else if (!roll(3)) changeByColleague()
    // Copied before the second wait, so an answer may be out of date by the time it arrives.
    const answer = structuredClone(stored)
    await clock.wait(roll(750))
    return fate === 1 ? { status: 504 } : { body: answer }
  }

  // With the revision question already settled, no save in the game stops for a dialog.
  const { screen, editor, view } = open({ loaded: stored, isRevisionHandled: true })
  const root = screen.form!.selectedElement!
  // The words that are in the tree at this moment, whether stored or not.
  const typed = () => wordsIn(rowsOf(root).map(({ children }) => children.map(({ value }) => value)))

  const isBusy = () => !!editor.opened && editor.isBusy(editor.opened)
  const moves = [
    function type() {
      const item = editor.opened && getChildByCode(editor.opened, roll(2) ? 'dangers' : 'precautions')
      if (!item) return
      item.value = `${item.value ?? ''}${word()}`
      // Words typed while the row is busy are noted with their row, for `cancelRow` to check.
      if (isBusy()) late.set(`word${count}`, editor.opened!)
    },
    function rename() {
      screen.fields.name += word()
      void attempt(screen.save)
    },
    function openRow() {
      const row = rowsOf(root)[roll(rowsOf(root).length)]!
      // Asking for the row that is already open leaves the notes as they are.
      if (row !== editor.opened) late.clear()
      void editor.open(row)
    },
    function addRow() {
      late.clear()
      void editor.add(root.children[0]!)
    },
    function addPhoto() {
      const row = editor.opened
      const item = row && getChildByCode(row, 'preventive')
      // A photo is added only to an empty item that isn't busy, so no earlier word is replaced and
      // then missed at the end.
      if (!item || item.value || editor.isBusy(item)) return
      const id = word()
      void editor.run(item, async () => {
        await clock.wait(roll(3000))
        // The notes are dropped when the upload ends, not when it starts, because only then is the
        // row's save asked for.
        late.clear()
        setForGood(item, id)
        await storeElement(editor, row)
      })
    },
    function saveRow() {
      late.clear()
      void editor.submit()
    },
    function cancelRow() {
      if (isBusy()) return
      // Both are taken before the cancelling: the words to compare with, and the row, which may
      // not be open afterwards.
      const [before, { opened }] = [typed(), editor]
      editor.cancel()
      // Only words that really left the tree stop being expected. Those which an earlier save had
      // made part of the row remain, and must be stored at the end.
      for (const one of before) if (!typed().includes(one)) expected.delete(one)
      // A word typed during a save must go when the row is cancelled. If one is still in the tree,
      // the row was put back only in part.
      const isKept = !!opened && typed().some((one) => late.get(one) === opened)
      expect(isKept, `${seed}: half of what was cancelled is stored`).toBe(false)
      late.clear()
    },
  ]
  // All moves are drawn before the first is made, so the story in a failure message lists the
  // complete game.
  const played = Array.from({ length: 10 }, () => moves[roll(moves.length)]!)
  for (const move of played) {
    move()
    // Half of the time the first roll is 0 and the next move follows at once; otherwise up to a
    // second and a half passes, often less than a request takes.
    await vi.advanceTimersByTimeAsync(roll(2) * roll(1500))
  }
  // What is under way may still fail during these twenty seconds. After that the server is
  // reliable, so whatever is left over has to be stored by leaving the row or by saving all.
  await vi.advanceTimersByTimeAsync(20_000)
  isShaky = false
  void editor.leave()
  await vi.advanceTimersByTimeAsync(5000)
  // What the page says is unsaved can be saved.
  if (hasUnsavedWork()) void attempt(screen.saveAll)
  await vi.advanceTimersByTimeAsync(5000)

  const story = `${seed}: ${played.map(({ name }) => name).join(', ')}`
  // Equal sets rule out both mistakes: a word that was lost, typed or a colleague's, and a
  // cancelled word that came back. The next check demands that the page shows the same data as the
  // server has.
  expect(new Set(wordsIn(stored)), story).toEqual(expected)
  expect(stored.data, story).toEqual(storedFields(screen.form!).data)
  expect(hasUnsavedWork(), story).toBe(false)
  view.unmount()
}

// On a busy machine it takes longer than a test waits for a question.
beforeAll(() => import('@/ui/dialogs/QuestionDialog.vue'))
beforeEach(() => {
  // Time stands still unless a test moves it on, which lets a test act at a chosen moment within a
  // request.
  vi.useFakeTimers()
  const permissionsMap = { RISKASSESSMENT_MODIFY_CREATEDBY_SELF: true }
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap } })
})

test('what was typed and not cancelled is stored, or said to be unsaved, in whatever order it happens', async () => {
  // The games run one after another, as they share the server and the record of unsaved work.
  for (let seed = 1; seed <= 250; seed++) await play(seed)
})

/**
 * Waits until a dialog is open and closes the newest one. Where several questions follow each
 * other, the answers must be awaited in turn, or two of them could go to the same dialog.
 */
const answerDialog = async (answer: unknown) => (await vi.waitUntil(() => openDialogs.at(-1))).close(answer)

// Each case gives what is done to the row after typing, and what the revision's list of rows must
// then hold. A removed row leaves a marker in its place.
test.each<[string, (editor: FormEditor, save: () => void) => unknown, unknown[]]>([
  [
    'removed',
    async (editor) => {
      // Two questions come here: whether to remove the row, and then whether the change goes into
      // a new revision.
      void editor.remove(editor.opened!)
      await answerDialog(true)
      await answerDialog('revise')
    },
    ['__DISABLED'],
  ],
  [
    'removed while its own save is on its way',
    async (editor) => {
      void editor.submit()
      await answerDialog('revise')
      // Half of the second that a PUT takes, so the removal meets a save that the server has
      // stored but not yet answered.
      await vi.advanceTimersByTimeAsync(500)
      void editor.remove(editor.opened!)
      await answerDialog(true)
    },
    ['__DISABLED'],
  ],
  [
    'cancelled while the answer is on its way',
    async (editor, save) => {
      save()
      await answerDialog('revise')
      await vi.advanceTimersByTimeAsync(500)
      editor.cancel()
    },
    [expect.not.objectContaining({ precautions: expect.anything() })],
  ],
])('a new revision has nothing of what was typed in a row that is %s', async (_, act, rows) => {
  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  server.answer = async ({ method, body }) => {
    // Stored before the wait: what is cancelled or removed during that second is already in the
    // revision, and it takes another save to get it out.
    if (method === 'PUT') stored = { ...(body as FilledForm), _id: 'f2' }
    await clock.wait(method === 'PUT' ? 1000 : 0)
    return { body: structuredClone(stored) }
  }
  const { screen, editor, view } = open({ loaded: stored })
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  getChildByCode(editor.opened!, 'precautions')!.value = 'typed'
  await act(editor, () => void attempt(screen.save))
  await vi.advanceTimersByTimeAsync(5000)
  expect(stored._id).toBe('f2')
  expect(Object(stored.data!.food).silo.data).toEqual(rows)
  view.unmount()
})

// Each case gives the answer to the revision question, the status of the file's deletion, the
// writes in order and whether the form still names the file. A refused deletion needs a second
// PUT, which puts the file back in its row.
test.each([
  ['goes with it', 'update', 200, ['PUT', 'DELETE'], false],
  ['stays with the earlier revision', 'revise', 200, ['PUT'], false],
  ['stays in its row when it is not deleted', 'update', 500, ['PUT', 'DELETE', 'PUT'], true],
])('a file that is taken out of a row %s', async (_, answer, status, writes, isLeft) => {
  const holder = newFoodForm()
  getChildByCode(rowsOf(holder.selectedElement!)[0]!, 'precautions')!.value = 'file'
  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(holder) }
  // The list is shared by the tests, so requests of earlier ones have to go first.
  server.seen.length = 0
  server.answer = ({ method, path, body }) => {
    if (method === 'DELETE') return { status, body: { removed: true } }
    if (method === 'PUT') stored = body as FilledForm
    // The earlier revision still refers to the file, which is why no DELETE may follow in that
    // case.
    if (path.endsWith('revision')) stored = { ...stored, _id: 'f2', originalEntityId: 'f1' }
    return { body: structuredClone(stored) }
  }
  const { screen, editor, view } = open({ loaded: stored })
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  const removal = removeFile(editor, getChildByCode(editor.opened!, 'precautions')!)
  await answerDialog(answer)
  await removal
  const sent = server.seen.map(({ method }) => method)
  expect(sent.filter((method) => ['PUT', 'DELETE'].includes(method))).toEqual(writes)
  // With its quotes, only the complete value counts as a match.
  expect(JSON.stringify(stored).includes('"file"')).toBe(isLeft)
  view.unmount()
})

// `send` marks the form as changed before an ordinary save, but not when it is given `changes`. A
// refused restoring therefore leaves the record archived and nothing unsaved.
test('an assessment that could not be restored has nothing to lose', async () => {
  const loaded = { _id: 'f1', archived: true, ...storedFields(newFoodForm()) }
  server.answer = ({ method }) => (method === 'PUT' ? { status: 500 } : { body: structuredClone(loaded) })
  const { screen, view } = open({ loaded })
  await attempt(screen.resurrect)
  expect([screen.stored!.archived, hasUnsavedWork()]).toEqual([true, false])
  view.unmount()
})

test('a row that waits to be saved takes over what a colleague has changed in it', async () => {
  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  server.answer = async ({ method, body }) => {
    if (method === 'PUT') stored = body as FilledForm
    await clock.wait(100)
    return { body: structuredClone(stored) }
  }
  const { screen, editor, view } = open({ loaded: structuredClone(stored), isRevisionHandled: true })
  // Changed after the page was opened, so the page learns of it only when it reads the newest form
  // before saving.
  Object(stored.data!.food).silo.data[0].dangers.value = 'Flour dust'
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  getChildByCode(editor.opened!, 'precautions')!.value = 'Extraction'
  // Both saves are asked for without a pause. The first takes over the colleague's text while the
  // row's own save still waits, and that one must not bring the old text back.
  void attempt(screen.save)
  void editor.submit()
  await vi.advanceTimersByTimeAsync(1000)
  expect(Object(stored.data!.food).silo.data).toMatchObject([
    { dangers: { value: 'Flour dust' }, precautions: { value: 'Extraction' } },
  ])
  expect([editor.opened, screen.isUnsaved]).toEqual([undefined, false])
  view.unmount()
})

test('a row that was asked for during a save doesn’t open beside the one that was asked for after it', async () => {
  const loaded = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  server.answer = async ({ body }) => {
    await clock.wait(1000)
    return { body: body ?? loaded }
  }
  const { screen, editor, view } = open({ loaded, isRevisionHandled: true })
  const root = screen.form!.selectedElement!
  const [row] = rowsOf(root)
  await editor.add(root.children[0]!)
  getChildByCode(editor.opened!, 'precautions')!.value = 'Unfinished'
  // Not awaited: the new row has to be saved first, and each request takes a second. Half a second
  // later the user types on and then adds another row, which has to win over this earlier wish.
  void editor.open(row!)
  await vi.advanceTimersByTimeAsync(500)
  getChildByCode(editor.opened!, 'dangers')!.value = 'Wind'
  await editor.add(root.children[0]!)
  const { opened } = editor
  await vi.advanceTimersByTimeAsync(9000)
  expect(rowsOf(root).filter(({ editing }) => editing)).toEqual([opened])
  view.unmount()
})

// `revise` first lets the waiting save ask its question, as the revision question isn't settled
// yet. So `update` answers the row's question and `true` the one about the new revision, and the
// writes come in the same order.
test('a new revision is asked for while a row still waits to ask about one: both in turn', async () => {
  const loaded = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  server.seen.length = 0
  server.answer = ({ body }) => ({ body: structuredClone(body ?? loaded) })
  const { screen, editor, view } = open({ loaded })
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  getChildByCode(editor.opened!, 'precautions')!.value = 'typed'
  void editor.leave()
  void attempt(screen.revise)
  for (const answer of ['update', true]) await answerDialog(answer)
  await vi.advanceTimersByTimeAsync(1000)
  const writes = server.seen.filter(({ method }) => method === 'PUT')
  expect(writes.map(({ path }) => path)).toEqual(['tulan/form', 'tulan/form/revision'])
  view.unmount()
})

test('a row that was left is taken to a colleague’s revision, with a question once nobody types', async () => {
  const loaded: FilledForm = { _id: 'f1', revisionNumber: 1, ...storedFields(newFoodForm()) }
  const earlier = { ...loaded, archived: true }
  let later: FilledForm = { ...loaded, _id: 'f2', revisionNumber: 2 }
  // The list holds both revisions, while a single read gives the archived one for `f1` and the
  // later one otherwise. That is how the page finds out that its form was replaced.
  server.answer = ({ method, path, body }) => {
    if (method === 'PUT') later = body as FilledForm
    const record = path.endsWith('f1') ? earlier : later
    return { body: structuredClone(path.endsWith('query') ? { list: [earlier, later] } : record) }
  }
  const { screen, editor, view } = open({ loaded, isRevisionHandled: true })
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  getChildByCode(editor.opened!, 'precautions')!.value = 'typed'
  void editor.leave()
  // Typing goes on for two and a half seconds with half a second between inputs, and no question
  // may interrupt it. It comes only after the last input.
  for (let letter = 0; letter < 5; letter++) {
    await vi.advanceTimersByTimeAsync(500)
    window.dispatchEvent(new Event('input'))
  }
  expect(openDialogs).toHaveLength(0)
  await answerDialog(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect([later._id, precautionsOf(later)]).toEqual(['f2', 'typed'])
  view.unmount()
})

test('rows that are left during a save are stored by one more, and after a deletion that was refused', async () => {
  const rows = ['a', 'b', 'c', 'd'].map((code) => ({ code, completed: false }))
  const data = { food: { silo: { name: 'silo', data: rows } } }
  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()), data }
  const writes: string[] = []
  // Reads are answered at once and writes take half a second. A write is noted when it starts, so
  // refused ones are in the list too.
  server.answer = async ({ method, body }) => {
    if (method !== 'GET') {
      writes.push(method)
      await clock.wait(500)
    }
    if (method === 'PUT') stored = body as FilledForm
    return method === 'DELETE' ? { status: 500 } : { body: structuredClone(stored) }
  }
  const { screen, editor, view } = open({ loaded: stored, isRevisionHandled: true })
  // Opening a row leaves the one before. The first row's save starts after about 100 ms and takes
  // 500, so the other three are left while it runs and share the second PUT.
  async function fillIn(word: string): Promise<void> {
    for (const row of rowsOf(screen.form!.selectedElement!)) {
      await editor.open(row)
      for (const code of ['dangers', 'precautions']) getChildByCode(row, code)!.value = word
      await vi.advanceTimersByTimeAsync(100)
    }
    await editor.leave()
  }
  const isStored = (word: string) =>
    (Object(stored.data!.food).silo.data as Row[]).every(({ dangers }) => dangers?.value === word)

  await fillIn('first')
  await vi.advanceTimersByTimeAsync(5000)
  // `splice(0)` also empties the list, so the next check sees only its own writes.
  expect([writes.splice(0), isStored('first'), screen.isUnsaved]).toEqual([['PUT', 'PUT'], true, false])

  // As a double click does.
  for (const press of [screen.saveAll, screen.saveAll]) void attempt(press)
  await vi.advanceTimersByTimeAsync(5000)
  // `save` marks the form as changed, so a press sends a PUT even if nothing differs. The second
  // press must not add another.
  expect(writes.splice(0)).toEqual(['PUT'])

  // The rows are filled in while the deletion is on its way. Their saves wait for it, and once it
  // is refused a single PUT stores them all.
  void attempt(screen.remove)
  await fillIn('second')
  await vi.advanceTimersByTimeAsync(5000)
  expect([writes, isStored('second'), screen.isUnsaved]).toEqual([['DELETE', 'PUT'], true, false])
  view.unmount()
})

test.each([
  ['still waits to ask about a revision', false, ['DELETE']],
  ['is on its way', true, ['PUT', 'DELETE']],
])('a form is deleted while a row of it %s', async (_, isRevisionHandled, writes) => {
  const loaded = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  const done: string[] = []
  server.answer = async ({ method, body }) => {
    // The PUT is the slowest, so after half a second it is still on its way. The deletion has to
    // wait for its end, and `done` shows the order in which the writes finished.
    await clock.wait({ GET: 100, PUT: 3000, DELETE: 1000 }[method]!)
    if (method !== 'GET') done.push(method)
    return { body: method === 'DELETE' ? { removed: true } : structuredClone(body ?? loaded) }
  }
  const { screen, editor, view } = open({ loaded, isRevisionHandled })
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  getChildByCode(editor.opened!, 'precautions')!.value = 'typed'
  void editor.leave()
  await vi.advanceTimersByTimeAsync(500)
  void attempt(screen.remove)
  await vi.advanceTimersByTimeAsync(9000)
  await vi.waitUntil(() => done.length >= writes.length)
  // As a photo does that was still on its way.
  void attempt(screen.save)
  // A save asked for after the deletion must neither write the form again nor open a question.
  await vi.advanceTimersByTimeAsync(5000)
  expect([done, openDialogs.length]).toEqual([writes, 0])
  view.unmount()
})

const incident = { _id: 'incident', type: 'INCIDENT' }
test.each([
  ['saveAll', undefined],
  ['revise', true],
  // Asked because of another row, which was left.
  ['save', 'revise'],
] as const)('%s, answered with %s, tells the linked records of an open row', async (action, answer) => {
  const loaded: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  rowOf(loaded).stemmer = { name: 'Related', value: [incident] }
  server.seen.length = 0
  server.answer = ({ body }) => ({ body: structuredClone(body ?? loaded) })
  // Only `save` starts with the revision question open; its answer `revise` leads to the same path
  // as the button for a new revision.
  const { screen, editor, view } = open({ loaded, isRevisionHandled: action !== 'save' })
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  getChildByCode(editor.opened!, 'dangers')!.value = 'Wind'
  void attempt(() => screen[action]())
  if (answer) await answerDialog(answer)
  await vi.advanceTimersByTimeAsync(1000)
  const told = server.seen.find(({ path }) => path.endsWith('add-to-stemming/incident/INCIDENT'))
  // The linked record is told of the form and of the row's new name, which is the text typed in
  // `dangers`.
  expect(told?.body).toMatchObject([{ _id: 'f1' }, { name: 'Wind' }])
  view.unmount()
})

// Linked records matter when the row's `dangers` text changes while there are some, or when the
// links themselves change. Other items, or a row without links, need no waiting.
test.each([
  ['dangers', [incident], true],
  ['dangers', [], false],
  ['precautions', [incident], false],
  ['stemmer', [incident], true],
])(
  'a row whose “%s” was changed waits for its linked records %j to hear of it: %s',
  (code, value, answer) => {
    const row = arrange(
      riskRow([item('dangers', { value: 'Dust' }), item('precautions'), item('stemmer', { value })]),
    )
    // Editing starts before the value is set, so that the new value counts as a change.
    startEditing(row)
    getChildByCode(row, code)!.value = code === 'stemmer' ? [] : 'Typed'
    expect(changesLinks(row)).toBe(answer)
  },
)

test('a field is added to the row fields that a colleague has chosen meanwhile', async () => {
  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  server.answer = ({ method, body }) => {
    if (method === 'PUT') stored = body as FilledForm
    return { body: structuredClone(stored) }
  }
  const { screen, view } = open({ loaded: stored, isRevisionHandled: true })
  // The first save below brings the colleague's fields to the page. The added field then goes
  // behind them instead of replacing them.
  stored = { ...stored, baseElementOverride: riskRow([item('dangers'), item('severity')]) }
  screen.fields.name = 'Bakery 2'
  await screen.save()
  addFieldToBaseElementOverride(screen.form!, item('legislation'), [])
  await screen.save()
  expect(stored.baseElementOverride!.children!.map(({ code }) => code)).toEqual([
    'dangers',
    'severity',
    'legislation',
  ])
  view.unmount()
})

test('a form that was made on this page keeps what others add to it, and is unsaved only where it differs', async () => {
  let stored: FilledForm = {}
  server.answer = ({ method, body }) => {
    if (method === 'PUT') stored = { ...(body as FilledForm), _id: 'f1' }
    return { body: structuredClone(stored) }
  }
  let areValid = true
  const { screen, view } = open({ areFieldsValid: () => areValid })
  for (const name of ['First', 'Second', 'Third']) {
    screen.fields.name = name
    await screen.save()
    // Added once, after the first save, on the server only. The second and third save must carry
    // it along although the page never set it.
    stored.entityRef ??= { _id: 'added' }
  }
  expect(stored).toMatchObject({ name: 'Third', entityRef: { _id: 'added' } })

  // Fields that may not be sent are left out, so the server keeps `Third` while the page shows an
  // empty name as unsaved. Typing the stored name again settles it without a save.
  areValid = false
  screen.fields.name = ''
  await screen.save()
  expect([stored.name, screen.isUnsaved]).toEqual(['Third', true])
  screen.fields.name = 'Third'
  expect(screen.isUnsaved).toBe(false)
  view.unmount()
})

const day = 86_400_000
/**
 * Dates are written as day numbers: `datesOf(10, 110)` is day 10 with the next assessment on day
 * 110.
 */
const datesOf = (from: number, next: number) => ({
  userSpecifiedCreationDate: from * day,
  nextMandatoryDate: next * day,
})
/** The next assessment is due a hundred days later. */
function keepForm(form: FilledForm): { stored: FilledForm; isRefused: boolean } {
  // The returned object is the one that the server answers from, so a test can change the stored
  // form or refuse saves midway.
  const kept = { stored: form, isRefused: false }
  server.answer = async ({ method, path, body }) => {
    await clock.wait(1000)
    if (path.includes('next-mandatory-date')) return { body: { nextMandatoryDate: Number(body) + 100 * day } }
    if (method === 'PUT' && kept.isRefused) return { status: 400, body: {} }
    const { userSpecifiedCreationDate: date } = Object(body) as FilledForm
    // The proposed date comes first, so a date that was sent replaces it. A form saved for day 10
    // without a next date gets day 110.
    if (method === 'PUT') kept.stored = { nextMandatoryDate: date! + 100 * day, ...Object(body), _id: 'f1' }
    return { body: structuredClone(kept.stored) }
  }
  return kept
}
async function moveTo({ fields, calculateNextDate }: FilledFormScreen, from: number): Promise<number> {
  fields.userSpecifiedCreationDate = from * day
  calculateNextDate()
  await vi.advanceTimersByTimeAsync(5000)
  return fields.nextMandatoryDate! / day
}
async function saved({ save }: FilledFormScreen): Promise<void> {
  void attempt(save)
  await vi.advanceTimersByTimeAsync(5000)
}

// Day 110 is just what the server proposes for day 10, so it moves along to 120 and 130. Day 90
// isn't, so it counts as chosen and stays.
test.each([
  ['proposed', 110, [120, 130]],
  ['chosen by somebody', 90, [90, 90]],
])('the next date was %s as the date of a stored form moves', async (_, next, expected) => {
  // Without a company no next date is asked for at all.
  const form = { _id: 'f1', name: 'Bakery', companyRefs: [{ _id: 'mill' }], ...storedFields(newFoodForm()) }
  const { stored: loaded } = keepForm({ ...form, ...datesOf(10, next) })
  const { screen, view } = open({ loaded, isRevisionHandled: true })
  const first = await moveTo(screen, 20)
  await saved(screen)
  expect([first, await moveTo(screen, 30)]).toEqual(expected)
  view.unmount()
})

test('the next date follows a date that moves during the first save, and one that a colleague has moved', async () => {
  const kept = keepForm({})
  const { screen, view } = open({ place: { company: { _id: 'mill' } } })
  screen.fields.userSpecifiedCreationDate = 10 * day
  void attempt(screen.save)
  // The first save is on its way here, so the date moves to day 20 after day 10 was sent. The next
  // date must be 120, not the 110 that belongs to the answer.
  await vi.advanceTimersByTimeAsync(500)
  expect(await moveTo(screen, 20)).toBe(120)
  await saved(screen)
  // The colleague's day 50 is taken over before the page sends its own form, so it has to be
  // shown, and day 60 must lead to 160, even where the save is then refused.
  for (const isRefused of [false, true]) {
    Object.assign(kept.stored, datesOf(50, 150))
    Object.assign(kept, { isRefused })
    screen.fields.name += 'Bakery'
    await saved(screen)
    expect([screen.fields.nextMandatoryDate, await moveTo(screen, 60)]).toEqual([150 * day, 160])
    await saved(screen)
  }
  view.unmount()
})

type Row = Record<string, { name?: string; value: unknown }>
/**
 * Tests further up use these too, which works because their bodies run after the whole module. The
 * table below reads `precautionsOf` at once, so it has to come later.
 */
const rowOf = (form: FilledForm): Row => Object(form.data!.food).silo.data[0]
const precautionsOf = (form: FilledForm) => rowOf(form).precautions!.value

test.each([
  ['the name', ({ name }: FilledForm) => name, (form: FilledForm) => (form.name = 'Corrected')],
  ['a part of a row', precautionsOf, (form: FilledForm) => (rowOf(form).precautions!.value = 'Corrected')],
])('%s that a colleague corrects after a save had no answer stays so', async (what, read, correct) => {
  let stored: FilledForm = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  let isLost = true
  server.answer = ({ method, body }) => {
    if (method === 'PUT') stored = body as FilledForm
    // While answers are lost, the PUT is stored all the same and the page only sees a failure.
    return method === 'PUT' && isLost ? null : { body: structuredClone(stored) }
  }
  const { screen, editor, view } = open({ loaded: stored, isRevisionHandled: true })
  async function saveAll(): Promise<void> {
    void attempt(screen.saveAll)
    await vi.advanceTimersByTimeAsync(60_000)
  }
  await editor.open(rowsOf(screen.form!.selectedElement!)[0]!)
  for (const code of ['dangers', 'precautions']) getChildByCode(editor.opened!, code)!.value = 'Typed'
  if (what === 'the name') screen.fields.name = 'Mill'
  await saveAll()
  isLost = false
  // The correction is made to what the page had sent. On the next save `readNewest` recognises the
  // sent form in spite of it and takes that as known, so the correction counts as the colleague's
  // change and isn't overwritten.
  correct(stored)
  await saveAll()
  expect([read(stored), rowOf(stored).dangers!.value]).toEqual(['Corrected', 'Typed'])
  view.unmount()
})

test('the page of a new revision opens only where nothing is left to store', async () => {
  const loaded = { _id: 'f1', name: 'Bakery', ...storedFields(newFoodForm()) }
  let onTheWay = () => {}
  const url = '/form/:formId?isRevisionBeingCreated'
  // The resolve runs while the page of the revision is being opened, which gives the `late` case
  // its moment to type.
  registerStates([{ name: 'opened' }, { name: 'form-detail', url, resolve: { header: () => onTheWay() } }])
  await go('opened')
  const type = ({ fields }: FilledFormScreen) => (fields.name = 'Typed on')
  // The case without typing comes last, as it is the one that leaves the `opened` state, where the
  // others must start and stay.
  for (const typed of ['invalid', 'refused', 'late', undefined]) {
    server.answer = async ({ method, path, body }) => {
      await clock.wait(500)
      // Only a save in place is refused; the path of a new revision ends differently, so the
      // revision itself is made.
      if (typed === 'refused' && method === 'PUT' && path.endsWith('/form')) return { status: 500 }
      return { body: method === 'PUT' ? { ...(body as FilledForm), _id: 'f2' } : structuredClone(loaded) }
    }
    const shown: string[] = []
    const onSaved = ({ _id }: FilledForm) => void shown.push(_id!)
    const { screen, view } = open({ loaded, onSaved, areFieldsValid: () => typed !== 'invalid' })
    onTheWay = () => void (typed === 'late' && type(screen))
    void attempt(screen.revise)
    await answerDialog(true)
    // The newest form is read in the first half second, so at 700 ms the revision is on its way
    // and what is typed now isn't part of it.
    await vi.advanceTimersByTimeAsync(700)
    if (typed && typed !== 'late') type(screen)
    await vi.advanceTimersByTimeAsync(5000)
    // With something left to store, the user stays here and `onSaved` hands over the revision.
    // Otherwise its page opens and `onSaved` isn't called.
    expect([useState().name, shown, screen.isUnsaved], typed).toEqual(
      typed ? ['opened', ['f2'], true] : ['form-detail', [], false],
    )
    view.unmount()
  }
})
