/*
 * Mounts form fields of many kinds and checks them from the outside: the text they show, the
 * values they write to the model and the messages they give. Most tests go through `testField`,
 * type into the field and then read its value, its error or the list of written values. The last
 * two put the field into a surrounding form instead, to check how it reports its validity there.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Component, defineComponent, h, nextTick, ref } from 'vue'
import { VForm } from 'vuetify/components/VForm'
import { provideRecordForm, type FormField } from './form'
import { useRealTexts } from '@/ui/testTexts'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import FieldGroup from './FieldGroup.vue'
import type { FieldKind } from './fieldKinds'
import HtmlFormElement from './HtmlFormElement.vue'
import { testField } from './testField'

// Some tests attach their fields to the document, so a field left mounted could still hold the
// focus or be found by the next test.
enableAutoUnmount(afterEach)
beforeEach(async () => {
  await useRealTexts('en')
})

/**
 * Months count from 0, so 11 is December. The dates are built in local time, which keeps the
 * expected texts the same in every time zone.
 */
const noon = new Date(2026, 11, 18, 12, 30).getTime()
const evening = new Date(2026, 11, 18, 18, 59).getTime()
const shifts = [
  { _id: 's1', name: 'Day' },
  { _id: 's2', name: 'Night' },
]
const ali = { _id: 'u1', name: 'Ali Veli', type: 'EMPLOYEE' }

// Markup in a plain text stays visible as typed. Where a list is given, its name for an id counts
// more than the stored one: s2 is stored as "Gece" and shown as "Night". The last day of 2099
// stands for a date without an end.
test.each<[FieldKind, value: unknown, settings: object, text: string]>([
  ['text', 'Belt <b>2</b>', {}, 'Belt <b>2</b>'],
  ['text', '5321234567', { mask: '999-9999999' }, '532-1234567'],
  ['number', 1250.5, {}, '1250,5'],
  ['password', 'secret', {}, '••••••'],
  ['stringArrayToCsvText', ['a', 'b'], {}, 'a, b'],
  ['boolean', true, {}, 'Yes'],
  ['boolean', false, { onLabel: 'Full-time', offLabel: 'Part-time' }, 'Part-time'],
  ['yesNoUnspecifiedButtons', undefined, {}, 'Not specified'],
  ['buttons', 'A', { buttonItems: [{ name: 'First', value: 'A' }] }, 'First'],
  ['buttons', ['A', 'B'], { multi: true, buttonItems: ['A', 'B'] }, 'A, B'],
  ['select', 'LOST', { list: ['LOST'], filter: (value: string) => value.toLowerCase() }, 'lost'],
  ['selectForName_SetIdAsValue', 's2', { selectFromList: shifts }, 'Night'],
  ['nameLikeFromList', shifts[0], { includeId: true }, 's1 - Day'],
  ['nameLikeFromListMultiple', [{ _id: 's2', name: 'Gece' }], { selectFromList: shifts }, 'Night'],
  ['chooseWithList', shifts, {}, 'Day\nNight'],
  ['date', noon, {}, '18.12.2026'],
  ['dateTimeMinute', noon, {}, '18.12.2026 12:30'],
  ['dateMonth', noon, {}, '12/2026'],
  ['dateWithFuture', new Date(2099, 11, 31).getTime(), {}, 'No end date'],
  ['durationWithOptions', 90_000, { modelUnit: 'ms' }, '1 dakika 30 saniye'],
  ['dateReadOnly', noon, { translateValues: { v1: '18.12.2026', v2: 'today' } }, '18.12.2026 (today)'],
  ['readOnlyWithFilter', undefined, { filter: 'Open' }, 'Open'],
  ['readOnlyWithPlaceholder', 'EMPLOYEE', { placeholder: 'FORMS.ORIGIN.' }, 'Employee'],
  ['entityRendererReadOnly', [ali], {}, 'Ali Veli'],
  ['renderer', true, { tulanRenderer: 'YESNO' }, 'Yes'],
  ['text', '', {}, '—'],
])('%s shows %j as text', (kind, value, settings, text) => {
  const { view } = testField(kind, value, { label: 'Label', beingEdited: false, ...settings })
  expect(view.find('input').exists()).toBe(false)
  // Compares the raw text content, so the line break between several chosen records counts too.
  expect(view.get('.form-field__value').element.textContent).toBe(text)
})

