/*
 * Checks at which moments the permission question appears. Fake timers run past any waiting, and
 * the number of open dialogs tells whether it came.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { offline } from '@/core/http/hooks'
import { getAppConfig } from '@/core/session/appConfig'
import { openDialog, openDialogs } from '@/ui/dialogs/dialogs'
import { askForPermission } from './browserPermission'

vi.mock('@/ui/dialogs/QuestionDialog.vue', () => ({ default: {} }))
vi.mock('@/core/session/appConfig', () => ({ getAppConfig: vi.fn(async () => ({ applicationName: 'Ada' })) }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  document.body.innerHTML = ''
  // Loops over a copy, so that closing a dialog can't disturb the iteration if it leaves the list.
  for (const dialog of [...openDialogs]) dialog.close()
})

async function isAsked(): Promise<boolean> {
  const before = openDialogs.length
  // Not awaited, because the promise stays pending while the question is open. Counting from
  // `before` keeps a dialog opened by the case itself from passing as the question.
  void askForPermission()
  await vi.advanceTimersByTimeAsync(5000)
  return openDialogs.length > before
}

it.each<[string, boolean, () => unknown]>([
  ['on a quiet page', true, () => {}],
  ['without a connection', false, () => vi.spyOn(offline, 'isOffline').mockReturnValue(true)],
  ['above a dialog', false, () => openDialog({})],
  [
    'above a dialog of the page',
    false,
    () => (document.body.innerHTML = '<div class="modal-dialog v-overlay--active"></div>'),
  ],
  [
    'above a dialog that was opened meanwhile',
    false,
    () =>
      vi.mocked(getAppConfig).mockImplementationOnce(async () => {
        // Appears while the application name is being fetched, after the first check has passed,
        // so it is the `when` condition that has to hold the question back.
        document.body.innerHTML = '<div class="modal-dialog v-overlay--active"></div>'
        return { applicationName: 'Ada' } as Awaited<ReturnType<typeof getAppConfig>>
      }),
  ],
])('asks %s: %s', async (_when, expected, prepare) => {
  prepare()
  expect(await isAsked()).toBe(expected)
})
