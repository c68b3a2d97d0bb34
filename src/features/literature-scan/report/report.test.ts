/*
 * Runs `drugBasedReports` over five drugs to pin down its three outcomes and the day comparison
 * behind them.
 */
import { expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { drugBasedReports } from './report'

test('a report says of every drug whether there is something, nothing, or no scan', async () => {
  await useRealTexts('en')
  const hour = 3_600_000
  // This is 21:00 UTC on 29 June. Two hours more must still be the same day, and 24 hours more the
  // next, because only a later day counts as scanned.
  const end = Date.UTC(2026, 5, 29, 21)
  const drugs = [
    { _id: 'found' },
    { _id: 'never limited' },
    { _id: 'scanned on', scanToDate: end + 24 * hour },
    { _id: 'ended', scanToDate: end },
    { _id: 'ended, as typed further west', scanToDate: end + 2 * hour },
  ]
  // Both scans belong to one drug; the later entry replaces the earlier, hence 5.
  const scans = [3, 5].map((approvedCount) => ({ entityRef: { _id: 'found' }, approvedCount }))
  const lines = drugBasedReports(drugs, scans, { durationEndDate: end })
  expect(
    lines.map(({ drug, reportString, report }) => [drug._id, reportString, report?.approvedCount]),
  ).toEqual([
    ['found', '5 findings', 5],
    ['never limited', 'No findings', undefined],
    ['scanned on', 'No findings', undefined],
    ['ended', 'Not scanned in this period', undefined],
    ['ended, as typed further west', 'Not scanned in this period', undefined],
  ])
})
