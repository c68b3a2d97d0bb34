/*
 * Drives the picker through its two methods, with alert and location replaced by mocks and
 * localStorage carrying what one picker leaves for the next. The cases cover the way past the
 * picker when a server is stored, the refusal of unusable addresses, and a probe that fails at
 * first and succeeds later.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clientConfig } from '@/core/config'
import { useServerPicker } from './serverPicker'

const alert = vi.fn()
const assign = vi.fn()
const replace = vi.fn()

beforeEach(() => {
  // Gives `clientConfig.probeUrl` its own code back, which the last test spies on.
  vi.restoreAllMocks()
  vi.stubGlobal('alert', alert.mockReset())
  vi.stubGlobal('location', {
    assign: assign.mockReset(),
    replace: replace.mockReset(),
    origin: 'http://localhost',
  })
  localStorage.clear()
})

test('a stored server leads straight to the login page', () => {
  localStorage.setItem('SERVER', 'https://a.example')
  const picker = useServerPicker('tr-TR')
  picker.init()
  expect(replace).toHaveBeenCalledWith('./login')
  expect(picker.shown).toBe(false)
})

test.each([
  ['   ', 'Please enter a server address.'],
  ['ftp://host', 'URL must start with http:// or https://'],
])('refuses "%s" without remembering it', async (address, message) => {
  const picker = useServerPicker('de-DE')
  picker.address = address
  await picker.setRestUrl()
  expect(alert).toHaveBeenCalledWith(message)
  expect(localStorage.getItem('LAST_ATTEMPTED_SERVER')).toBeNull()
})

test('stores the server only when it answers, and proposes a failed one again', async () => {
  // The same address fails on the first probe and succeeds on the second.
  const probe = vi.spyOn(clientConfig, 'probeUrl').mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const picker = useServerPicker('tr')
  picker.address = ' https://a.example '
  await picker.setRestUrl()
  expect(probe).toHaveBeenCalledWith('https://a.example/login')
  expect([picker.invalid, picker.probing, localStorage.getItem('SERVER')]).toEqual([true, false, null])

  const again = useServerPicker('tr')
  // No edition is called `unknown`, so the default one applies, and the stored attempt wins over
  // the development server.
  again.init('unknown', 'dev')
  expect([again.address, again.applicationName]).toEqual(['https://a.example', 'Tasmolinde'])
  await again.setRestUrl()
  expect(localStorage.getItem('SERVER')).toBe('https://a.example')
  expect(assign).toHaveBeenCalledWith('./login')
})
