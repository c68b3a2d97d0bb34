import { expect, test } from 'vitest'
import { boxesIn, lineFromStock, notTaken, overdrawn } from './fromStock'
import { withDrugs } from '../prescription'

const entry = (_id: string, boxAmount: number, drugId?: string) =>
  lineFromStock({ _id, boxAmount, stockableRef: { _id: drugId, name: 'Aspirin' } })

test('lines of one entry leave the stock together, and once', () => {
  const lines = [entry('S', 4, 'D'), { ...entry('S', 4, 'D'), amount: 3 }, entry('T', 9)]
  const wanted = boxesIn([...lines, { _class: '.PrescriptionItem', drugId: 'D', amount: 7 }])
  expect(wanted).toEqual({ S: 4, T: 1 })
  expect(notTaken(wanted, {})).toEqual(wanted)
  expect(notTaken(wanted, { S: 3, T: 2 })).toEqual({ S: 1 })
  expect(overdrawn(lines)).toBeUndefined()
  expect(overdrawn([...lines, entry('S', 4, 'D')])?.stockId).toBe('S')
})

test('what is copied from another prescription is not taken from the stock again', () => {
  expect(boxesIn(withDrugs([], [entry('S', 4, 'D')]))).toEqual({})
})
