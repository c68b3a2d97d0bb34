/*
 * Mounts the picker fields and plays a user who types, clicks, presses keys and leaves, then
 * checks the value written and the text that stays. Lists come from props such as
 * `selectFromList`, server searches from a mocked `customPostRequest`, whose promise a test can
 * hold back to act before the answer. `search` types into a field and `pick` clicks a line, which
 * is looked up in the whole document. Fields are therefore unmounted after each test, so that the
 * next one doesn't find their lines.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { type Component, computed, h, ref } from 'vue'
import { entityService } from '@/core/records/entityService'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import '../../typeInfo/typeInfo'
import '../inputs/ChooseWithList.vue'
import { testField } from '../testField'
import './NameSearchInput.vue'
import { registerRecordDialog } from './recordForms'
import RecordPicker from './RecordPicker.vue'

enableAutoUnmount(afterEach)
afterEach(() => vi.restoreAllMocks())

/**
 * Even numbers are İbrahim and odd ones Ayşe, so `people[46]` is 'İbrahim Işık 46' and
 * `people[17]` is 'Ayşe Işık 17'. The letters İ, ş and ı are there to be found by a plain i and s.
 */
const people = Array.from({ length: 5000 }, (_, index) => ({
  _id: `p${index}`,
  name: `${['İbrahim', 'Ayşe'][index % 2]} Işık ${index}`,
}))

type Field = ReturnType<typeof testField>

async function search(field: Field, text: string): Promise<void> {
  const input = await vi.waitFor(() => field.view.get('input:not([type=hidden])'))
  await input.trigger('focus')
  await input.setValue(text)
}
const options = () => [...document.querySelectorAll<HTMLElement>('[role=option]')]
/**
 * Takes the first line that contains the text, so 'Işık 46' means number 46 and not 460 further
 * down.
 */
async function pick(text: string): Promise<void> {
  const option = await vi.waitFor(() => {
    const found = options().find(({ textContent }) => textContent.includes(text))
    expect(found).toBeTruthy()
    return found!
  })
  option.click()
  await flushPromises()
}

test('finds an entry by parts of its name in any letters, and writes the entry itself', async () => {
  const field = testField('nameLikeFromList', undefined, { selectFromList: people })
  // Each word has to stand somewhere in the folded title, in any order. 146 and 246 fit as well,
  // but equal matches keep the order of the list.
  await search(field, 'isik ibrahim 46')
  await pick('İbrahim Işık 46')
  expect(field.value).toBe(people[46])
})

test('a choice is shown by the name that the list has for it', async () => {
  const field = testField(
    'nameLikeFromList',
    { _id: 's1', name: 'Gündüz' },
    { selectFromList: [{ _id: 's1', name: 'Day' }] },
  )
  const input = await vi.waitFor(() => field.view.get<HTMLInputElement>('input:not([type=hidden])'))
  expect(input.element.value).toBe('Day')
})

test('keeps the id alone, of a list that comes late', async () => {
  const field = testField('selectForName_SetIdAsValue', 's1')
  const shown = () => field.view.get<HTMLInputElement>('input:not([type=hidden])').element.value
  // Without the list there is no name for the id, and the field stays empty rather than showing
  // 's1'.
  expect(shown()).toBe('')
  await field.view.setProps({
    selectFromList: [
      { _id: 's1', name: 'Day' },
      { _id: 's2', name: 'Night' },
    ],
  })
  expect(shown()).toBe('Day')
  await field.view.get('.v-field').trigger('mousedown')
  await pick('Night')
  expect(field.value).toBe('s2')
  // One that is no longer in the list can be taken away.
  await field.view.setProps({ selectFromList: [{ _id: 's1', name: 'Day' }] })
  // Now the list is there but doesn't know 's2': the id itself is shown, which gives the user
  // something to delete.
  expect(shown()).toBe('s2')
  const input = field.view.get<HTMLInputElement>('input:not([type=hidden])')
  await input.setValue('')
  input.element.blur()
  expect(field.value).toBeUndefined()
})

