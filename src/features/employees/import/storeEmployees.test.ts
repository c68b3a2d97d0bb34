/*
 * Checks, against a server whose answers the test sets, that employees of a refused company stay
 * unsent and correctable, and that a repeated call posts those alone.
 */
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { sentRows } from '@/framework/imports/sentRows'
import { storeEmployees } from './storeEmployees'

const server = testServer()

test('a second try sends only what the first left over, which can still be corrected', async () => {
  const [ali, ece] = [
    { name: 'Ali', companyRef: { type: 'COMPANY', _id: 'metal' } },
    { name: 'Ece', companyRef: { type: 'COMPANY', _id: 'food' } },
  ]
  server.answer = ({ path }) => ({ status: path.includes('food') ? 400 : 200, body: [] })
  expect(await storeEmployees([ali, ece], 'metal')).toBe(false)
  expect([ali, ece].map((row) => sentRows.has(row))).toEqual([true, false])
  // Forgets the first try's requests, so the list of paths at the end holds the second try alone.
  server.seen.length = 0
  server.answer = () => ({ body: [] })
  expect(await storeEmployees([ali, ece], 'metal')).toBe(true)
  expect(server.seen.map(({ path }) => path)).toEqual(['tulan/company/food/employees'])
})
