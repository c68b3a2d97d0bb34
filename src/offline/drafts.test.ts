/*
 * Exercises the storing of unfinished form work in localStorage, first through direct calls on
 * `drafts`, then through `useDraft` inside a Vue effect scope. The tests share localStorage and
 * `page.user`, so both are set anew before each one, together with a key store held in memory.
 * Whoever is signed in at the moment of a call decides which drafts it sees.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { setKeyStore } from '@/core/crypto/deviceSeal'
import { keepWork } from '@/core/leaving'
import { page, type SessionUserLike } from '@/core/page'
import { clock } from '@/ui/clock'
import { type DraftEntries, drafts, useDraft } from './drafts'

const signIn = (_id: string) => (page.user = { _id } as SessionUserLike)
const day = 24 * 60 * 60 * 1000

beforeEach(() => {
  let key: CryptoKey | undefined
  // The first key stays: a later `keep` gets that one back, so what was sealed earlier in the test
  // can still be opened.
  setKeyStore({ load: async () => key, keep: async (made) => (key ??= made) })
  localStorage.clear()
  signIn('ayse')
})
afterEach(() => vi.restoreAllMocks())

test('a long draft comes back, and is not readable in the storage', async () => {
  // 14 characters repeated 40,000 times make 560,000, some of them outside ASCII.
  const work = { comment: 'Yağ sızıntısı '.repeat(40_000) }
  expect(await drafts.write({ 'INS-1': work })).toBe(true)
  expect(await drafts.read('INS-1')).toEqual(work)
  expect(localStorage.getItem('INS-1')).not.toContain('comment')
})

test('two users of one device neither see, overwrite nor remove the draft of the other', async () => {
  await drafts.write({ 'e1-mandatory-': 'hers' })
  signIn('can')
  expect([drafts.keys('e1'), await drafts.read('e1-mandatory-')]).toEqual([[], undefined])
  // The storage key is already held by the draft of "ayse", so both this write and the removal
  // must leave her entry alone.
  await drafts.write({ 'e1-mandatory-': 'his' })
  drafts.remove('e1-mandatory-')
  signIn('ayse')
  expect(await drafts.read('e1-mandatory-')).toBe('hers')

  // Putting another name into the stored text must not hand the draft over.
  localStorage.setItem('e1-mandatory-', localStorage.getItem('e1-mandatory-')!.replace('ayse', 'can'))
  signIn('can')
  expect(await drafts.read('e1-mandatory-')).toBeUndefined()
})

test('only keys that begin with the prefix count, and what is no draft is passed over', async () => {
  // "PINS-2" contains the prefix, but not at its start.
  await drafts.write({ 'INS-1': 1, 'PINS-2': 2 })
  localStorage.setItem('INS-3', '{broken')
  localStorage.setItem('INS-4', 'null')
  expect(drafts.keys('INS-')).toEqual(['INS-1'])
})

test('an expired draft leaves the device, whoever wrote it', async () => {
  await drafts.write({ old: 1 })
  localStorage.setItem('SERVER', 'https://example.com')
  // The mocked time stands still eight days ahead, so "old" has expired while "recent" has age
  // zero.
  vi.spyOn(clock, 'now').mockReturnValue(Date.now() + 8 * day)
  expect(await drafts.read('old')).toBeUndefined()
  signIn('can')
  await drafts.write({ recent: 2 })
  drafts.removeExpired()
  expect(Object.keys(localStorage).toSorted()).toEqual(['SERVER', 'recent'])
})

test('when the device is full the earlier draft stays whole', async () => {
  await drafts.write({ head: 'old', items: 'old' })
  // Bound before the spy replaces it, otherwise the mock would call itself.
  const setItem = localStorage.setItem.bind(localStorage)
  vi.spyOn(localStorage, 'setItem').mockImplementation((key, text) => {
    if (text.length > 1000) throw new Error('Full')
    setItem(key, text)
  })
  // "head" alone is short enough to be stored, yet it must keep its old value when "items", 3000
  // characters long, fails.
  expect(await drafts.write({ head: 'new', items: 'new'.repeat(1000) })).toBe(false)
  expect([await drafts.read('head'), await drafts.read('items')]).toEqual(['old', 'old'])
})

test('a slow write undoes neither a newer one nor the removal after a save', async () => {
  const writing = [drafts.write({ form: 'first' }), drafts.write({ form: 'second' })]
  await Promise.all(writing)
  expect(await drafts.read('form')).toBe('second')
  const late = drafts.write({ form: 'third' })
  drafts.remove('form')
  await late
  expect(await drafts.read('form')).toBeUndefined()
  // What is typed again after it was given up counts as new.
  await drafts.write({ form: 'second' })
  expect(await drafts.read('form')).toBe('second')
})

test.each([
  ['is given up with it', false, undefined],
  ['stays behind', true, 'typed last'],
])(
  'a form keeps its work soon after each change, and what is left by a link %s',
  async (_, staysBehind, left) => {
    // `vi.waitFor` moves faked timers on at each check, so a delayed write still comes due.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    let work: DraftEntries | undefined
    const scope = effectScope()
    scope.run(() => useDraft(() => work, { staysBehind }))
    expect(await keepWork()).toBe(false)

    const type = (form: string) => {
      work = { form }
      window.dispatchEvent(new Event('input'))
    }
    type('typed')
    vi.advanceTimersByTime(500)
    type('typed on')
    vi.advanceTimersByTime(500)
    await vi.waitFor(async () => expect(await drafts.read('form')).toBe('typed on'))
    // No input event accompanies this change, so only the visibility event can bring it into
    // storage.
    work = { form: 'hidden' }
    document.dispatchEvent(new Event('visibilitychange'))
    await vi.waitFor(async () => expect(await drafts.read('form')).toBe('hidden'))

    // Storage still holds "hidden", so either expected result shows that stopping the scope had an
    // effect.
    work = { form: 'typed last' }
    scope.stop()
    await drafts.write({ other: 1 })
    await vi.waitFor(async () => expect(await drafts.read('form')).toBe(left))
    vi.useRealTimers()
  },
)
