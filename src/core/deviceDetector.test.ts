/*
 * Checks which answers of `detectDevice` hold for a user agent, its touch points and a window
 * width, and which address the service worker is registered with. The module keeps the width as
 * shared state that follows resize events, so every case sets it before asking.
 */
import { expect, it, vi } from 'vitest'
import { detectDevice } from './deviceDetector'
import { registerServiceWorker } from './serviceWorker'

const agents = {
  windows: 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 Chrome/140.0 Safari/537.36',
  mac: 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 Version/18.0 Safari/605.1.15',
  iphone: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
  androidPhone:
    'Mozilla/5.0 (Linux; Android 15; Pixel 9) AppleWebKit/537.36 Chrome/140.0 Mobile Safari/537.36',
  androidTablet: 'Mozilla/5.0 (Linux; Android 15; SM-X910) AppleWebKit/537.36 Chrome/140.0 Safari/537.36',
}
const app = `${agents.androidPhone} HalvestorMobileBrowser TasmolindeAndroid`

function widen(width: number): void {
  // Faking the width isn't enough: `innerWidth` isn't reactive, and the module's computed width is
  // refreshed only by the event sent next.
  vi.stubGlobal('innerWidth', width)
  window.dispatchEvent(new Event('resize'))
}

// The widths try the limits: 992 is still a desktop, 800 a tablet and 767 a phone. The mobile
// agents stay phones or tablets even at 1200, because the agent counts beside the width. A
// Macintosh with 5 touch points is taken for a tablet with iOS.
it.each([
  { agent: agents.windows, width: 1200, is: ['isDesktop'] },
  { agent: agents.windows, width: 992, is: ['isDesktop'] },
  { agent: agents.windows, width: 800, is: ['isTablet', 'isPhoneOrTablet', 'isOfflineSupportedDevice'] },
  { agent: agents.windows, width: 767, is: ['isPhone', 'isPhoneOrTablet', 'isOfflineSupportedDevice'] },
  { agent: agents.mac, width: 1200, is: ['isDesktop'] },
  {
    agent: agents.mac,
    touch: 5,
    width: 1200,
    is: ['isIos', 'isTablet', 'isPhoneOrTablet', 'isOfflineSupportedDevice'],
  },
  {
    agent: agents.iphone,
    width: 1200,
    is: ['isIos', 'isPhone', 'isPhoneOrTablet', 'isOfflineSupportedDevice'],
  },
  {
    agent: agents.androidTablet,
    width: 1200,
    is: ['isAndroid', 'isTablet', 'isPhoneOrTablet', 'isOfflineSupportedDevice'],
  },
  {
    agent: app,
    width: 1200,
    is: [
      'isPhoneApp',
      'isPhoneAppNotStarted',
      'isAndroidApp',
      'isAndroid',
      'isPhone',
      'isPhoneOrTablet',
      'isOfflineSupportedDevice',
    ],
  },
])('$agent, $width wide', ({ agent, touch, width, is }) => {
  widen(width)
  const answers = Object.entries(detectDevice(agent, touch))
  // `Object.entries` also runs the getters and keeps the order in which the object declares them,
  // so `is` must list its names in that order.
  expect(answers.filter(([, answer]) => answer).map(([name]) => name)).toEqual(is)
})

it('tells the worker the kind of device', async () => {
  // Refuses on purpose: if `registerServiceWorker` passed the rejection on, the `await` below
  // would fail the test.
  const register = vi.fn(async () => {
    throw new Error('refused')
  })
  vi.stubGlobal('navigator', { serviceWorker: { register } })
  widen(1200)
  await registerServiceWorker()
  // Only the width changes between the two calls, so the kind of device must be worked out anew at
  // each registration.
  widen(400)
  await registerServiceWorker()
  expect(register.mock.calls).toEqual([['./sw.js?device=desktop'], ['./sw.js?device=mobile']])
})