test('a list that is on its way is not called empty', async () => {
  const field = testField('nameLikeFromList')
  await search(field, 'Day')
  const text = () => document.querySelector('.picker-list')?.textContent
  // A missing `selectFromList` means that the list is still to come, an empty one that there is
  // nothing. The texts appear as their keys, since the test adds none.
  await vi.waitFor(() => expect(text()).toBe('FORM_FIELD.SEARCHING'))
  await field.view.setProps({ selectFromList: [] })
  expect(text()).toBe('FORM_FIELD.NOTHING_FOUND')
})

test('offers nothing before enough letters are typed', async () => {
  const field = testField('nameLikeFromList', undefined, { selectFromList: people, minLength: 3 })
  await search(field, 'ib')
  // Gives lines the time to appear, without which finding none would prove little.
  await flushPromises()
  expect(options()).toEqual([])
  await search(field, 'ibr')
  await vi.waitFor(() => expect(options().length).toBeGreaterThan(0))
})

test('finds records by name on the server, ignores late answers and keeps references', async () => {
  const answers: ((groups: unknown) => void)[] = []
  const ask = vi
    .spyOn(entityService, 'customPostRequest')
    .mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)))
  const entity = { _id: 'n1', _class: '.Ncr' }
  const onSearched = vi.fn()
  const field = testField('nameLikeEntityMultiple', [], {
    entity,
    onSearched,
    includeClassesToSearchEntityLike: ['INCIDENT'],
    includeCurrentClassToSearchEntityLike: false,
  })
  await search(field, 'pre')
  // The first request has to be out before more is typed; otherwise the pause in typing would not
  // be over and only 'press' would be asked for.
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  await search(field, 'press')
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  expect(ask).toHaveBeenLastCalledWith('name-like', 'with-implementor-info', {
    nameLike: 'press',
    includedClassesOrInterfaces: ['INCIDENT'],
    excludedClassesOrInterfaces: ['.Ncr'],
  })

  const machine = { _id: 'i1', name: 'Machine 4', type: 'INCIDENT', typeInfo: {} }
  // The second request is answered first. Of its two entities, the one with the `_id` of the
  // edited entity is left out, as `onSearched` shows below.
  answers[1]!([{ name: 'INCIDENTS', entities: [machine, { ...entity, name: 'Press itself' }] }])
  // The answer for 'pre' is late: its entries must not replace those for 'press'.
  answers[0]!([{ name: 'INCIDENTS', entities: [{ _id: 'i2', name: 'Prelude' }] }])
  await pick('Machine 4')
  // `typeInfo` is dropped from what is written, while `onSearched` gets the entity as it was
  // found.
  expect(field.value).toEqual([{ _id: 'i1', name: 'Machine 4', type: 'INCIDENT' }])
  expect(onSearched).toHaveBeenCalledWith([machine])
})

test.each([
  ['one', false],
  ['several', true],
])('the next search for %s begins with the whole list again', async (_case, multiple) => {
  // Answers with 20 at most. 'İbrahim Işık 0' is among them for an empty text but not for 'Işık
  // 46', so seeing it below proves that the whole list was asked for again.
  const find = vi.fn(async (text: string) => people.filter(({ name }) => name.includes(text)).slice(0, 20))
  const picker = mount(RecordPicker as Component, {
    attachTo: document.body,
    props: {
      search: find,
      describe: ({ _id, name }: (typeof people)[0]) => ({ key: _id, title: name }),
      multiple,
      'onUpdate:modelValue': (modelValue: unknown) => picker.setProps({ modelValue }),
    },
    global: { plugins: [vuetify, texts] },
  })
  const input = picker.get('input:not([type=hidden])')
  await input.trigger('focus')
  await input.setValue('Işık 46')
  await pick('Işık 46')
  await picker.get('.v-field').trigger('mousedown')
  await vi.waitFor(() => expect(options().map(({ textContent }) => textContent)).toContain('İbrahim Işık 0'))
  // The typed text is asked for once, and the title 'İbrahim Işık 46' of the choice is not taken
  // for a new search. How often the empty text is asked for doesn't matter.
  expect(find.mock.calls.flat().filter((text) => text !== '')).toEqual(['Işık 46'])
})

