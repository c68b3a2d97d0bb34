/*
 * Checks that `infosOf` tells drugs from companies by position, and leaves the drugs empty when
 * the first list already holds companies.
 */
import { expect, test } from 'vitest'
import { infosOf } from './scanSession'

test('companies stay companies in a session that scanned no drug', () => {
  const drug = { relatedEntity: { _id: 'd', type: 'PHARMADRUG' }, matches: 2 }
  const company = { relatedEntity: { _id: 'c', type: 'PHARMACOMPANY' }, matches: 3 }
  const all = { a: [drug], b: [company] }
  // Only the drug's 2 matches are summed; the company's 3 stay out.
  expect(infosOf({ sessionInfoMap: all })).toEqual({ drugs: [drug], companies: [company], matches: 2 })
  // The server's null for the drugs is gone by now.
  expect(infosOf({ sessionInfoMap: { b: [company] } })).toMatchObject({ drugs: [], companies: [company] })
  expect(infosOf({ sessionInfoMap: { a: [drug] } })).toMatchObject({ drugs: [drug], companies: [] })
})
