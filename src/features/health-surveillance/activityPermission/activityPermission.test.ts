/*
 * Pins what saving a health record does to its permits for kinds of work: which are stored,
 * replaced or left alone, and which dates they get. A table runs `changeOf` on one permit at a
 * time, with a save that differs from a plain one only in what the row names, and checks
 * `lastDayOf` against the outcome. A last test covers how `permitsFor` merges permits into one
 * list.
 */
import { expect, test } from 'vitest'
import {
  type ActivityPermission,
  changeOf,
  lastDayOf,
  permitsFor,
  type SavedWith,
} from './activityPermission'

const day = 86_400_000
/**
 * The examination takes ten minutes and is saved a day after it began, so a start date shows where
 * it came from: the end of the examination, or the present when the record has no times.
 */
const [began, ended, now] = [1000 * day, 1000 * day + 600_000, 1001 * day]
const nextYear = 1365 * day
const examination = { type: 'EXAMINATION', _id: 'now', name: '' }
const before = { type: 'EXAMINATION', _id: 'before', name: '' }

/**
 * A save in which nothing was decided, limited or corrected. Overrides are spread last, so a row
 * can also take a default away, as `defaultEnd: undefined` does.
 */
const saved = (more: Partial<SavedWith> = {}): SavedWith => ({
  record: { startTime: began, endTime: ended },
  reference: examination,
  reissues: false,
  defaultEnd: nextYear,
  refreshesDates: true,
  decided: new Set(),
  limited: new Set(),
  formerTimes: [],
  formerEnds: [],
  now,
  ...more,
})

/**
 * The duty has to be the one in `touched` and `limited` below, or those sets would not concern
 * this permit.
 */
const permit = (fields: Partial<ActivityPermission> = {}): ActivityPermission => ({
  dutyId: 'CRANE',
  approvalStatus: 'APPROVED',
  ...fields,
})
const lasting = (startDate: number, endDate?: number) => ({
  durationScope: { _class: '.TimeFramed' as const, startDate, endDate },
})
/**
 * Refers to the examination that is being saved, which makes it the record's own permit; `earlier`
 * refers to another one only.
 */
const stored = { _id: 'p', stemmingEntityRefs: [examination], ...lasting(ended, nextYear) }
/**
 * Its dates, day 500 to 900, lie wholly before the examination on day 1000, so kept dates can't be
 * mistaken for refreshed ones.
 */
const earlier = { _id: 'p', stemmingEntityRefs: [before], ...lasting(500 * day, 900 * day) }
const touched = { decided: new Set(['CRANE']) }
/**
 * Says that the last day was chosen in this very save. With it day 1020 stays; without it an
 * earlier permit loses `limitedByDate` and gets the record's end, day 1365.
 */
const limited = { limited: new Set(['CRANE']) }

// Each row has the permit's fields, what is special about the save, and the expected change;
// undefined means that nothing is stored. Only the listed fields are compared, but one listed as
// undefined must really be so: a permit issued anew has `_id: undefined`, and the old id moves to
// `replaced`. In the rows with `formerEnds`, only a last day equal to the former end, day 1365,
// and not chosen by anybody moves on to day 1400.
test.each<[string, Partial<ActivityPermission>, Partial<SavedWith>, object | undefined]>([
  ['nothing was decided', { approvalStatus: undefined }, touched, undefined],
  ['a new one', {}, touched, { permit: lasting(ended, nextYear) }],
  [
    'a new one of a record without times',
    {},
    { record: {}, defaultEnd: undefined },
    { permit: lasting(now, undefined) },
  ],
  ['a stored one that nobody touched', stored, {}, undefined],
  ['a stored one that was decided again', stored, touched, { permit: lasting(ended, nextYear) }],
  [
    'a decision that was taken back',
    { ...stored, approvalStatus: undefined },
    touched,
    { replaced: { _id: 'p' } },
  ],
  [
    'an earlier one, taken over with new dates',
    earlier,
    {},
    {
      permit: {
        _id: 'p',
        fromPreviousRecord: true,
        stemmingEntityRefs: [before, examination],
        ...lasting(ended, nextYear),
      },
    },
  ],
  [
    'an earlier one whose last day was chosen then follows the record from now on',
    { ...earlier, limitedByDate: true },
    {},
    { permit: { limitedByDate: undefined, ...lasting(ended, nextYear) } },
  ],
  [
    'an earlier one that keeps its dates',
    earlier,
    { refreshesDates: false },
    { permit: { fromPreviousRecord: true, ...lasting(500 * day, 900 * day) } },
  ],
  [
    'an earlier one whose last day was chosen just now',
    { ...earlier, ...lasting(500 * day, 1020 * day), limitedByDate: true },
    limited,
    { permit: lasting(ended, 1020 * day) },
  ],
  [
    'a last day that was chosen stays when the time of the examination is corrected',
    { ...stored, ...lasting(ended - 60_000, 1020 * day), limitedByDate: true },
    {},
    { permit: lasting(ended, 1020 * day) },
  ],
  [
    'one without a last day of its own, after that of the record was corrected',
    stored,
    { defaultEnd: 1400 * day, formerEnds: [nextYear] },
    { permit: lasting(ended, 1400 * day) },
  ],
  [
    'one whose last day was chosen, after that of the record was corrected',
    { ...stored, limitedByDate: true },
    { defaultEnd: 1400 * day, formerEnds: [nextYear] },
    undefined,
  ],
  [
    'one that ends on another day than the record said, after that was corrected',
    { ...stored, ...lasting(ended, 1020 * day) },
    { defaultEnd: 1400 * day, formerEnds: [nextYear] },
    undefined,
  ],
  [
    'one that was taken over follows the examination when its time is corrected',
    { ...stored, ...lasting(ended - 60_000, nextYear), fromPreviousRecord: true },
    { refreshesDates: false, formerTimes: [ended - 60_000] },
    { permit: lasting(ended, nextYear) },
  ],
  [
    'one that is issued anew',
    { ...earlier, fromPreviousRecord: true },
    { reissues: true },
    {
      permit: { _id: undefined, stemmingEntityRefs: [examination], ...lasting(ended, nextYear) },
      replaced: { _id: 'p' },
    },
  ],
])('%s', (_, fields, more, expected) => {
  const given = permit(fields)
  const change = changeOf(given, saved(more))
  if (expected) expect(change).toMatchObject(expected)
  else expect(change).toBeUndefined()
  // The form shows what is going to be stored.
  const { durationScope } = change?.permit ?? given
  // Without a changed permit the given one stays as it is, so its own end is what the form has to
  // show. Permits that have no dates yet are passed over.
  if (given.durationScope) expect(lastDayOf(given, saved(more))).toBe(durationScope?.endDate)
})

test('each kind of work has one permit, of the record itself if there is one', () => {
  const codes = ['CRANE', 'NOISE', 'HEIGHT'].map((_id) => ({ _id, name: _id, groupId: 'G' }))
  const found = permitsFor({
    codes,
    own: [permit({ _id: 'own' })],
    earlier: [permit({ _id: 'old' }), permit({ _id: 'noise', dutyId: 'NOISE' })],
    required: new Map([['HEIGHT', []]]),
  })
  // The entries come in the order of the codes. CRANE has an own and an old permit and the own one
  // wins, NOISE has only an earlier one, and HEIGHT has none but is listed because it is required.
  // The length is compared too, so a second entry for CRANE would fail.
  expect(found).toMatchObject([
    { _id: 'own', approvalStatus: 'APPROVED', groupId: 'G' },
    { _id: 'noise', approvalStatus: 'APPROVED' },
    { name: 'HEIGHT', required: true },
  ])
})