test('"create a new one" takes the record that its form has saved', async () => {
  const saved = { _id: 'new', name: 'Checklist 7' }
  const open = vi.fn(async () => saved)
  registerRecordDialog('managing-entity.checklist-spec-new', open)
  const field = testField('nameLikeFromList', undefined, {
    selectFromList: people,
    hrefPath: 'managing-entity.checklist-spec-new',
  })
  await search(field, 'Checklist')
  const button = await vi.waitFor(() => {
    const found = [...document.querySelectorAll('button')].find(({ textContent }) =>
      textContent.includes('FORM_FIELD.CREATE_NEW'),
    )
    expect(found).toBeTruthy()
    return found!
  })
  button.click()
  await flushPromises()
  // Nobody in the list is called 'Checklist', yet the typed text isn't lost: the form gets it as
  // the name of the new record.
  expect(open).toHaveBeenCalledWith({ name: 'Checklist' }, {})
  expect(field.value).toEqual(saved)

  await field.view.setProps({ selectFromList: [saved, ...people] })
  await search(field, 'Checklist')
  await vi.waitFor(() => expect(options().map(({ textContent }) => textContent)).toEqual(['Checklist 7']))
})

test('two lists: a line moves over by a click, a key or by being dragged', async () => {
  const onValueSelect = vi.fn()
  const onValueDeselect = vi.fn()
  const field = testField('chooseWithList', [people[0]], {
    referenceList: people,
    onValueSelect,
    onValueDeselect,
  })
  const lists = await vi.waitFor(() => {
    const found = field.view.findAll('.entry-list')
    expect(found).toHaveLength(2)
    return found
  })
  const [available, chosen] = lists as [(typeof lists)[0], (typeof lists)[0]]
  expect(available.findAll('[role=option]').length).toBeLessThan(50)

  // 'isik 17' also fits 117 and 170; of equal matches the order of the list puts `people[17]`
  // first.
  await available.get('input').setValue('isik 17')
  await available.get('[role=option]').trigger('click')
  expect(field.value).toEqual([people[0], people[17]])
  expect(onValueSelect).toHaveBeenCalledWith(people[17])

  // With 0 and 17 chosen, the list begins at `people[1]`, and one ArrowDown goes on to
  // `people[2]`.
  await available.get('input').setValue('')
  await available.get('[role=listbox]').trigger('keydown', { key: 'ArrowDown' })
  await available.get('[role=listbox]').trigger('keydown', { key: 'Enter' })
  expect(field.value).toEqual([people[0], people[17], people[2]])

  await chosen.get('[role=option]').trigger('dragstart')
  await available.trigger('drop')
  expect(field.value).toEqual([people[17], people[2]])
  expect(onValueDeselect).toHaveBeenCalledWith(people[0])
})

test.each(['Enter', 'Tab'])(
  '%s before the server has answered takes the only match once it is there',
  async (key) => {
    const machine = { _id: 'i1', name: 'Press 4', type: 'INCIDENT' }
    vi.spyOn(entityService, 'customPostRequest').mockResolvedValue([
      { name: 'INCIDENTS', entities: [machine] },
    ])
    const field = testField('nameLikeEntityMultiple', [], { includeClassesToSearchEntityLike: ['INCIDENT'] })
    await search(field, 'press')
    const input = field.view.get('input:not([type=hidden])')
    await input.trigger('keydown', { key })
    if (key === 'Tab') await input.trigger('focusout')
    // With Enter alone nothing may be written while the answer is still out, not even the typed
    // text.
    if (key === 'Enter') expect(field.written).toEqual([])
    await vi.waitFor(() => expect(field.value).toEqual([machine]))
  },
)

test('what is typed after the field was left is not taken for the rest of the name before', async () => {
  const presses = ['Press 12', 'Press 22'].map((name) => ({ _id: name, name }))
  const field = testField('nameLikeFromList', undefined, { selectFromList: presses })
  const input = field.view.get<HTMLInputElement>('input:not([type=hidden])')
  // '1' is only in 'Press 12', which is chosen. '2' is in both titles and equal to neither, so
  // `meantBy` decides nothing and the first choice stays. Were '2' added to the '1' before it,
  // '12' would find 'Press 12' again and the input would not end as '2'.
  for (const text of ['1', '2']) {
    await search(field, text)
    await input.trigger('keydown', { key: 'Enter' })
    await input.trigger('focusout')
    await flushPromises()
    expect(field.value).toBe(presses[0])
  }
  expect(input.element.value).toBe('2')
})

