/*
 * Checks the deadline of a reaction and the fields that a new reaction takes from its drug. Both
 * depend on `dateCheckOf`, which reads the clock and the translated texts, so the clock is frozen
 * and the English texts are loaded before the first case.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { dateCheckOf } from './dateCheck'
import { newAdverseReactionOf } from './newReaction'

beforeAll(async () => {
  await useRealTexts('en')
  // Months count from 0, so this is noon on 30 June. Cases without an authority date are measured
  // against that day.
  vi.useFakeTimers({ now: new Date(2026, 5, 30, 12) })
})
afterAll(() => void vi.useRealTimers())

/** With seconds, as a clock says it. */
const june = (day: number, hour = 9) => new Date(2026, 5, day, hour, 0, 1).getTime()

// Serious cases have 15 days: 15 June gives 30 June, a difference of 0 and in time, while 14 June
// gives 29 June and is 1 day late. From 1 June the limit is the end of 16 June, so 23:00 that day
// still counts and midnight after it does not.
it.each([
  ['no date', undefined, 'SERIOUS', undefined, 'No dates given', false],
  ['the last day', june(15), 'SERIOUS', undefined, /^Due by .*30/, false],
  ['a day more', june(14), 'SERIOUS', undefined, /^Overdue since .*29/, true],
  ['an open seriousness', june(14), undefined, undefined, /^Overdue/, true],
  ['nothing serious', june(1), 'NOT_SERIOUS', undefined, /^Due by .*30/, false],
  ['passed on in the last hour', june(1), 'SERIOUS', june(16, 23), 'Passed on in time', false],
  ['passed on a day later', june(1), 'SERIOUS', june(17, 0), 'Passed on 1 day late', true],
])('%s', (_, reportingDate, seriousness, authorityReportDate, description, isLate) => {
  const check = dateCheckOf({
    reportingDate,
    authorityReportDate,
    adverseReactionEffect: { seriousness },
  })
  expect(check.isLate).toBe(isLate)
  expect(check.description).toMatch(description)
})

const drug = { _id: 'd1', name: 'Zalor', companyRef: { _id: 'c1', type: 'PHARMACOMPANY', name: 'Tuvana' } }
const oral = { _id: 'O', name: 'Oral' }

// A route without an `_id` is dropped before counting, so `[oral, {}]` leaves one route and sets
// it, while two real routes set none.
it.each([
  ['nothing more', {}, {}],
  [
    'its code and first form',
    {
      atcCodeRef: { _id: 'N02BE01', name: 'Paracetamol' },
      drugForms: [{ amount: 500, unit: 'mg', routes: [oral, {}] }, { amount: 1000 }],
    },
    { compound: 'Paracetamol', amount: 500, unit: 'mg', route: oral },
  ],
  ['several routes', { drugForms: [{ routes: [oral, { _id: 'IV' }] }] }, {}],
])('a new reaction suspects the drug with %s', (_, fields, suspected) => {
  const reaction = newAdverseReactionOf({ ...drug, ...fields })
  // `toEqual` ignores undefined fields, so a form without amount and unit still equals the bare
  // name.
  expect(reaction.suspectedDrugs).toEqual([{ name: 'Zalor', ...suspected }])
  expect(reaction).toMatchObject({
    state: 'INITIAL',
    drugRef: { _id: 'd1', name: 'Zalor', type: 'PHARMADRUG' },
    companyRef: drug.companyRef,
    dateCheck: { description: 'No dates given', isLate: false },
    reactions: [{}],
  })
})
