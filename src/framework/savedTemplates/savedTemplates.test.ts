/*
 * Checks that a template search finds nested texts and numbers whatever their case, ignores fields
 * starting with an underscore, and accepts empty input.
 */
import { expect, test } from 'vitest'
import { mentions } from './savedTemplates'

const template = {
  _class: '.Template',
  name: 'Yüksekte ÇALIŞMA',
  entries: [{ category: { _id: 'RC105', name: 'Certificate' }, months: 24 }],
}

test.each([
  ['çalışma', true],
  [' certif ', true],
  ['24', true],
  ['', true],
  ['rc105', false],
  ['template', false],
])('a search for "%s" finds the template: %s', (typed, isFound) => {
  expect(mentions(template, typed)).toBe(isFound)
})
