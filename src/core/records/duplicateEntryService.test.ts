/*
 * Checks both duplicate searches and the metric map against small fixed lists. The two tables pass
 * a record, the search options and the expected answer; the last test replaces `queryList`, so
 * that the map is built from given metrics.
 */
import { expect, test, vi } from 'vitest'
import { duplicateEntryService } from './duplicateEntryService'
import { entityService } from './entityService'

const { isDuplicateEntryExist, isDuplicateEntryExistBasedOnSpecifiedDate } = duplicateEntryService
/**
 * "Ofis" has no owner and is compared with records of any tenant; the third has no name and can't
 * match one.
 */
const others = [{ _id: '1', name: 'Depo', ownerId: 't1' }, { _id: '2', name: 'Ofis' }, { _id: '3' }]

// "OFİS" matches "Ofis" because both become "OFIS" once the dotted capital is replaced.
test.each([
  ['another name in other letters', { _id: '9', name: 'DEPO' }, false, true],
  ['another name in Turkish capitals', { _id: '9', name: 'OFİS' }, false, true],
  ['a name of another tenant', { name: 'Depo', ownerId: 't2' }, false, false],
  ['exactly a name of another tenant', { name: 'Depo', ownerId: 't2' }, true, false],
  ['a name of the same tenant', { name: 'Depo', ownerId: 't1' }, true, true],
  ['its own name', { _id: '1', name: 'depo' }, false, false],
  ['no name', { _id: '9', name: '' }, false, false],
  ['exactly another name', { _id: '9', name: 'Depo' }, true, true],
  ['other letters, searched exactly', { _id: '9', name: 'DEPO' }, true, false],
  ['a bare value, searched exactly', 'Ofis', true, true],
  ['its own name, searched exactly', { _id: '1', name: 'Depo' }, true, false],
])('%s', (_case, record, exact, answer) =>
  expect(isDuplicateEntryExist({ record, others, field: 'name', exact })).toBe(answer),
)

/**
 * Month 2 is March, and both are local times, so they share a day in any time zone.
 */
const morning = new Date(2026, 2, 15, 9).getTime()
const noon = new Date(2026, 2, 15, 12).getTime()

// The typed day matches noon without `wholeDays`, since its separators mark it as text.
test.each([
  ['the same moment', noon, false, true],
  ['another time of the day', morning, false, false],
  ['another time, where only days count', morning, true, true],
  ['a typed day', '15.03.2026', false, true],
])('%s', (_case, date, wholeDays, answer) => {
  const search = { record: { _id: '9', date }, others: [{ _id: '1', date: noon }], field: 'date', wholeDays }
  expect(isDuplicateEntryExistBasedOnSpecifiedDate(search)).toBe(answer)
})

test('knows the metrics of a company by specification and month', async () => {
  const validOnDate = noon
  // Just the first metric gets in: the second is being edited, the third has no date.
  const queryList = vi.spyOn(entityService, 'queryList').mockResolvedValue([
    { _id: 'm1', specRef: { _id: 's1' }, validOnDate },
    { _id: 'edited', specRef: { _id: 's2' }, validOnDate },
    { _id: 'm3', specRef: { _id: 's3' } },
  ])
  const map = await duplicateEntryService.getPreviouslyAddedMetricSpecIdDateMap('c1', 'edited')
  expect(map).toEqual({ 's1-03-2026': 'm1' })
  expect(queryList).toHaveBeenCalledWith('metric', { companyIds: ['c1'] })
})
