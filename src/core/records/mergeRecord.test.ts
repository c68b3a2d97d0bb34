/*
 * Pins down the merge of three states of a record: before editing, as edited here, and the newest
 * one. The result is the merged record and the names of the fields that could not be put together.
 * Small builders turn letters and short texts into records, so that most cases read as four
 * columns: before, edited, newest, merged. They go from plain fields through lists, with and
 * without ids, to nested questionnaires, conflicts and the rows of an assessment.
 */
import { expect, test } from 'vitest'
import { mergeRecord } from './mergeRecord'

/**
 * A second argument gives the same reference under another name, as after a rename.
 */
const ref = (_id: string, name = _id) => ({ _id, name, type: 'EMPLOYEE' })
const refs = (ids: string) => [...ids].map((id) => ref(id))

test('only what was changed here is laid over the newest record', () => {
  const before = { name: 'Old', note: 'Old', state: 'Open', companyRef: ref('c'), zoneRefs: [], version: 1 }
  // The company has the same values in another order of keys, which must not count as a change:
  // the newest name, "Renamed", has to win. The emptied note does count, and replaces the stored
  // text.
  const edited = { ...before, name: 'Mine', note: '', companyRef: { type: 'EMPLOYEE', _id: 'c', name: 'c' } }
  const newest = { ...before, name: 'Theirs', state: 'Closed', companyRef: ref('c', 'Renamed'), version: 2 }
  expect(mergeRecord<object>(before, edited, newest)).toEqual({
    record: { ...newest, name: 'Mine', note: '' },
    conflicts: [],
  })
})

// Each letter is one entry. In the last row x stands before c in the edited list and does so again
// in the merged one, although c has moved to the front.
test.each([
  ['both add', 'ab', 'abx', 'aby', 'abyx'],
  ['both add in front', 'ab', 'xab', 'yab', 'yxab'],
  ['one removes, the other adds', 'ab', 'b', 'aby', 'by'],
  ['both remove', 'abc', 'ab', 'bc', 'b'],
  ['both add the same', 'a', 'ax', 'ax', 'ax'],
  ['one empties it', 'ab', '', 'aby', 'y'],
  ['the other empties it', 'ab', 'abx', '', 'x'],
  ['one sorts, the other adds', 'abc', 'cab', 'aybc', 'cayb'],
  ['one adds, the other sorts', 'abc', 'abxc', 'cab', 'xcab'],
])('entries of a list when %s', (_, before, edited, newest, merged) => {
  // Every row runs in three shapes: plain texts, references with an id, and entries whose only id
  // lies inside their employeeRef.
  const texts = (ids: string) => ({ tags: [...ids] })
  const people = (ids: string) => ({ employeeRefs: refs(ids) })
  const attendees = (ids: string) => ({ attendees: refs(ids).map((employeeRef) => ({ employeeRef })) })
  for (const record of [texts, people, attendees])
    expect(mergeRecord<object>(record(before), record(edited), record(newest))).toEqual({
      record: record(merged),
      conflicts: [],
    })
})

// Both entries refer to operation "o", so only the step tells them apart. Matched by the operation
// alone, one person's step would take the place of the other's.
test('two steps of one operation, chosen by two people, stay beside each other', () => {
  const steps = (...ids: string[]) => ({
    operationReferences: ids.map((id) => ({
      operationRef: { _id: 'o', steps: [] },
      operationStepRef: ref(id),
    })),
  })
  expect(mergeRecord<object>({}, steps('a'), steps('b')).record).toEqual(steps('b', 'a'))
  // Here a was exchanged for b while somebody else added c: a goes, c stays, and b follows it.
  expect(mergeRecord<object>(steps('a'), steps('b'), steps('a', 'c')).record).toEqual(steps('c', 'b'))
})

test('entries that both have keep the changes of each', () => {
  // Found by its id, the question is merged field by field: the text edited here wins, "required"
  // comes from the newest record, and the choices are merged as a list of their own.
  const before = { questions: [{ _id: 'q', text: 'Old', required: false, choices: ['a'] }] }
  const edited = { questions: [{ _id: 'q', text: 'Mine', required: false, choices: ['a', 'b'] }] }
  const newest = { questions: [{ _id: 'q', text: 'Theirs', required: true, choices: ['c', 'a'] }] }
  expect(mergeRecord(before, edited, newest).record).toEqual({
    questions: [{ _id: 'q', text: 'Mine', required: true, choices: ['c', 'a', 'b'] }],
  })
})

test('whoever was removed elsewhere does not come back because their name is written otherwise here', () => {
  const edited = { employeeRefs: refs('ab').map((one) => ({ ...one, chooseWithListDescription: 'Welder' })) }
  const merged = mergeRecord<object>({ employeeRefs: refs('ab') }, edited, { employeeRefs: refs('b') })
  // toMatchObject also compares the length of a list, so an "a" that came back would fail here.
  // The description added to each entry must not pass for an edit that keeps it.
  expect(merged.record).toMatchObject({ employeeRefs: [{ _id: 'b' }] })
})

