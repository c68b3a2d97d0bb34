/*
 * Checks the lookup of service messages and the wait for the page's first language.
 */
import { expect, it, vi } from 'vitest'
import { addTexts } from '@/ui/translate'
import { serviceMessages } from './serviceMessages'

it('finds a message with its values, and nothing where there is no text', () => {
  addTexts('tr', { SERVICE_MESSAGES: { LIMIT: '{{param0}} / {{param1}}', EMPTY: '' } })
  // The value put in for the first placeholder looks like the second, and must not be filled in
  // turn.
  expect(serviceMessages.find('LIMIT', ['{{param1}}', 5])).toBe('{{param1}} / 5')
  expect(serviceMessages.find('EMPTY')).toBeUndefined()
  expect(serviceMessages.find('UNKNOWN')).toBeUndefined()
})

// Works only while nothing in this file has set the language before; later changes are then
// answered at once with the new value.
it('holds back the language until it is first set', async () => {
  const { sharedConstants } = await import('./sharedConstants')
  const arrived = vi.fn()
  const waiting = sharedConstants.getConstants().then(arrived)
  await Promise.resolve()
  expect(arrived).not.toHaveBeenCalled()
  sharedConstants.setConstants('tr', 'tr-TR')
  await waiting
  expect(arrived).toHaveBeenCalledWith({ CURRENT_LANGUAGE: 'tr', CURRENT_LOCALE: 'tr-TR' })
  sharedConstants.setConstants('de', 'de-DE')
  expect((await sharedConstants.getConstants()).CURRENT_LANGUAGE).toBe('de')
})
