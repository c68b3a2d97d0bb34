/*
 * Checks the addresses of certificates, the question asked about sessions that are already over,
 * and the completion of sessions. Requests go to a test server that answers with their own body
 * and records them in seen, while the dialogs are replaced, so no test waits for a user.
 */
import { expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { ask } from '@/ui/dialogs/dialogs'
import { trainingService } from './trainingService'

// Vitest moves this above the imports, so trainingService already gets the replaced ask.
vi.mock('@/ui/dialogs/dialogs', () => ({ ask: vi.fn(), inform: vi.fn(), openDialogs: [] }))

const server = testServer(({ body }) => ({ body }))
const ada = { _id: 'a', name: 'Ada' }

test('an address carries the certificate’s form as one value', () => {
  // The header is full of characters that would split or cut off an address if they weren't
  // escaped.
  const form = { successfulCertificateHeader: "Kaya & Oğlu + (it's #1)?" }
  const address = new URL(trainingService.getCertificateDownloadLink(form, 's1', 'e1'), 'http://x')
  expect(address.pathname).toMatch(/\/rest\/tulan\/training\/certificate\/for-session\/s1\/e1$/)
  expect([...address.searchParams.keys()]).toEqual(['certificateFormInfoString'])
  expect(JSON.parse(address.searchParams.get('certificateFormInfoString')!)).toEqual(form)
  // encodeURIComponent alone leaves these characters as they are.
  expect(address.search).not.toMatch(/['()!*]/)

  const selected = trainingService.getSelectedCertificatesDownloadLink(form, { certificateIds: ['c1'] })
  expect(selected).toContain('/print-specified-certificates/?certificatesString=')
  expect(JSON.parse(new URL(selected, 'http://x').searchParams.get('certificatesString')!)).toEqual({
    certificateIds: ['c1'],
    certificateFormInfo: form,
  })
})

test.each([
  ['over for a minute', -60_000, 1],
  ['not over yet', 60_000, 0],
])('a new session that is %s is asked about %i times', async (_, distance, times) => {
  // The reset also clears the calls counted in the previous case.
  vi.mocked(ask).mockReset().mockResolvedValue(undefined)
  const session = { _id: 's1', endDate: Date.now() + distance, attendeeRefs: [ada] }
  expect(await trainingService.handlePastDateSessionCreation(session)).toBeUndefined()
  expect(ask).toHaveBeenCalledTimes(times)
})

test('a session without any result is not sent', async () => {
  // The server is shared by the whole file, so earlier requests have to go first.
  server.seen.length = 0
  // A missing result, one without lists and one with empty lists are all rejected before any
  // request.
  for (const result of [undefined, {}, { successfulEmployeeRefs: [], failedEmployeeRefs: [] }])
    await expect(trainingService.completeTrainingSession({ _id: 's1', result })).rejects.toBeDefined()
  expect(server.seen).toEqual([])
  // Needs no result: everybody who attends is sent as successful.
  await trainingService.completePrematureTrainingSession({ _id: 's1', attendeeRefs: [ada] })
  expect(server.seen.map(({ path, body }) => [path, body])).toEqual([
    [
      'tulan/training/complete',
      { _id: 's1', attendeeRefs: [ada], result: { successfulEmployeeRefs: [ada] } },
    ],
  ])
})
