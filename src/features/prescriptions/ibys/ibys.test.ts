/*
 * Covers how reports to the ministry are judged, shown and sent. The first tests feed hand-made
 * transactions and states to the plain functions of ibys.ts, to the row buttons and to the
 * renderer. The last two run ibysService against a test server: one holds a report open until a
 * listener's promise resolves, the other loses the answer and expects the submission to be found
 * again. Both sign with TURKCELL, which sends at once without the signing dialog.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { registerModules } from '@/framework/declaration/registerModules'
import { type Cases, checkCell } from '@/framework/renderers/testCells'
import { events } from '@/ui/events'
import { useRealTexts } from '@/ui/testTexts'
import ibys from './module'
import { ministryButtons } from './ministryButtons'
import { canBeReported, errorsOf, hasOwnErrors, type IbysTransaction, mustExplain } from './ibys'
import { ibysService } from './ibysService'

/**
 * Three documents with gaps on purpose: a bucket without an answer, an answer without an origin
 * and a document without buckets. The origin goes only to the first error, and fields replace
 * whole properties, so an empty document list removes the errors too.
 */
const transaction = (fields: Partial<IbysTransaction>, origin = 'Ministry'): IbysTransaction => ({
  transactionState: 'STEP1_ERROR',
  signedDocumentAndBucketsList: [
    { requestResponseBuckets: [{}, { step1Response: { origin, errors: [{ message: 'one' }] } }] },
    { requestResponseBuckets: [{ step1Response: { errors: [{ message: 'two' }] } }] },
    {},
  ],
  ...fields,
})

// Two things are needed: one of the three states with a problem, and at least one document. The
// fourth case has the state but an empty list, so there is nothing to explain.
test.each([
  ['an error', {}, true],
  ['no connection', { transactionState: 'COULD_NOT_REACH_MINISTERY_SERVER' }, true],
  ['some were refused', { transactionState: 'STEP1_PARTIAL' }, true],
  ['an error without documents', { signedDocumentAndBucketsList: [] }, false],
  ['on its way', { transactionState: 'STEP1_INPROGRESS' }, false],
] as const)('the answer is explained: %s', (_, fields, expected) =>
  expect(mustExplain(transaction(fields as Partial<IbysTransaction>))).toBe(expected),
)

test('errors come in the order of documents, and only those found here can be mended here', () => {
  expect(errorsOf(transaction({})).map(({ message }) => message)).toEqual(['one', 'two'])
  // It takes both the failed flag and an origin on the client's side. The next two lines each
  // leave out one of them.
  expect(hasOwnErrors(transaction({ failed: true }, 'ClientValidation'))).toBe(true)
  expect(hasOwnErrors(transaction({ failed: true }))).toBe(false)
  expect(hasOwnErrors(transaction({}, 'ClientPreliminary'))).toBe(false)
})

// A record without a state counts as not yet reported, since only the finished states are ruled
// out.
test.each([
  ['STEP1_SUCCESSFUL', false],
  ['NOT_APPLICABLE', false],
  ['STEP1_ERROR', true],
  [undefined, true],
])('a record in state %s can be reported: %s', (ministerySendState, expected) =>
  expect(canBeReported({ ministerySendState })).toBe(expected),
)

test.each([
  ['NOT_SENT', ['ACTIONS.DETAIL']],
  ['STEP2_PARTIAL', ['IBYS.SHOW_ERROR']],
  ['STEP1_SUCCESSFUL', ['training-v2.SHOW_DETAILS']],
  ['SENT_PARTIALLY', []],
  [undefined, []],
])('the button in the row of a record in state %s', (ministerySendState, expected) => {
  // Each button decides by its own condition whether a row has it. No state belongs to two
  // buttons, so a row gets one at most, and none for SENT_PARTIALLY or a missing state.
  const shown = ministryButtons(() => {}).filter(({ when }) => when!({ ministerySendState }))
  expect(shown.map(({ label }) => label)).toEqual(expected)
})

// SENT_PARTIALLY and the empty state have no tone of their own, so both get the combined fallback
// text.
test('lists say how a report went, in the language of the user', async () => {
  await useRealTexts('tr')
  registerModules({ ibys })
  for (const one of [
    ['STEP2_PARTIAL', 'Kısmi'],
    ['SENT_PARTIALLY', 'Belirtilmemiş/Kapsam Dışı'],
    ['', 'Belirtilmemiş/Kapsam Dışı'],
  ] as Cases)
    checkCell('MINISTERY_SEND_STATES', one)
})

test('a report lasts until the page has read its record again', async () => {
  const server = testServer(() => ({ body: { transactionState: 'STEP2_SUCCESSFUL' } }))
  let finish = () => {}
  const read = new Promise<void>((resolve) => (finish = resolve))
  // The listener adds its promise to the array that came with the event; submit waits for all
  // promises in it before it resolves.
  const stop = events.on('ibysSendCompleted', (reads) => void reads.push(read))
  let isDone = false
  const report = async () => {
    await ibysService.informSingleRecordToMinistery({ _id: 's1' }, 'TURKCELL')
    isDone = true
  }
  const reporting = report()
  await vi.waitFor(() => expect(server.seen).toHaveLength(1))
  // Lets the answer and the event pass through, so that only the unfinished read can still hold
  // the report back.
  await flushPromises()
  expect(isDone).toBe(false)
  finish()
  await reporting
  stop()
})

test.each([
  ['one record', () => ibysService.informSingleRecordToMinistery({ _id: 's1' }, 'TURKCELL')],
  [
    'all that were found',
    () =>
      ibysService.informMultipleRecordsToMinistery({}, 'TURKCELL', 'ACTUAL', 'Examination', 'EXAMINATION'),
  ],
])('a report that arrived without an answer is not sent again: %s', async (name, report) => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  // The submission of another record comes first, so taking the first one found would fail. The
  // ids carry the name of the case to keep the two runs apart.
  const submissions = ['other', 's1'].map((_id) => ({ _id: `${name} ${_id}`, relatedEntities: [{ _id }] }))
  const server = testServer(({ path }) => {
    // The sending itself times out, while the queries that look for its outcome are answered.
    if (path.includes('/action/')) return { status: 504 }
    return { body: path.endsWith('/entities') ? [{ _id: 's1' }] : submissions }
  })
  // The second submission is the match because it contains s1, the one record that would be sent
  // now.
  expect(await report()).toMatchObject(submissions[1]!)
  expect(server.seen.filter(({ path }) => path.includes('/action/'))).toHaveLength(1)
})
