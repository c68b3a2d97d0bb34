/*
 * Runs the tours in a mounted dialog host, steers them with key presses and reads the current
 * title from the page. The test server stands in for the request that notes a finished tour, so
 * its answers show up in the user's preferences. The last tests cover the choice of tours and the
 * address that a video is played from.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { registerStates } from '@/framework/router/router'
import DialogHost from '@/ui/dialogs/DialogHost.vue'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import './TourGuide.vue'
import { tourService } from './tourService'
import { getPath } from './videoAddress'

// Missing in the test's DOM.
vi.stubGlobal('visualViewport', new EventTarget())
vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([{ left: 0, right: 9 }] as never)
registerStates([{ name: 'home', url: '/' }])

/**
 * Read at every request, so a test can switch to refusals after the server has been set up.
 */
let isRefused = false
const server = testServer(({ path }) =>
  isRefused ? { status: 500 } : { body: { preferences: { finishedProductTours: [path.split('/').at(-1)] } } },
)
const finished = () => page.user?.preferences?.finishedProductTours

// Only four targets are put on the page, which makes the tour pass over steps such as `stats1`.
// The dialog host is mounted last, because setting `innerHTML` afterwards would remove it from the
// body.
beforeEach(() => {
  isRefused = false
  server.seen.length = 0
  const user = new SessionUser({
    _id: 'u1',
    account: { _id: 'a1' },
    preferences: { finishedProductTours: ['x'] },
  })
  user.setManagingEntities([{ _id: 't1', countryOfOriginId: '276' }], {})
  page.user = user
  document.body.innerHTML = ['header', 'audit', 'sidebar', 'header_help']
    .map((id) => `<p id="${id}">`)
    .join('')
  mount(DialogHost, { attachTo: document.body, global: { plugins: [vuetify, texts] } })
})
enableAutoUnmount(afterEach)
// `openDialogs` is shared by all tests, so a tour left open would still be there for the next one.
afterEach(() => openDialogs.forEach((dialog) => dialog.close()))

const text = () => document.querySelector('.tour h2')?.textContent?.replace('TOUR.PRODUCT_SHORT_2.', '')
const press = async (key: string) => {
  document.querySelector('.tour .v-btn')!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  await flushPromises()
}

// `audit` is on the page, yet its step is missing from these titles: `lead` drops it because the
// user lacks the module. The fourth key press finishes the tour, and `started` settles only after
// `onEnd` has stored the answer.
test('a tour leads past what the page or the tenant lacks, and is noted once it is finished', async () => {
  const started = tourService.getTour('product_short_tour_2')!.start()
  for (const title of ['WELCOME', 'COCKPIT', 'SIDE_BAR_TITLE', 'HELP_TITLE']) {
    await vi.waitFor(() => expect(text()).toBe(title))
    await press('ArrowRight')
  }
  await started
  expect(finished()).toEqual(['product_short_tour_2'])
})

// Leaving resolves the dialog without a true result, so `onEnd` isn't run and no request goes out.
test('a tour that the user leaves is not noted', async () => {
  const started = tourService.getTour('product_short_tour_2')!.start()
  await vi.waitFor(() => expect(text()).toBe('WELCOME'))
  await press('Escape')
  await started
  expect(server.seen).toEqual([])
})

test('a refusal leaves the finished tours as they were', async () => {
  isRefused = true
  await tourService.completeTour('saas-onboarding-video')
  expect(finished()).toEqual(['x'])
})

// The given order is the reverse of the one in `tourPlans`, so a mere filter over the plans would
// fail here.
test('the applicable tours come in the given order, without unknown ones', () => {
  const tours = tourService.getApplicableTours(['prod-onboard', 'later', 'product_short_tour_2'])
  expect(tours.map(({ id }) => id)).toEqual(['prod-onboard', 'product_short_tour_2'])
})

const { VITE_HELP_VIDEO_HOST: host, VITE_HELP_VIDEO_PRIVACY_HOST: privacyHost } = import.meta.env
test.each([
  [`${host}/embed/a1`, `${privacyHost}/embed/a1?showinfo=0&rel=0`],
  [`${host}/embed/a1?start=5`, `${privacyHost}/embed/a1?start=5&showinfo=0&rel=0`],
  ['https://other.example/a1', 'https://other.example/a1?showinfo=0&rel=0'],
  ['javascript:alert(1)', undefined],
  ['https://', undefined],
])('the video at %s plays from %s', (path, address) => {
  expect(getPath({ path })).toBe(address)
})
