/*
 * Covers the two texts printed on certificates and the list of subjects taught. The text tests
 * share one index, built once from four certificates, and look up five trainings in it; the
 * subject tests build their own sessions and durations. Everything runs on plain objects, without
 * a server or a page.
 */
import { expect, test } from 'vitest'
import type { CustomCertificateSpec } from '../certificateSpec/certificateSpec'
import type { SessionSpec, TrainingSession } from '../training/trainingSession'
import {
  findOverridingCertificateSpec,
  indexCertificateSpecsByTrainingSpecId,
  textsFor,
} from './certificateTexts'
import { buildSubjectsSourceKey, subjectsOf } from './subjects'

const requires = (...ids: string[]) => ids.map((_id) => ({ _id }))
/**
 * The order matters, as the first certificate to require a training keeps it unless only the later
 * one overrides. So c2 takes "fire" from c1, and c3 can't take "height" from c2.
 */
const certificates: CustomCertificateSpec[] = [
  { _id: 'c1', requiredTrainingSpecRefs: requires('fire'), certificateDescription: 'of c1' },
  {
    _id: 'c2',
    requiredTrainingSpecRefs: requires('fire', 'height'),
    shouldOverrideCertDesc: true,
    certificateDescription: 'by regulation',
    attendeeScopeDescription: 'climbers',
  },
  { _id: 'c3', requiredTrainingSpecRefs: requires('height', 'noise'), shouldOverrideCertDesc: true },
  { _id: 'c4', requiredTrainingSpecRefs: requires('aid'), certificateDescription: 'of c4' },
]
/**
 * Comes out as fire and height to c2, noise to c3 and aid to c4; "lift" has no entry, so its own
 * texts are used.
 */
const index = indexCertificateSpecsByTrainingSpecId(certificates)
const [fire, height, noise, aid, lift] = ['fire', 'height', 'noise', 'aid', 'lift'].map(
  (_id): SessionSpec => ({
    _id,
    certificateDescription: `own ${_id}`,
    attendeeScopeDescription: `for ${_id}`,
  }),
) as [SessionSpec, SessionSpec, SessionSpec, SessionSpec, SessionSpec]

// In the first row aid leads to c4, which doesn't override, so the search goes on to fire and
// finds c2.
test.each([
  [[aid, fire], 'c2'],
  [[height], 'c2'],
  // It overrides, but has nothing to say.
  [[noise], undefined],
  [[aid], undefined],
])('the certificate that fixes the description of %j', (trainings, id) => {
  expect(findOverridingCertificateSpec(trainings, index)?._id).toBe(id)
})

// Each row gives the current texts, the trainings chosen, those chosen before and the two texts
// expected. The last two rows differ in "before": without it a stored scope of "mine" stays, while
// a fresh choice replaces it with "climbers". The description gives way to the regulation in both.
test.each([
  ['nothing is there yet', {}, [aid, lift], undefined, ['of c4', 'for aid']],
  ['the user has written something', { certificateDescription: 'mine' }, [lift], [aid], ['mine', 'for lift']],
  [
    'the text is still that of a training that was taken out',
    { certificateDescription: 'of c4', attendeeScopeDescription: 'mine' },
    [lift],
    [aid],
    ['own lift', 'mine'],
  ],
  [
    'a regulation no longer applies',
    { certificateDescription: 'by regulation', attendeeScopeDescription: 'climbers' },
    [aid],
    [fire],
    ['of c4', 'for aid'],
  ],
  [
    'a stored session is opened',
    { certificateDescription: 'mine', attendeeScopeDescription: 'mine' },
    [fire],
    undefined,
    ['by regulation', 'mine'],
  ],
  [
    'a training that a regulation speaks for is chosen',
    { certificateDescription: 'mine', attendeeScopeDescription: 'mine' },
    [aid, fire],
    [aid],
    ['by regulation', 'climbers'],
  ],
])(
  'the texts when %s',
  (_, current, trainings, before, [certificateDescription, attendeeScopeDescription]) => {
    expect(textsFor(current, { trainings, index, before })).toEqual({
      certificateDescription,
      attendeeScopeDescription,
    })
  },
)

/**
 * Every topic gets the full duration of its training, which does no harm here because subjects and
 * keys don't read minutes.
 */
const entry = (duration: number, ...topics: [string | number, string][]) => ({
  duration,
  categoryDurations: topics.map(([_id, name]) => ({ categoryRef: { _id, name }, duration })),
})

test('subjects are listed by the numbers of their trainings', () => {
  const specs: SessionSpec[] = [
    { _id: 'a', description: 'Safe lifting' },
    { _id: 'b', code: '12' },
    { _id: 'c', code: '3', defaultTrainingCategories: [{ _id: '3.1' }] },
    { _id: 'd' },
    { _id: 'e', code: 'X' },
  ]
  // "a" and "d" have no entry: the first falls back on its description, and the second, having
  // none, yields no line.
  const durations = {
    b: entry(30, [1, 'Giriş'], [2, 'Riskler']),
    c: entry(30, ['3.1', 'Alarm']),
    e: entry(30, [1, 'Exits']),
  }
  // Numbers are compared as numbers, so 3 precedes 12. The last two lines begin with no number and
  // keep the order of their trainings. "3.1" isn't prefixed with the code 3, since that training
  // defines its topics itself.
  expect(subjectsOf(specs, durations).split('\n')).toEqual([
    ' - 3.1. Alarm',
    ' - 12.1. Giriş',
    ' - 12.2. Riskler',
    ' - Safe lifting',
    ' - X.1. Exits',
  ])
  expect(subjectsOf([], undefined)).toBe('')
})

test('minutes are no reason to write the subjects anew', () => {
  const key =
    (...topics: [number, string][]) =>
    (minutes: number) =>
      buildSubjectsSourceKey([{ _id: 'a' }], { a: entry(minutes, ...topics) })
  // The key reads "a[1:Exits,2:Alarm]", so a renamed or removed topic changes it and the 10
  // minutes don't show.
  const before = key([1, 'Exits'], [2, 'Alarm'])(10)
  expect(key([1, 'Exits'], [2, 'Alarm'])(45)).toBe(before)
  expect(key([1, 'Exits'], [2, 'Alarms'])(10)).not.toBe(before)
  expect(key([1, 'Exits'])(10)).not.toBe(before)
  // An edit writes out the topics of a session that came without them.
  const topics = [{ _id: 'a.1', name: 'Exits' }]
  const keyOf = (durations?: TrainingSession['specDurations']) =>
    buildSubjectsSourceKey([{ _id: 'a', defaultTrainingCategories: topics }], durations)
  // Without durations the key is built from the default topics, so both sides read "a[a.1:Exits]".
  expect(keyOf()).toBe(keyOf({ a: entry(10, ['a.1', 'Exits']) }))
})
