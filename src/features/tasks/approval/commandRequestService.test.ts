/*
 * Exercises the decisions, descriptions and authorizations of approval requests against a test
 * server and the real English texts. The tests share one answer variable and one log of seen
 * requests, so each test that calls the server sets the answer first.
 */
import { beforeAll, expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { useRealTexts } from '@/ui/testTexts'
import { commandPackage, type CommandRequest } from './commandRequest'
import { commandRequestService as service } from './commandRequestService'
import { requestKinds } from './requestKinds'

/**
 * The server gets a function that reads this variable, so a new assignment changes the next
 * answer.
 */
let answer: { status?: number; body?: unknown } = {}
const server = testServer(() => answer)
beforeAll(() => useRealTexts('en'))

const describe = service.getCommandRequestDescriptionAndActionButtons
const needs = (what: string) => ({
  _class: `${commandPackage}satisfaction.${what}RequiredSatisfactionStrategy`,
})

// An empty strategy has no class and leaves the choice to the second one. A class that is present
// but unknown still wins, which is why Nothing before Reason gives NONE.
test.each([
  [needs('Photo'), needs('Reason'), 'PHOTO'],
  [{}, needs('Reason'), 'REASON'],
  [needs('Nothing'), needs('Reason'), 'NONE'],
  [undefined, undefined, 'NONE'],
])(
  'the requirement %j before %j',
  (completionSatisfactionRequirementStrategy, completionRequirementStrategy, kind) => {
    const request = { completionSatisfactionRequirementStrategy, completionRequirementStrategy }
    expect(service.getCompletionSatisfactionRequirementKind(request)).toBe(kind)
  },
)

// A rollback and a detail button appear without the right to decide, while an unknown class has no
// buttons even with it.
test.each([
  ['approval.DeleteUnownedEntityApprovalCommandRequest', true, 'approve reject'],
  ['approval.DeleteUnownedEntityApprovalCommandRequest', false, ''],
  ['approval.TrainingSpecTemplateCreationApprovalRequest', false, 'detail'],
  ['rollback.RollbackRiskFromRiskBulkImportCommandRequest', false, 'rollback'],
  ['approval.Unknown', true, ''],
])('the buttons of %s, may decide: %s', (name, canApprove, marks) => {
  const { buttons } = describe({ _id: 'r', _class: commandPackage + name, canApprove })!
  // Cuts off "btn-", so that btn-approve and btn-reject read "approve reject".
  expect(buttons.map(({ mark }) => mark.slice(4)).join(' ')).toBe(marks)
})

test('every class has a sentence that is filled completely', () => {
  const named = { _id: 'x', name: 'Name', internalUniqueName: '7' }
  const references =
    'createdByRef contextEntityRef toValue template toManagingEntityRef employeeRef fromCompanyRef toCompanyRef'
  // The same named record fills all references, whichever of them a sentence uses.
  const fields = Object.fromEntries(references.split(' ').map((field) => [field, named]))
  for (const _class of requestKinds.keys()) {
    const request = {
      ...fields,
      _id: 'r',
      _class,
      requestReason: 'Why',
      creationDate: 1e12,
      examDateToPreserve: 1e12,
    }
    // Catches an empty message, a placeholder left in braces, the dash for a missing value, and
    // keys shown in place of their text.
    expect(describe(request)!.message, _class).not.toMatch(/^$|\{\{|–|_REQUEST|COMMAND\./)
  }
})

test('decisions send only what belongs to them, and count only with an answer', async () => {
  answer = { body: { _id: 'r' } }
  const request = { _id: 'r', requestReason: 'Why', canApprove: true }
  expect([await service.approveCommandRequest(request), await service.rejectCommandRequest(request)]).toEqual(
    [true, true],
  )
  // Without an id nothing is sent, so the log below holds two requests, not three.
  expect(await service.confirmAndApproveCommandRequest({})).toBe(false)
  expect(server.seen.map(({ path, body }) => [path, body])).toEqual([
    ['tulan/command-request/r/approve', {}],
    ['tulan/command-request/r/reject', { _id: 'r', requestReason: 'Why' }],
  ])
  answer = { status: 500, body: {} }
  expect(await service.approveCommandRequest(request)).toBe(false)
})

test('only what the server allows now is kept', async () => {
  const requests: CommandRequest[] = [
    { _id: 'a', canApprove: true },
    { _id: 'b' },
    { _id: 'c', canApprove: true },
  ]
  // The answer says nothing of c, which therefore keeps its old mark but isn't among the results.
  answer = { body: { a: false, b: true } }
  expect(await service.injectAuthorizations(requests)).toEqual([requests[1]])
  expect(requests.map(({ canApprove }) => canApprove)).toEqual([false, true, true])
  answer = { status: 500, body: {} }
  expect(await service.injectAuthorizations(requests)).toEqual([])
})
