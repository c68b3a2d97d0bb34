/*
 * Checks what `creationOf` does after a create request got no answer: the next call finds the
 * stored record and lays later corrections over it. The test server first answers 504, then with a
 * list that holds the record. The last `send` just returns the form's record, so the expectations
 * show what was merged before sending.
 */
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import { SessionUser } from '@/core/session/sessionUser'
import { creationOf } from './creation'

interface Operation extends TulanRecord {
  state?: string
  steps: { _id?: string; name: string }[]
}

test.each([0, 1])(
  'of two attempts without an answer, the one that arrived is found (%i)',
  async (arrived) => {
    page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
    const operation: Operation = { name: 'Cran', steps: [{ name: 'Lift' }] }
    const attempts: Operation[] = []
    const server = testServer(({ path, body }) => {
      if (path.endsWith('/operation')) attempts.push(body as Operation)
      // Typed while the answer is on its way.
      operation.name = 'Crane'
      // Changes an entry in place, which the shallow copy in `sendCopy` shares: only a deep copy
      // taken before sending still has what was sent.
      operation.steps[0]!.name += '!'
      return { status: 504 }
    })
    const creation = creationOf<Operation>('operation')
    const sendCopy = () => entityService.create('operation', { ...operation })
    for (const send of [undefined, sendCopy])
      await expect(creation.create(operation, send)).rejects.toMatchObject({ status: 504 })

    // Attempt 0 comes back as 'o2' and attempt 1 as 'o3', so the id tells which was found.
    server.answer = () => ({ body: [{ ...attempts[arrived], _id: `o${arrived + 2}` }] })
    operation.name = 'Crane 1'
    await creation.create(operation, async () => operation)
    expect(operation).toMatchObject({ _id: `o${arrived + 2}`, name: 'Crane 1' })
  },
)

test('what was corrected after a lost answer is stored, and the rest as the server has it', async () => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const steps = [{ name: 'Lift' }, { name: 'Turn' }]
  const operation: Operation = { name: 'Crane', state: 'Open', steps }
  const stored = {
    ...operation,
    _id: 'o1',
    state: 'AwaitingApproval',
    steps: steps.map((step, index) => ({ _id: `s${index}`, ...step })),
  }
  let isCut = true
  testServer(() => (isCut ? { status: 504 } : { body: [stored] }))
  const creation = creationOf<Operation>('operation')
  await expect(creation.create(operation)).rejects.toMatchObject({ status: 504 })

  isCut = false
  operation.steps = [{ name: 'Lift' }]
  await creation.create(operation, async () => operation)
  // The state is still 'Open' as sent, so the server's 'AwaitingApproval' wins; the steps went
  // from two to one, so the form's list replaces the stored one whole, ids included.
  expect(operation).toEqual({ ...stored, steps: [{ name: 'Lift' }] })
})
