/*
 * Checks how drawings are told apart by format, and what a new floor plan holds before its first
 * save.
 */
import { expect, test } from 'vitest'
import type { PendingValues } from '@/framework/router/stateDef'
import { blueprintFormat, newBlueprint } from './blueprintValues'

// Only a list whose first item has a canvasId is v1. The cut-off text can't be parsed and still
// counts as v2, and the last row passes a list that is already parsed.
test.each([
  [undefined, 'v2'],
  ['', 'v2'],
  ['[]', 'v2'],
  ['[null]', 'v2'],
  ['{"objects":[]}', 'v2'],
  ['[{"canvasId":', 'v2'],
  ['[{"canvasId":"a"}]', 'v1'],
  [[{ canvasId: 'a' }], 'v1'],
])('the drawing %j is of format %s', (json, format) => expect(blueprintFormat(json)).toBe(format))

test('a new floor plan belongs to the emergency plan that it is drawn for', async () => {
  const company = Promise.resolve({ _id: 'c', _class: '.HseCompany', name: 'Mill' })
  const plan = { _id: 'p', type: 'EMERGENCY_PLAN', name: 'Plan' }
  // The company is a promise, as newBlueprint awaits it.
  const valuesWith = (params: object) => ({ company, params }) as unknown as PendingValues
  expect(await newBlueprint(valuesWith({ emergencyPlan: plan }))).toMatchObject({
    companyRef: { _id: 'c', type: '.HseCompany' },
    json: '[]',
    stemmingEntityRefs: [plan],
  })
  expect(await newBlueprint(valuesWith({}))).toMatchObject({ stemmingEntityRefs: [] })
})
