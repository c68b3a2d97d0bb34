/*
 * Covers the way from text to a point on the map: typed coordinates through readPoint, written
 * addresses through findAddress, and the OpenStreetMap component when no map service is named.
 * Requests go to a spy on fetch, and the settings are stubbed per test, so both must be restored
 * after each one.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { lists } from '@/core/records/storableLists'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import { findAddress, readPoint } from './mapServices'
import OpenStreetMap from './OpenStreetMap.vue'

enableAutoUnmount(afterEach)
beforeEach(() => {
  // findAddress takes names from this list: the ids 41 and 4106 become the town "Gebze, Kocaeli".
  lists.provinces = { '41': { _id: '41', name: 'Kocaeli', children: [{ _id: '4106', name: 'Gebze' }] } }
})
afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

test.each([
  ['40.8376, 29.4108', { latitude: 40.8376, longitude: 29.4108 }],
  ['-33.9 151', { latitude: -33.9, longitude: 151 }],
  ['91, 29', undefined],
  ['40.8376', undefined],
  ['', undefined],
])('the coordinates "%s" are %j', (text, point) => {
  // 91 fits the pattern but exceeds the latitude limit of 90. A lone number doesn't match at all,
  // so both parts become NaN, which fails the range comparison and gives undefined.
  expect(readPoint(text)).toEqual(point)
})

const gebze = { addressText: '700. Sokak & 14', provinceId: '41', districtId: '4106' }

test('an address is looked up as written, else its town', async () => {
  vi.stubEnv('VITE_ADDRESS_SEARCH', 'https://places.example/?q={address}')
  // A query that contains the street gets an empty list, which makes findAddress ask again with
  // the town alone.
  const ask = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (address) =>
      Response.json(String(address).includes('Sokak') ? [] : [{ lat: '40.8', lon: '29.43' }]),
    )
  expect(await findAddress(gebze)).toEqual({ latitude: 40.8, longitude: 29.43 })
  expect(ask.mock.calls.map(([address]) => address)).toEqual([
    'https://places.example/?q=700.%20Sokak%20%26%2014%2C%20Gebze%2C%20Kocaeli',
    'https://places.example/?q=Gebze%2C%20Kocaeli',
  ])
  // findAddress catches the rejection, so a lost connection looks to its caller like an address
  // that was not found.
  ask.mockRejectedValue(new TypeError('no connection'))
  expect(await findAddress(gebze)).toBeUndefined()
})

test('without any map service the point is still seen and typed', async () => {
  for (const name of ['VITE_MAP_TILES', 'VITE_ADDRESS_SEARCH', 'VITE_MAP_ROUTE']) vi.stubEnv(name, '')
  const ask = vi.spyOn(globalThis, 'fetch')
  const view = mount(OpenStreetMap, {
    props: {
      address: gebze,
      geolocation: { latitude: 40.5, longitude: 29 },
      beingInputted: true,
      showRoute: true,
    },
    global: { plugins: [vuetify, texts] },
  })
  await flushPromises()
  expect(view.text()).toContain('MAP.NOT_SET_UP')
  expect(view.get('a').attributes('href')).toBe('geo:40.5,29')
  const input = view.get('input')
  expect(input.element.value).toBe('40.5, 29')
  await input.setValue('40.5, 29.0')
  // The trailing x breaks the number pattern, so the message appears. The text before it, with
  // 29.0, still means the starting point.
  await input.setValue('40.5, 29.0x')
  expect(view.text()).toContain('MAP.NOT_COORDINATES')
  await input.setValue('40.5, 29.07')
  // Looks at the last event alone, which must carry the point from the text with 29.07.
  expect(view.emitted('update:geolocation')?.at(-1)).toEqual([{ latitude: 40.5, longitude: 29.07 }])
  expect(ask).not.toHaveBeenCalled()
})