test('a name that is left is chosen at once where its list is there: the field may be gone after that', async () => {
  const field = testField('nameLikeFromList', undefined, { selectFromList: people })
  await search(field, 'isik 4998')
  const input = field.view.get('input:not([type=hidden])')
  // Dispatched directly and not awaited, so the field gets no tick before the check. A choice that
  // is made later would be lost if the host removed the field at once.
  input.element.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
  expect(field.value).toBe(people[4998])
})

test('the next of several names is typed before the last one is found', async () => {
  const press = { _id: 'i1', name: 'Press 4', type: 'INCIDENT' }
  let answer = (_groups: unknown) => {}
  vi.spyOn(entityService, 'customPostRequest').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const field = testField('nameLikeEntityMultiple', [], { includeClassesToSearchEntityLike: ['INCIDENT'] })
  await search(field, 'press')
  const input = field.view.get<HTMLInputElement>('input:not([type=hidden])')
  await input.trigger('keydown', { key: 'Enter' })
  input.element.focus()
  expect(field.view.get('.v-chip').text()).toBe('press')
  await input.setValue('lift')
  answer([{ name: 'INCIDENTS', entities: [press] }])
  await vi.waitFor(() => expect(field.value).toEqual([press]))
  expect(input.element.value).toBe('lift')
})

test('a list that is narrowed by its host may be on its way again while a name in the field is refused', async () => {
  const known = ref<string[]>()
  const isRead = ref(false)
  const typed = ref('')
  const model = ref<string[]>([])
  let count = 0
  // The host narrows the list by what the picker reports as typed and by what is chosen, so each
  // report may yield a new array. A picker that answered each new array with another report would
  // go round for ever; `count` shows whether it does.
  const offered = computed(() => {
    // Past this it is the same list each time, which ends what would never end.
    if (++count > 100) return people.slice(0, 0)
    return (known.value ?? []).filter((name) => name.includes(typed.value) && !model.value.includes(name))
  })
  const picker = mount(
    () =>
      h(RecordPicker as Component, {
        entries: offered.value,
        isWaiting: !isRead.value,
        describe: (name: string) => ({ key: name, title: name }),
        multiple: true,
        modelValue: model.value,
        'onUpdate:modelValue': (chosen: string[]) => (model.value = chosen),
        onTyped: (text: string) => (typed.value = text),
      }),
    { attachTo: document.body, global: { plugins: [vuetify, texts] } },
  )
  const input = picker.get('input')
  async function leave(name: string): Promise<void> {
    input.element.focus()
    await input.setValue(name)
    input.element.blur()
    await flushPromises()
  }
  const read = async (names: string[]) => {
    known.value = names
    isRead.value = true
    await flushPromises()
  }
  // Left before the list is there, so the name waits. The list then comes without it, and the text
  // stays for the user to correct.
  await leave('Fumes')
  await read(['Fire'])
  expect(input.element.value).toBe('Fumes')

  // The same names in a new array, marked as on their way: this must neither drop the refused text
  // nor start an endless round.
  isRead.value = false
  known.value = [...known.value!]
  await flushPromises()
  expect([input.element.value, count < 100]).toEqual(['Fumes', true])
  await read(['Fire', 'Fumes'])
  expect(model.value).toEqual(['Fumes'])

  // What is chosen isn't offered again, and may be typed again.
  for (const others of [['Fire'], ['Fire', 'Fumes from welding']]) {
    await read([...others, 'Fumes'])
    // `offered` leaves out 'Fumes', which is chosen: first nothing matches, then 'Fumes from
    // welding' is the only match. The text may be neither refused nor taken for that other name;
    // it counts as chosen already, and the input is emptied.
    await leave('Fumes')
    expect([model.value, input.element.value]).toEqual([['Fumes'], ''])
  }
})

