/*
 * Sends requests through `myrest` to a test server that answers 401, with `tokenedHttp401Recovery`
 * registered to deal with the refusals. What the recovery did shows in three places: the paths
 * that reached the server, the calls of `navigation.go` and the list of toasts. The first two are
 * emptied before each test, while the test that counts toasts empties that list itself.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigation, registerTokenRecovery } from '@/core/http/hooks'
import { myrest } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { toasts } from '@/ui/messages/myalert'
import { addTexts } from '@/ui/translate'
import { tokenedHttp401Recovery } from './tokenSession'

registerTokenRecovery(tokenedHttp401Recovery)
const go = vi.spyOn(navigation, 'go').mockResolvedValue()
const server = testServer()
beforeEach(() => {
  server.seen.length = 0
  go.mockClear()
})

/**
 * Several tests read the same names, so the cache is off and each read has to reach the server.
 */
const read = (name: string) =>
  myrest({ method: 'GET', root: 'tulan', segments: ['tokened-content', 't', name], cacheable: false })
/**
 * The last path segment is enough to tell requests apart: a renewal ends in `info`, a read in its
 * own name.
 */
const sent = () => server.seen.map(({ path }) => path.split('/').at(-1))

// Only a refusal that says nothing is worth a renewal. Blanks count as nothing because the text is
// trimmed, and `{}` because it has no `Def`; "No" is an answer, so one request is all.
test.each([
  ['an expired token', { Def: 'TOKEN_EXPIRED' }, 'token-expired', ['a']],
  ['a token of other content', { Def: 'TOKEN_NOT_SUITABLE' }, 'token-unsuitable', ['a']],
  ['a refusal with a reason', { Def: 'NOT_AUTHENTICATED' }, undefined, ['a']],
  ['a refusal in words', 'No', undefined, ['a']],
  ['blanks', ' ', undefined, ['a', 'info', 'a']],
  ['an object without a reason', {}, undefined, ['a', 'info', 'a']],
  ['no body', undefined, undefined, ['a', 'info', 'a']],
])('a 401 with %s', async (_name, body, state, requests) => {
  server.answer = ({ path }) =>
    path.endsWith('info') ? { body: { releaseVersion: '1' } } : { status: 401, body }
  expect((await read('a')).ok).toBe(false)
  expect(go.mock.calls).toEqual(state ? [[state]] : [])
  // A replayed request that is refused again is not sent a third time.
  expect(sent()).toEqual(requests)
})

test('requests whose session has lapsed are sent again one after the other', async () => {
  const refused = new Set(['a', 'b', 'c'])
  server.answer = async ({ path }) => {
    const name = path.split('/').at(-1)!
    // `delete` is true only the first time, so each name is refused once and its replay is
    // answered.
    if (refused.delete(name)) return { status: 401 }
    return { body: { name } }
  }
  const answers = await Promise.all([read('a'), read('b'), read('c')])
  expect(answers.map(({ data }) => data)).toEqual([{ name: 'a' }, { name: 'b' }, { name: 'c' }])
  // The three reads go out together, but each recovery waits for the one before it. So `b` asks
  // for `info` only after the replay of `a` has ended, and no two of them share a renewal.
  expect(sent()).toEqual(['a', 'b', 'c', 'info', 'a', 'info', 'b', 'info', 'c'])
})

test('without a renewed session nothing is sent again, and later requests still try', async () => {
  server.answer = ({ path }) => ({ status: path.endsWith('info') ? 503 : 401 })
  await Promise.all([read('a'), read('b')])
  // The failed renewal of `a` neither blocks the queue nor is remembered: `b` asks for `info`
  // again. Neither read is replayed.
  expect(sent()).toEqual(['a', 'b', 'info', 'info'])
})

// The last two columns are the status of the `info` answer and the number of messages. An expired
// token gives none, since its page tells the visitor already.
test.each([
  ['refused with a reason', { Def: 'NOT_AUTHENTICATED' }, 200, 1],
  ['refused without a new session', undefined, 503, 1],
  ['refused twice', undefined, 200, 1],
  ['sent with an expired token', { Def: 'TOKEN_EXPIRED' }, 200, 0],
])('a visitor learns that what was %s is not stored', async (_what, body, infoStatus, messages) => {
  addTexts('tr', { SERVICE_MESSAGES: { GENERAL: { STATUS_OTHER: 'Tamamlanamadı' } } })
  toasts.splice(0)
  server.answer = ({ path }) =>
    path.endsWith('info') ? { status: infoStatus, body: { releaseVersion: '1' } } : { status: 401, body }
  const segments = ['tokened-content', 't', 'save-quiz']
  expect((await myrest({ method: 'POST', root: 'tulan', segments, data: {} })).ok).toBe(false)
  expect(toasts).toHaveLength(messages)
  // A refused read adds no message, because only writes are reported.
  await read('a')
  expect(toasts).toHaveLength(messages)
})

// The first 401 is empty and starts a renewal; the replay then brings `TOKEN_EXPIRED`, which has
// to be looked at again for the page to open.
test('a token that ran out while the session had lapsed leads to its page', async () => {
  let isRenewed = false
  server.answer = ({ path }) => {
    if (path.endsWith('info')) {
      isRenewed = true
      return { body: { releaseVersion: '1' } }
    }
    return { status: 401, body: isRenewed ? { Def: 'TOKEN_EXPIRED' } : undefined }
  }
  expect((await read('a')).ok).toBe(false)
  expect(go.mock.calls).toEqual([['token-expired']])
})