// A password keeps its spaces and its "<", while other texts are trimmed and lose their tags. In
// numbers the point groups thousands and the comma marks decimals. With `workEnd`, a day typed
// without a time gets 23:59, which is 18:59 plus five hours. A month is stored as noon of its
// first day.
test.each<[FieldKind, typed: string, settings: object, value: unknown]>([
  ['text', ' Belt 2 ', {}, 'Belt 2'],
  ['textarea', 'x <img src=y onerror=alert(1)>', {}, 'x'],
  ['password', ' a<b ', {}, ' a<b '],
  ['number', '1.250,5', {}, 1250.5],
  ['phone', '+90 (544) 550 10 00', { mask: '999-9999999' }, '5445501000'],
  ['number', '12,5', { step: 0.1 }, 12.5],
  ['stringArrayToCsvText', 'a, b,, c', {}, ['a', 'b', 'c']],
  ['date', '18/12/26', {}, new Date(2026, 11, 18).getTime()],
  ['date', '15.1', { limitFutureTo: noon }, new Date(2026, 0, 15).getTime()],
  ['dateTime', '18.12.2026 1230', {}, noon],
  ['dateTime', '18.12.2026', { period: 'workEnd', dataDate: evening }, evening + 5 * 3_600_000],
  ['dateMonth', '12/2026', {}, new Date(2026, 11, 1, 12).getTime()],
])('%s understands "%s"', async (kind, typed, settings, value) => {
  const field = testField(kind, undefined, settings)
  await field.type(typed)
  expect(field.value).toEqual(value)
  expect(field.error).toBe('')
})

// Several rows miss their limit by a single step: 401 characters where 400 are allowed, 101 where
// 100 is the maximum, 12:29 where 12:30 is the earliest. The foreign phone number is refused
// because it doesn't fit the ten digits of the mask.
test.each<[FieldKind, typed: string, settings: object, error: string]>([
  ['text', '', { required: true }, 'This field must be filled in'],
  ['text', 'abc', { minLength: 4 }, 'At least 4 characters'],
  ['text', 'a'.repeat(401), { maxlength: 400 }, 'At most 400 characters'],
  ['phone', '+49 1512 3456789', { mask: '999-9999999' }, 'Fill in all digits (999-9999999)'],
  ['text', 'abc', { pattern: '\\d+' }, 'This is not in the expected form'],
  ['number', 'many', {}, 'Enter a number'],
  ['number', '101', { max: 100 }, 'At most 100'],
  ['number', '1,25', { step: 0.1 }, 'Digits after the decimal mark: 1 at most'],
  ['email', 'ali@', {}, 'Enter an e-mail address such as ali@example.com'],
  ['url', 'javascript:alert(1)', {}, 'Enter a full address such as https://example.com'],
  ['tckimlik', '10000000147', {}, 'This is not a valid identity number'],
  ['date', '31.02.2026', {}, 'Enter a value such as 31.12.2026'],
  ['date', '18.12.2999', { limitFutureTo: noon }, 'Not after 18.12.2026'],
  ['dateTimeMinute', '18.12.2026 12:29', { startDate: noon }, 'Not before 18.12.2026 12:30'],
])('%s refuses "%s"', async (kind, typed, settings, error) => {
  const field = testField(kind, undefined, settings)
  await field.type(typed)
  expect(field.error).toBe(error)
})

test('a stored choice is shown as the list that its field reads names it', async () => {
  const load = vi.fn(() => Promise.resolve(shifts))
  const settings = { load, beingEdited: false }
  const chosen = testField('nameLikeFromList', { _id: 's2', name: 'Gece' }, settings).view
  // The list arrives asynchronously, so its name for the record can't be expected right after
  // mounting.
  await vi.waitFor(() => expect(chosen.get('.form-field__value').text()).toBe('Night'))
  testField('nameLikeFromList', undefined, settings)
  // The second field gets the same `load` function and must use the list that is already there,
  // instead of asking for it again.
  expect(load).toHaveBeenCalledTimes(1)
})

test('a user change is in the model before the change handler runs, and only while it is edited', async () => {
  const seen: unknown[] = []
  // Notes both the value handed to the handler and the model at that moment. If the handler ran
  // first, the second entry would still be "old".
  const field = testField('text', 'old', { onChange: (value: unknown) => seen.push(value, field.value) })
  await field.type('new')
  expect(seen).toEqual(['new', 'new'])
  await field.view.setProps({ beingEdited: false })
  expect(field.view.find('input').exists()).toBe(false)
})

