/*
 * Checks that a view is logged only after the user is known, and what is then posted, with
 * `myrest` mocked.
 */
import { expect, it, vi } from 'vitest'
import { page } from '@/core/page'
import { logViewEvent } from './eventLoggerService'
import { myrest } from './myrest'

vi.mock('./myrest')

const user = {
  _id: 'u1',
  isModuleEnabled: () => true,
  createRef: () => ({ _id: 'u1', name: 'Ayşe Demir', type: 'MANAGING_USER' }),
}

it('logs a view once the user is known', async () => {
  const logged = logViewEvent({ _id: 'e1', name: 'Ali Kaya', ownerId: 'm1' }, 'EMPLOYEE')
  // Gives a call that did not wait for the user a turn to reach `myrest`; without it the next
  // check would prove little.
  await Promise.resolve()
  expect(myrest).not.toHaveBeenCalled()
  page.user = user
  await logged
  expect(myrest).toHaveBeenCalledWith({
    method: 'POST',
    root: 'tulan',
    segments: ['event-log'],
    data: {
      _class: 'com.halvestor.tulan.log.ViewLog',
      createdByRef: { _id: 'u1', name: 'Ayşe Demir', type: 'MANAGING_USER' },
      logOwnerRefs: [{ _id: 'e1', name: 'Ali Kaya', type: 'EMPLOYEE' }],
      ownerId: 'm1',
    },
  })
})
