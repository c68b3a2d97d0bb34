/*
 * Runs `openFilledForm` against a test server to check when a form that can't be read may give way
 * to a new one.
 */
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { openFilledForm } from './openForm'

test('a stored form that is answered with nothing does not open as a new one', async () => {
  // The template names are read with a POST and get a list, so the rejection comes from the form
  // itself.
  testServer(({ method }) => ({ body: method === 'GET' ? null : [] }))
  await expect(openFilledForm('f1', 'RSKDEG')).rejects.toThrow('No record')
})

test('only a task begins another form in place of a deleted one', async () => {
  // The slash matters: `form-templates` does not contain `form/` and is still answered.
  testServer(({ path }) => (path.includes('form/') ? { status: 404 } : { body: [] }))
  await expect(openFilledForm('f1')).rejects.toThrow('404')
  expect((await openFilledForm('f1', undefined, { replacesDeleted: true })).loaded).toBeUndefined()
})
