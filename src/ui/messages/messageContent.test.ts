/*
 * Checks that placeholders are filled in one pass: the name "{{x}}" stays as it is, though the
 * scope has an x.
 */
import { expect, test } from 'vitest'
import { evalMessageContent } from './messageContent'

test.each([
  ['Hello {{ user.name }}', 'Hello {{x}}'],
  ['{{user.missing.deeper}}|{{constructor.name}}', '|'],
  ['No expression, 5 % and %s', 'No expression, 5 % and %s'],
])('%s', (content, text) => {
  expect(evalMessageContent(content, { user: { name: '{{x}}' }, x: 'never' })).toBe(text)
})