// Enter must not tidy the text while it is being written: trimming would remove the line break
// that was just typed.
test('a text of several lines may have empty ones', async () => {
  const area = testField('textarea').view.get('textarea')
  await area.setValue('First\n')
  await area.trigger('keydown', { key: 'Enter' })
  expect(area.element.value).toBe('First\n')
})

// "12," is an unfinished number. Formatting it at once would take away the comma before the
// decimals could follow, whereas a new value from the host has to replace it.
test('what the host writes is shown, and what is being typed stays as it is', async () => {
  const field = testField('number', 1, {})
  const input = field.view.get('input')
  await input.setValue('12,')
  expect(input.element.value).toBe('12,')
  await field.view.setProps({ modelValue: 7 })
  expect(input.element.value).toBe('7')
})

test('a due date may be over by now, but is not moved into the past', async () => {
  // 1e11 ms are about 1157 days, so the stored date lies in October 2023, before the earliest day
  // allowed. Leaving the field untouched gives no error; typing another early date does.
  const field = testField('date', noon - 1e11, { startDate: '0d', name: 'dueDate' })
  await field.view.get('input').trigger('focusout')
  expect(field.error).toBe('')
  await field.type('01.02.2020')
  expect(field.error).toMatch(/^Not before/)
})

// "A-1" has three characters where four are required. It passes only as long as it is unchanged,
// since "A-2" is just as short and is refused.
test('a short text of an import may stay, but no other is taken in its place', async () => {
  const field = testField('text', 'A-1', { minLength: 4, name: 'uniqueName' })
  await field.view.get('input').trigger('focusout')
  expect(field.error).toBe('')
  await field.type('A-2')
  expect(field.error).toBe('At least 4 characters')
})

test('a date that may not be missing comes back when it is taken away', async () => {
  const field = testField('date', noon, { allowNull: false })
  await field.type('')
  // Clearing the field writes nothing at all, not even an empty value for a moment, and the input
  // shows the old date again.
  expect(field.written).toEqual([])
  expect(field.view.get('input').element.value).toBe('18.12.2026')
})

test('a date keeps the time that was taken away with the old one, letter by letter', async () => {
  const field = testField('dateTime', noon)
  // These are the steps of someone deleting the text from its end and typing a new day. The time
  // is gone from the input after the second step, and the whole date after the third.
  for (const text of ['18.12.2026 1', '18.12.2026', '', '19.12.2026'])
    await field.view.get('input').setValue(text)
  await field.view.get('input').trigger('blur')
  // One day later at the same 12:30, though no time was typed with the new day.
  expect(field.value).toBe(noon + 86_400_000)
})

test('a date that is typed without separators counts once its year is whole', async () => {
  const field = testField('date')
  // Six digits could already be read as 18.12.20, which would write a date in 2020. Exactly one
  // write is expected, after the eighth digit.
  for (const text of ['181220', '1812201', '18122010']) await field.view.get('input').setValue(text)
  expect(field.written).toEqual([new Date(2010, 11, 18).getTime()])
})

test('buttons keep one value, or a list of them', async () => {
  const one = testField('buttons', 'A', { buttonItems: ['A', 'B'] })
  await one.view.findAll('input')[1]!.setValue(true)
  expect(one.value).toBe('B')
  // Clicking the value that is already chosen takes it away again, which leaves undefined.
  await one.view.findAll('input')[1]!.trigger('click')
  expect(one.value).toBeUndefined()

  const several = testField('buttons', ['A'], { buttonItems: ['A', 'B'], multi: true })
  await several.view.findAll('input')[1]!.setValue(true)
  await several.view.findAll('input')[0]!.setValue(false)
  // Each change writes the complete new list and not just the value that was touched.
  expect(several.written).toEqual([['A', 'B'], ['B']])
})

// The stored code is missing from `buttonItems`, so it gets a button of its own with a readable
// label. Merely showing it must not write to the model, and the extra button goes away once a
// known value replaces it.
test('buttons show a stored code that is newer than the client, until another one is chosen', async () => {
  const field = testField('buttons', 'BY_DRONE', { buttonItems: ['A', 'B'] })
  const labels = () => field.view.findAll('.choice').map((choice) => choice.text())
  expect(labels()).toEqual(['A', 'B', 'By drone'])
  expect(field.view.findAll('input')[2]!.element.checked).toBe(true)
  expect(field.written).toEqual([])
  await field.view.findAll('input')[1]!.setValue(true)
  expect(field.value).toBe('B')
  expect(labels()).toEqual(['A', 'B'])
})

