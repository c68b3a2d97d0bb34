/*
 * Checks that `stored` keeps JSON text under its key in local storage, and that neither unreadable
 * text nor a refused write reaches the caller as an error.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { stored, storedText } from './storage'

afterEach(() => vi.restoreAllMocks())

it('gives back what was saved under the key, until it is purged', () => {
  const list = stored<{ _id: string }[]>('provinces')
  expect(list.load()).toBeUndefined()
  list.save([{ _id: '34' }])
  expect(localStorage.getItem('provinces')).toBe('[{"_id":"34"}]')
  expect(stored('provinces').load()).toEqual([{ _id: '34' }])
  list.purge()
  expect(list.load()).toBeUndefined()
})

it('counts unreadable text as not found', () => {
  // `storedText` writes the text unchanged, which is how broken JSON gets under a key that
  // `stored` then parses.
  storedText('appInfo').save('{"serverState"')
  expect(stored('appInfo').load()).toBeUndefined()
})

it('keeps the stored value when the browser refuses a write', () => {
  const value = stored<string>('loginData')
  value.save('old')
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  value.save('new')
  expect(value.load()).toBe('old')
})
