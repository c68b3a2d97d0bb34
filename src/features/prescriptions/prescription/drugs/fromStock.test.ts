/*
 * Checks how prescription lines draw on stock entries: how many boxes they want, what is still to
 * be taken, and which entry serves a line.
 */
import { expect, test } from 'vitest'
import { boxesIn, entryFor, lineFromStock, notTaken, overdrawn } from './fromStock'
import { listedDrug, typedDrug } from '../prescription'

const entry = (_id: string, boxAmount: number, drugId?: string) =>
  lineFromStock({ _id, boxAmount, stockableRef: { _id: drugId, name: 'Aspirin' } })

test('lines of one entry leave the stock together, and once', () => {
  const lines = [entry('S', 4, 'D'), { ...entry('S', 4, 'D'), amount: 3 }, entry('T', 9)]
  // The two lines of S add up to 1 + 3 = 4. The last line names no stock entry, so its 7 boxes are
  // not counted.
  const wanted = boxesIn([...lines, { _class: '.PrescriptionItem', drugId: 'D', amount: 7 }])
  expect(wanted).toEqual({ S: 4, T: 1 })
  expect(notTaken(wanted, {})).toEqual(wanted)
  // S still lacks 4 - 3 = 1, while T has more than it needs and drops out.
  expect(notTaken(wanted, { S: 3, T: 2 })).toEqual({ S: 1 })
  expect(overdrawn(lines)).toBeUndefined()
  // A fifth box from S, which holds 4.
  expect(overdrawn([...lines, entry('S', 4, 'D')])?.stockId).toBe('S')
})

test.each([
  [listedDrug({ _id: 'D', name: 'Aspirin' }), 'soon'],
  [{ ...listedDrug({ _id: 'D', name: 'Aspirin' }), amount: 3 }, 'later'],
  [{ ...listedDrug({ _id: 'D', name: 'Aspirin' }), amount: 99 }, 'soon'],
  [typedDrug('ASPIRIN '), 'typed'],
  [listedDrug({ _id: 'E', name: 'Aspirin' }), undefined],
])('%j is given out from the entry %s', (line, expected) => {
  // Three boxes exceed the 2 that expire first, so the later entry serves; 99 exceed both, and the
  // earliest is chosen again.
  const stock = [
    { _id: 'typed', boxAmount: 5, stockableRef: { name: 'Aspirin' } },
    { _id: 'later', boxAmount: 5, expirationDate: 9, stockableRef: { _id: 'D', name: 'Aspirin' } },
    { _id: 'soon', boxAmount: 2, expirationDate: 4, stockableRef: { _id: 'D', name: 'Aspirin' } },
  ]
  expect(entryFor(line, stock)?._id).toBe(expected)
})