const numbers = (...texts: string[]) => ({ numbers: texts.map((phone) => ({ phone })) })
// In the second row y pushes every entry one place down, yet "112!" still has to replace "112" and
// not the entry that now has its old index.
test.each([
  ['another one', ['112', 'a', 'b'], ['112!', 'a', 'b'], ['112', 'a', 'b!'], ['112!', 'a', 'b!']],
  ['another, and one adds', ['112', 'a'], ['112!', 'a', 'x'], ['y', '112', 'a!'], ['y', '112!', 'a!', 'x']],
  ['another, and one removes', ['112', 'a', 'b'], ['112!', 'a', 'b'], ['112', 'b!'], ['112!', 'b!']],
])('entries without ids stay in their places when each changes %s', (_, before, edited, newest, merged) => {
  expect(mergeRecord<object>(numbers(...before), numbers(...edited), numbers(...newest))).toEqual({
    record: numbers(...merged),
    conflicts: [],
  })
})

/**
 * Written as "name#id"; without a "#" the entry has no _id at all, like one that was never stored.
 */
const steps = (...texts: string[]) => ({
  steps: texts.map((text) => {
    const [name, _id] = text.split('#')
    return { name, ...(_id && { _id }) }
  }),
})
// The first column is what was sent. In the first row b came back as "b#2" while the user typed on
// to "bc"; taken for two entries, both would stand in the list.
test.each([
  ['typed on', ['a#1', 'b'], ['a#1', 'bc'], ['a#1', 'b#2'], ['a#1', 'bc#2']],
  ['begun with empty ones', ['', ''], ['a', 'b'], ['#1', '#2'], ['a#1', 'b#2']],
  ['followed by another', ['a'], ['ab', 'c'], ['a#1'], ['ab#1', 'c']],
  ['taken out again', ['a#1', 'b'], ['a#1'], ['a#1', 'b#2'], ['a#1']],
])('an entry that the server has given its id is the same one: %s', (_, sent, edited, newest, merged) => {
  expect(mergeRecord<object>(steps(...sent), steps(...edited), steps(...newest))).toEqual({
    record: steps(...merged),
    conflicts: [],
  })
})

// The columns are what the entry had when sent and what the server kept of it. A person cut down
// to the id, or a lost page mark, must not make it another entry.
test.each([
  ['a code', { code: 'A' }, { code: 'A' }],
  ['a whole person', { person: { _id: 'e', phone: '5' } }, { person: { _id: 'e' } }],
  ['a mark of the page', { _isOpen: true }, {}],
])('and so is one that was sent with %s', (_, own, kept) => {
  const drugs = (...entries: object[]) => ({ drugs: entries })
  const [sent, edited] = [
    { ...own, name: 'a' },
    { ...own, name: 'ab' },
  ]
  const { record } = mergeRecord(drugs(sent), drugs(edited), drugs({ ...kept, _id: '1', name: 'a' }))
  expect(record.drugs).toMatchObject([{ _id: '1', name: 'ab' }])
})

/**
 * Only the outermost entry has an _id. Further in, entries are known by a name or a key, so the
 * merge has to find its way down to single lines.
 */
const systems = (eyes: string, skin: string, pulse = '') => ({
  observations: [
    {
      _id: 'PHYSICAL',
      items: [
        { name: 'MEASUREMENTS', items: [{ name: 'Pulse', value: pulse }] },
        {
          name: 'SYSTEMS',
          items: [
            { key: 'EYES', value: eyes },
            { key: 'SKIN', value: skin },
          ],
        },
      ],
    },
  ],
})
test('two people answer different lines of one questionnaire', () => {
  const merged = mergeRecord(systems('', ''), systems('', 'Dry', '72'), systems('Red', ''))
  expect(merged).toEqual({ record: systems('Red', 'Dry', '72'), conflicts: [] })
})

// There is no state before, so nothing shows that these are one person: equal names with different
// phones give two entries, the newest first.
test('entries of one name that both have added stay beside each other', () => {
  const people = (...phones: string[]) => ({ people: phones.map((phone) => ({ name: 'Ece', phone })) })
  expect(mergeRecord<object>({}, people('1'), people('2')).record).toEqual(people('2', '1'))
})

