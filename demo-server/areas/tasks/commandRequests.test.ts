// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { userRef } from '../../seed/accounts.ts'
import { useServer } from '../../testing/testServer.ts'
import { commandPackage } from './rollbacks.ts'

/**
 * The cases sign in to this server and also look straight into its store.
 */
const server = useServer()

// The columns are the case's name, the approver asked, the user who decides and the expected
// status. In the third row the doctor is the named approver, so the refusal comes from the
// deletion itself.
test.each([
  ['its author', 'safety', 'safety', 403],
  ['somebody who was not asked', 'admin', 'turkish', 403],
  ['an approver who may not delete the record either', 'doctor', 'doctor', 403],
  ['the approver', 'admin', 'admin', 200],
])('a deletion approved by %s', async (who, asked, decider, status) => {
  // The admin makes the tag and safety files the request, so the first row tests an author who is
  // also the named approver.
  const [admin, safety] = [await server.signIn('admin'), await server.signIn('safety')]
  const made = await admin.post('tulan/tag', { name: `Tag for ${who}` })
  const tag = made.data as StoredRecord
  const filed = await safety.post('tulan/command-request', {
    _class: `${commandPackage}approval.DeleteUnownedEntityApprovalCommandRequest`,
    contextEntityRef: tag,
    approvalStrategy: { approverRefs: [userRef(asked)] },
  })
  const request = filed.data as StoredRecord
  const client = await server.signIn(decider)
  const answer = await client.post(`tulan/command-request/${request._id}/approve`, {
    decisionDescription: 'Yes',
  })
  // A refusal must leave the tag in place and the request pending.
  const { store } = server.get()
  expect([
    answer.status,
    !store.get('tag', tag._id),
    store.get('command-request', request._id)!.approvalState,
  ]).toEqual(status === 200 ? [200, true, 'APPROVED'] : [status, false, 'PENDING'])
})