test('an arrow and Enter take the first entry, also while it is still looked for', async () => {
  // Both fit 'press', so Enter alone could not tell which is meant. ArrowDown before it stands for
  // the first, even with no line there to mark yet.
  const presses = ['Press 4', 'Press 5'].map((name) => ({ _id: name, name, type: 'INCIDENT' }))
  let answer = (_groups: unknown) => {}
  vi.spyOn(entityService, 'customPostRequest').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const field = testField('nameLikeEntityMultiple', [], { includeClassesToSearchEntityLike: ['INCIDENT'] })
  await search(field, 'press')
  const input = field.view.get('input:not([type=hidden])')
  await input.trigger('keydown', { key: 'ArrowDown' })
  await input.trigger('keydown', { key: 'Enter' })
  answer([{ name: 'INCIDENTS', entities: presses }])
  await vi.waitFor(() => expect(field.value).toEqual([presses[0]]))
})

test('a text whose search fails stays, and is looked for again with the next try to save', async () => {
  const ask = vi.spyOn(entityService, 'customPostRequest').mockRejectedValue(new Error())
  const field = testField('nameLikeEntityMultiple', [], { includeClassesToSearchEntityLike: ['INCIDENT'] })
  await search(field, 'press')
  const input = field.view.get<HTMLInputElement>('input:not([type=hidden])')
  await input.trigger('focusout')
  await vi.waitFor(() => expect(field.error).toBe('LIST.NOT_READ'))
  expect([ask.mock.calls.length, input.element.value, field.written]).toEqual([1, 'press', []])
  // The failure isn't kept as the answer: leaving again sends the same text once more, here to
  // fail a second time.
  await input.trigger('focusout')
  await flushPromises()
  await flushPromises()
  expect(ask).toHaveBeenCalledTimes(2)

  const machine = { _id: 'i1', name: 'Press 4', type: 'INCIDENT' }
  ask.mockResolvedValue([{ name: 'INCIDENTS', entities: [machine] }])
  await input.trigger('focusout')
  await vi.waitFor(() => expect(field.value).toEqual([machine]))
})

test('a search that nobody answers has failed after ten seconds; what comes later still counts', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const press = { _id: 'i1', name: 'Press 4', type: 'INCIDENT' }
  let answer = (_groups: unknown) => {}
  vi.spyOn(entityService, 'customPostRequest').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const field = testField('nameLikeEntityMultiple', [], { includeClassesToSearchEntityLike: ['INCIDENT'] })
  await field.type('press')
  // Nine and eleven seconds lie on either side of the limit, with room for the pause before the
  // search is sent.
  await vi.advanceTimersByTimeAsync(9_000)
  expect(field.error).toBe('')
  await vi.advanceTimersByTimeAsync(2_000)
  expect(field.error).toBe('LIST.NOT_READ')
  vi.useRealTimers()
  answer([{ name: 'INCIDENTS', entities: [press] }])
  await vi.waitFor(() => expect(field.value).toEqual([press]))
})

test.each(['nameLikeFromList', 'chooseWithList'] as const)(
  '%s: people of one name show their number, company and department',
  async (kind) => {
    const person = (_id: string, name: string, number: string, company: string) => ({
      _id,
      _class: 'com.halvestor.tulan.model.employee.Employee',
      name,
      uniqueName: '12345678901',
      internalUniqueName: number,
      companyRef: { _id: company, name: company },
      departmentRef: { _id: 'd', name: 'Press' },
    })
    // The first two share name and number and differ in their company. 'Can' is the only one with
    // his title, so he is shown without details.
    const entries = [
      person('1', 'Ali Su', '7', 'Mill'),
      person('2', 'Ali Su', '7', 'Port'),
      person('3', 'Can', '9', 'Mill'),
    ]
    const field = testField(kind, undefined, { selectFromList: entries, referenceList: entries })
    // This kind has to be opened to show its lines; the lists of the other are there without it.
    if (kind === 'nameLikeFromList') await search(field, '')
    if (kind === 'nameLikeFromList') await field.view.get('.v-field').trigger('mousedown')
    await vi.waitFor(
      () =>
        expect(options().map(({ textContent }) => textContent)).toEqual([
          'Ali Su7 · Mill · Press',
          'Ali Su7 · Port · Press',
          'Can',
        ]),
      5000,
    )
  },
)
