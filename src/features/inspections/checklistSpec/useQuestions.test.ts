/*
 * Checks that the part which useQuestions registers with its screen reports a change once a
 * question is removed. The screen has just the three members needed for that, and the server
 * answers with an empty list.
 */
import { expect, onTestFinished, test } from 'vitest'
import { effectScope, reactive } from 'vue'
import { testServer } from '@/core/http/testServer'
import type { EntityDetail, SavePart } from '@/framework/records/entityDetail'
import type { ChecklistSpec } from './checklistSpec'
import { useQuestions } from './useQuestions'

test('a removed question counts as a change of the questions, which another revision does not have', () => {
  testServer(() => ({ body: [] }))
  const parts: SavePart<ChecklistSpec>[] = []
  const record = { sections: [{ sectionName: 'Deck', itemRefs: [{ _id: 'a' }, { _id: 'b' }] }] }
  const register = (part: SavePart<ChecklistSpec>) => parts.push(part)
  const screen = reactive({ record, beingEdited: true, register }) as unknown as EntityDetail<ChecklistSpec>
  // The watcher inside useQuestions belongs to this scope and ends with it after the test.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const questions = scope.run(() => useQuestions(screen))!
  expect(parts[0]!.changed?.()).toBe(false)
  questions.remove('a')
  expect(parts[0]!.changed?.()).toBe(true)
})