// One minute and 30 seconds are 60 + 30 = 90 seconds, or 90,000 ms. `modelUnit` decides which of
// the two is stored.
test.each([
  ['ms', 90_000],
  ['sec', 90],
])('1 minute 30 seconds in %s', async (modelUnit, value) => {
  const field = testField('durationWithOptions', undefined, { modelUnit, name: 'pause' })
  // The inputs aren't there right after mounting. Their names are the field's name followed by the
  // unit.
  await vi.waitFor(() => field.view.get('input'))
  await field.view.get('[name=pauseMinutes]').setValue('1')
  await field.view.get('[name=pauseSeconds]').setValue('30')
  expect(field.value).toBe(value)
})

test('says at once that another record has the name, but not of a name that was never changed', async () => {
  // The other record differs only in case, so it already clashes with the stored name when the
  // field opens.
  const duplicates = { entity: { _id: '1', name: 'Depo' }, records: [{ _id: '2', name: 'DEPO' }] }
  const field = testField('text', 'Depo', { name: 'name', duplicates })
  // Leaves time for a check that runs late; without the wait, the empty error would prove little.
  await new Promise((resolve) => setTimeout(resolve, 200))
  expect(field.error).toBe('')
  await field.view.get('input').setValue('depo')
  await vi.waitFor(() => expect(field.error).toBe('Another record has this already'))
})

/** A required field in a form of its own. */
const inForm = (setup: () => () => unknown) =>
  mount(defineComponent({ setup }), { attachTo: document.body, global: { plugins: [vuetify, texts] } })

test('counts in a plain form, which shows what is missing when it is sent', async () => {
  // The form is controlled from outside: a typed value goes into this ref, and rendering again
  // hands it back to the field.
  const value = ref<string>()
  const view = inForm(
    () => () =>
      h(VForm, () =>
        h(HtmlFormElement as Component, {
          kind: 'textarea',
          required: true,
          modelValue: value.value,
          'onUpdate:modelValue': (typed: string) => (value.value = typed),
        }),
      ),
  )
  const form = view.getComponent(VForm)
  // Vuetify may also keep null for an item whose validity isn't settled; `every` counts that as
  // not valid.
  const isValid = () => form.vm.items.every((item) => item.isValid)
  await nextTick()
  expect(isValid()).toBe(false)
  // The form already counts the empty field as invalid, but the user sees no message before
  // sending.
  expect(view.find('.v-messages__message').exists()).toBe(false)
  await form.trigger('submit')
  await vi.waitFor(() => expect(view.get('.v-messages__message').text()).toBe('This field must be filled in'))
  await view.get('textarea').setValue('Reason')
  expect(isValid()).toBe(true)
})

test('follows the record screen around it and takes part in its validity, also from a form within', async () => {
  const beingEdited = ref(false)
  const fields = new Set<FormField>()
  const view = inForm(() => {
    // Has to be called during setup, because the fields below look for the record form when they
    // are set up themselves.
    provideRecordForm({
      beingEdited,
      register(field) {
        fields.add(field)
        // The field gets back the function that removes it, and must call it when it is unmounted;
        // otherwise the screen would go on asking a field that is gone.
        return () => fields.delete(field)
      },
    })
    return () =>
      h(FieldGroup, null, {
        // The group hands its own validity to the slot, so the field has to report to this inner
        // group as well as to the record form outside it.
        default: ({ isValid }: { isValid: boolean }) => [
          h(HtmlFormElement as Component, { kind: 'text', name: 'name', label: 'Name', required: true }),
          h('output', String(isValid)),
        ],
      })
  })
  const [field] = fields
  expect(view.find('input').exists()).toBe(false)
  // While the record is only viewed, an empty required field doesn't count as an error.
  expect(await field!.valid()).toBe(true)

  beingEdited.value = true
  await nextTick()
  expect(view.get('output').text()).toBe('false')
  // Asking for validity also brings up the message in the field, as the check of the view's text
  // below shows.
  expect(await field!.valid()).toBe(false)
  expect([field!.name, field!.label, field!.message()]).toEqual([
    'name',
    'Name',
    'This field must be filled in',
  ])
  expect(view.text()).toContain('This field must be filled in')
  // Hides the message without filling the field, which is still empty and required.
  field!.startAnew!()
  await nextTick()
  expect(view.text()).not.toContain('This field must be filled in')
  field!.focus()
  // Works only because the view is attached to the document: an element outside it can't take the
  // focus.
  expect(document.activeElement).toBe(view.get('input').element)
  view.unmount()
  expect(fields.size).toBe(0)
})
