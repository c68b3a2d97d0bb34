import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setKeyStore } from '@/core/crypto/deviceSeal'
import { page, type SessionUserLike } from '@/core/page'
import { clock } from '@/ui/clock'
import { drafts } from './drafts'

const signIn = (_id: string) => (page.user = { _id } as SessionUserLike)
const day = 24 * 60 * 60 * 1000

beforeEach(() => {
  let key: CryptoKey | undefined
  setKeyStore({ load: async () => key, keep: async (made) => (key ??= made) })
  localStorage.clear()
  signIn('ayse')
})
afterEach(() => vi.restoreAllMocks())

test('a long draft comes back, and is not readable in the storage', async () => {
  const work = { comment: 'Yağ sızıntısı '.repeat(40_000) }
  expect(await drafts.write({ 'INS-1': work })).toBe(true)
  expect(await drafts.read('INS-1')).toEqual(work)
  expect(localStorage.getItem('INS-1')).not.toContain('comment')
})

test('two users of one device neither see, overwrite nor remove the draft of the other', async () => {
  await drafts.write({ 'e1-mandatory-': 'hers' })
  signIn('can')
  expect([drafts.keys('e1'), await drafts.read('e1-mandatory-')]).toEqual([[], undefined])
  await drafts.write({ 'e1-mandatory-': 'his' })
  drafts.remove('e1-mandatory-')
  signIn('ayse')
  expect(await drafts.read('e1-mandatory-')).toBe('hers')

  localStorage.setItem('e1-mandatory-', localStorage.getItem('e1-mandatory-')!.replace('ayse', 'can'))
  signIn('can')
  expect(await drafts.read('e1-mandatory-')).toBeUndefined()
})

test('only keys that begin with the prefix count, and what is no draft is passed over', async () => {
  await drafts.write({ 'INS-1': 1, 'PINS-2': 2 })
  localStorage.setItem('INS-3', '{broken')
  localStorage.setItem('INS-4', 'null')
  expect(drafts.keys('INS-')).toEqual(['INS-1'])
})

test('an expired draft leaves the device, whoever wrote it', async () => {
  await drafts.write({ old: 1 })
  localStorage.setItem('SERVER', 'https://example.com')
  vi.spyOn(clock, 'now').mockReturnValue(Date.now() + 8 * day)
  expect(await drafts.read('old')).toBeUndefined()
  signIn('can')
  await drafts.write({ recent: 2 })
  drafts.removeExpired()
  expect(Object.keys(localStorage).toSorted()).toEqual(['SERVER', 'recent'])
})

test('when the device is full the earlier draft stays whole', async () => {
  await drafts.write({ head: 'old', items: 'old' })
  const setItem = localStorage.setItem.bind(localStorage)
  vi.spyOn(localStorage, 'setItem').mockImplementation((key, text) => {
    if (text.length > 1000) throw new Error('Full')
    setItem(key, text)
  })
  expect(await drafts.write({ head: 'new', items: 'new'.repeat(1000) })).toBe(false)
  expect([await drafts.read('head'), await drafts.read('items')]).toEqual(['old', 'old'])
})
