/*
 * Checks what `approvals` sends and says when deleting or changing a record needs someone's
 * consent. `setUp` fixes the server's answers and `fillIn` plays the user in the form, so both
 * come before the call under test. Afterwards `server.seen` has the requests in their order, and
 * `told` the messages given to `inform`.
 */
import { expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { type FormOptions, inform, openForm } from '@/ui/dialogs/dialogs'
import { toasts } from '@/ui/messages/myalert'
import './ApprovalFields.vue'
import { page } from '@/core/page'
import { approvals, type ApprovalWish } from './approvals'
import type { DeleteResult } from './types'

// Vitest moves this call above the imports, so `approvals` gets these mocks too.
vi.mock('@/ui/dialogs/dialogs', () => ({ inform: vi.fn(), openForm: vi.fn() }))

const record = { _id: 'r1', ownerId: 't1', name: 'Guard missing' }
const [ayse, can] = [
  { _id: 'a', name: 'Ayşe' },
  { _id: 'c', name: 'Can' },
]

/** The user fills in the form and sends it; a rejection leaves the dialog open until the user gives up. */
function fillIn(fields: Partial<ApprovalWish>): void {
  vi.mocked(openForm).mockImplementation(async ({ props, onSave }: FormOptions) => {
    // Written into the very object that the form was given, as typing would do, so that `onSave`
    // finds the fields there.
    Object.assign(props!.wish as ApprovalWish, fields)
    return Promise.resolve(onSave()).then(
      () => true,
      () => false,
    )
  })
}

function setUp(answer: DeleteResult, request: object | null = {}) {
  // The mocks are shared by all tests of the file; without clearing, `told` would repeat messages
  // of earlier ones. Clearing forgets the calls but keeps what `fillIn` has set.
  vi.mocked(inform).mockClear()
  vi.mocked(openForm).mockClear()
  return testServer(({ method }) => {
    if (method === 'DELETE') return { body: answer }
    // Whatever isn't a deletion gets `request` as its answer; null makes it fail with status 500.
    return request ? { body: request } : { status: 500, body: {} }
  })
}

const command = 'com.halvestor.tulan.model.command'
const told = () => vi.mocked(inform).mock.calls.map(([{ message }]) => message)

test('whoever may not delete a record asks the only approver', async () => {
  const server = setUp({ resolution: 'ApprovalNeeded', approversWithOr: [ayse] })
  fillIn({ reason: 'Made twice' })
  // The result stays "ApprovalNeeded" although the request was sent: the record is still there.
  expect(await approvals.deleteEntity('near-miss', record)).toMatchObject({ resolution: 'ApprovalNeeded' })
  expect(server.seen.map(({ path }) => path)).toEqual(['tulan/near-miss/r1', 'tulan/command-request'])
  // The form was given only a reason, so the approver in the body was chosen in advance, being the
  // only one. `toEqual` also fails on a field too many.
  expect(server.seen[1]!.body).toEqual({
    _class: `${command}.approval.DeleteUnownedEntityApprovalCommandRequest`,
    requestReason: 'Made twice',
    contextEntityRef: record,
    ownerId: 't1',
    approvalStrategy: {
      _class: `${command}.approver.OnlyAssignedCanApproveCommandApprovalStrategy`,
      approverRefs: [ayse],
    },
  })
  expect(told()).toEqual(['BOOTBOX.ALERTS.DELETE_REQUEST_SUBMITTED'])
})

test('nobody is asked to approve a request of their own', async () => {
  // The user is Can, one of the two approvers. Without him only Ayşe is left, and she is chosen as
  // in the test before.
  page.user = { _id: 'c' } as typeof page.user
  const server = setUp({ resolution: 'ApprovalNeeded', approversWithOr: [can, ayse] })
  fillIn({ reason: 'Made twice' })
  await approvals.deleteEntity('near-miss', record)
  // Reset before the expectation, so that a failure here doesn't leave a user behind for the next
  // tests.
  page.user = undefined
  expect(server.seen[1]!.body).toMatchObject({ approvalStrategy: { approverRefs: [ayse] } })
})

test('a change is asked for with what it is to allow, and none of several approvers is chosen in advance', async () => {
  // Nothing is deleted here, so the request for approval is the first one seen.
  const server = setUp({})
  fillIn({ reason: 'New guard', allowedActions: ['MODIFY', 'DELETE'] })
  await approvals.askForModificationAuthorization(record, [ayse, can])
  expect(server.seen[0]!.body).toMatchObject({
    _class: `${command}.approval.ModifyUnownedEntityApprovalCommandRequest`,
    allowedActions: ['MODIFY', 'DELETE'],
    approvalStrategy: { approverRefs: [null] },
  })
})

// Each row has the answer to the deletion, the answer to the request for approval, the messages
// expected and the number of requests. One means the deletion alone; two includes a request for
// approval, here the one that fails and brings no message through `inform`.
test.each<[string, DeleteResult, object | null, string[], number]>([
  [
    'nobody can approve',
    { resolution: 'ApprovalNeeded', approversWithOr: [] },
    {},
    ['NOBODY_CAN_APPROVE'],
    1,
  ],
  ['it is forbidden', { resolution: 'Forbidden' }, {}, ['UNAUTHORIZED_TO_DELETE'], 1],
  ['the request fails', { resolution: 'ApprovalNeeded', approversWithOr: [can] }, null, [], 2],
  ['it is deleted', { removed: true }, {}, [], 1],
])('says and sends no more than needed when %s', async (_case, answer, request, messages, requests) => {
  const server = setUp(answer, request)
  fillIn({ reason: 'Made twice' })
  await approvals.deleteEntity('near-miss', record)
  expect(told()).toEqual(messages.map((name) => `BOOTBOX.ALERTS.${name}`))
  expect(server.seen).toHaveLength(requests)
})

test('a record that stays for another reason is not called deleted', async () => {
  // The server answers without an error and without a `resolution`; only `removed` tells that the
  // record is still there.
  setUp({ removed: false })
  await approvals.deleteEntity('near-miss', record)
  expect(toasts.at(-1)).toMatchObject({ type: 'error', message: 'BOOTBOX.ALERTS.NOT_DELETED' })
})