// The three records are before, edited and newest; the last column names the expected conflicts. A
// contact whose name both changed is no conflict as long as the phone is the same, but becomes one
// when the newest state has another phone too. A zone chosen elsewhere makes companyRef a conflict
// if the company was changed here.
test.each<[string, [object, object, object], string[]]>([
  ['a drawing', [{ json: 'a' }, { json: 'b' }, { json: 'c' }], ['json']],
  ['a drawing that only one has changed', [{ json: 'a' }, { json: 'b' }, { json: 'a' }], []],
  [
    'the only company, exchanged by both',
    [{ companyRefs: refs('a') }, { companyRefs: refs('b') }, { companyRefs: refs('c') }],
    ['companyRefs'],
  ],
  ['a place on the map', [{ at: [1, 2] }, { at: [1, 3] }, { at: [4, 2] }], ['at']],
  [
    'an entry without an id, changed by both',
    [
      { notes: [{ text: 'a' }, { text: 'b' }] },
      { notes: [{ text: 'a1' }, { text: 'b' }] },
      { notes: [{ text: 'a2' }, { text: 'b' }] },
    ],
    ['notes'],
  ],
  [
    'a contact person whom both have changed',
    [
      { contact: { name: 'a', phone: '1' } },
      { contact: { name: 'b', phone: '1' } },
      { contact: { name: 'c', phone: '2' } },
    ],
    ['contact'],
  ],
  [
    'a contact person of whom both have changed only the name',
    [
      { contact: { name: 'a', phone: '1' } },
      { contact: { name: 'b', phone: '1' } },
      { contact: { name: 'c', phone: '1' } },
    ],
    [],
  ],
  [
    'a section without an id, renamed by one and changed by the other',
    [
      { sections: [{ sectionName: 'a', itemRefs: refs('q') }] },
      { sections: [{ sectionName: 'b', itemRefs: refs('q') }, { sectionName: 'c' }] },
      { sections: [{ sectionName: 'a', itemRefs: refs('qr') }] },
    ],
    ['sections'],
  ],
  [
    'a zone chosen while the record went to another company',
    [
      { companyRef: ref('a'), zoneRefs: [] },
      { companyRef: ref('b'), zoneRefs: [] },
      { companyRef: ref('a'), zoneRefs: refs('z') },
    ],
    ['companyRef'],
  ],
  [
    'a zone chosen where the server does not keep the company',
    [{ companyRef: ref('a'), zoneRefs: [] }, { companyRef: ref('a'), zoneRefs: refs('z') }, { zoneRefs: [] }],
    [],
  ],
])('what can not be put together is named: %s', (_, records, conflicts) => {
  expect(mergeRecord(...records).conflicts).toEqual(conflicts)
})

// Merged by single fields this would give 5 and 5, a score that neither person chose.
test('a score is taken as a whole', () => {
  const score = (probability: number, severity: number) => ({
    riskScoring: { _class: 'L', probability, severity },
  })
  expect(mergeRecord(score(1, 1), score(5, 1), score(1, 5)).record).toEqual(score(5, 1))
})

const answer = (value: unknown) => ({ name: 'Field', value })
/**
 * Each answer is wrapped with its name and value, while code and completed stand directly on the
 * row.
 */
const row = (code: string, answers: Record<string, unknown> = {}) => ({
  code,
  completed: false,
  ...Object.fromEntries(Object.entries(answers).map(([name, value]) => [name, answer(value)])),
})
/**
 * The rows may be an array, or an object in which numbered keys stand among other answers.
 */
const form = (rows: unknown) => ({ data: { food: { silo: { name: 'Silo', data: rows } } } })
/**
 * This text stands in the place of a removed row, so the rows after it keep their numbers.
 */
const removed = '__DISABLED'

// When both change one row, "Heat" comes from the newest state, but probability and severity stay
// together as 5 and 1, though they are separate answers. Where rows have numbered keys, a new row
// at 0 moves a to 1, and the "Dust" written at 0 elsewhere has to follow it there.
test.each<[string, unknown, unknown, unknown, unknown]>([
  ['both add one', [row('a')], [row('x'), row('a')], [row('y'), row('a')], [row('y'), row('x'), row('a')]],
  [
    'one is removed while others are added and changed',
    [row('a'), row('b')],
    [row('x'), row('a'), removed],
    [row('y'), row('a', { dangers: 'Dust' }), row('b')],
    [row('y'), row('x'), row('a', { dangers: 'Dust' }), removed],
  ],
  [
    'both change the same one',
    [row('a', { dangers: 'Dust', probability: 1, severity: 1 })],
    [row('a', { dangers: 'Dust', probability: 5, severity: 1 })],
    [row('a', { dangers: 'Heat', probability: 1, severity: 5 })],
    [row('a', { dangers: 'Heat', probability: 5, severity: 1 })],
  ],
  [
    'they stand among other answers',
    { 0: row('a'), note: answer('n'), 2: row('b') },
    { 0: row('x'), 1: row('a'), note: answer('n'), 3: row('b') },
    { 0: row('a', { dangers: 'Dust' }), note: answer('m'), 2: removed },
    { 0: row('x'), 1: row('a', { dangers: 'Dust' }), note: answer('m'), 3: removed },
  ],
  [
    'one is given up in which somebody else has written',
    [row('x'), row('a')],
    [row('a')],
    [row('x', { dangers: 'Dust' }), row('a')],
    [row('x', { dangers: 'Dust' }), row('a')],
  ],
])('rows of an assessment when %s', (_, before, edited, newest, merged) => {
  expect(mergeRecord(form(before), form(edited), form(newest))).toEqual({
    record: form(merged),
    conflicts: [],
  })
})
