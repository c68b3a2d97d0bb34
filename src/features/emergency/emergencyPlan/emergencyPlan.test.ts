/*
 * Checks the printed documents of a plan, which phone book rows are kept, and how phone numbers
 * are shortened.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { documentsOf, keptRows, maskedPhone } from './emergencyPlan'

beforeAll(() => useRealTexts('tr'))

test('a plan has two documents and eleven numbered appendices, each at its address', () => {
  const documents = documentsOf('p1')
  // The first two are whole documents without a number; the appendices after them must count from
  // 1 without a gap.
  expect(documents.slice(2).map(({ name }) => /\d+/.exec(name)?.[0])).toEqual(
    Array.from({ length: 11 }, (_, index) => String(index + 1)),
  )
  const paths = documents.map(({ address }) => decodeURIComponent(address.replace(/.*emergencyPlan/, '')))
  expect(paths[3]).toBe('/additional/p1/stdGroup/ADTE/stdGroupName/EK-2 ACİL DURUM TAHLİYE EKİBi')
  expect(paths.at(-1)).toBe('/emergencyUnit/p1')
  // The address itself has to be encoded; the check above decodes it first and wouldn't notice.
  expect(documents[3]!.address).not.toMatch(/[ İ]/)
})

test('only rows whose person was taken away go', () => {
  const rows = [{ employee: { _id: 'a' } }, { employee: null }, { employee: {} }, { cellPhone: '5' }]
  // An employee without an id still counts as a person; null and a missing one don't.
  expect(keptRows(rows)).toEqual([rows[0], rows[2]])
})

test.each([
  ['5321234567', '5321234567'],
  ['0 (532) 123 45 67', '5321234567'],
  ['+90 532 123 45 67', '5321234567'],
  ['+49 170 1234567', ''],
  [undefined, ''],
])('the phone number %s is taken over as "%s"', (stored, taken) => {
  expect(maskedPhone(stored)).toBe(taken)
})
