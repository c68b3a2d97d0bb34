/*
 * Checks when an ended session may send the page to the login, with the dialog and the navigation
 * replaced. Work that nothing keeps needs the user's consent; work that forms are still keeping is
 * waited for.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ask } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { clientConfig } from './config'
import { leaveForLogin } from './leaving'

vi.mock('@/ui/dialogs/dialogs')
const goToLogin = vi.spyOn(clientConfig, 'goToLogin').mockReturnValue()
/**
 * Makes `dispatchEvent` return false, which `losesNothing` reads as work at risk.
 */
const object = (event: Event) => event.preventDefault()
afterEach(() => window.removeEventListener('beforeunload', object))

test('an ended session takes nothing away that no form keeps, until the user says so', async () => {
  window.addEventListener('beforeunload', object)
  vi.mocked(ask).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  leaveForLogin()
  await vi.waitFor(() => expect(ask).toHaveBeenCalledOnce())
  // Lets the refusal run through the awaits in `leave` before the absence of a call is checked.
  await new Promise((resolve) => setTimeout(resolve))
  expect(goToLogin).not.toHaveBeenCalled()
  leaveForLogin()
  await vi.waitFor(() => expect(goToLogin).toHaveBeenCalledWith(true))
})

test('the page goes once the forms have kept their work', async () => {
  let finish = (_isKept: boolean) => {}
  const stop = events.on('saveEntityToLocalStorageAfterLogout', (running) =>
    running.push(new Promise((resolve) => (finish = resolve))),
  )
  // The spy is shared, so the first test's call would still count.
  goToLogin.mockClear()
  leaveForLogin()
  await new Promise((resolve) => setTimeout(resolve))
  expect(goToLogin).not.toHaveBeenCalled()
  finish(true)
  await vi.waitFor(() => expect(goToLogin).toHaveBeenCalledOnce())
  stop()
})
