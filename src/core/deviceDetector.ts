import { computed, shallowRef } from 'vue'

type Width = 'phone' | 'tablet' | 'desktop'

const resized = shallowRef(0)
window.addEventListener('resize', () => resized.value++)

const width = computed<Width>(() => {
  void resized.value
  if (window.innerWidth < 768) return 'phone'
  return window.innerWidth < 992 ? 'tablet' : 'desktop'
})

/** What a user agent tells; `touchPoints` gives away the tablets that call themselves a desktop. */
export function detectDevice(userAgent: string, touchPoints = 0) {
  const agent = (pattern: RegExp) => pattern.test(userAgent)
  const isPhoneApp = agent(/HalvestorMobileBrowser/i)
  const isIpad = agent(/iPad/) || (agent(/Macintosh/) && touchPoints > 1)
  const isIos = isIpad || agent(/iPhone|iPod/)
  const isAndroid = agent(/Android/i)
  const tabletAgent = isIpad || (isAndroid && !agent(/Mobile/i)) || agent(/Tablet|Silk|Kindle|PlayBook/i)
  const phoneAgent = !tabletAgent && agent(/iPhone|iPod|Android|Windows Phone|BlackBerry|Mobile/i)

  return {
    isPhoneApp,
    /** Inside the phone app, but without its device bridge. */
    get isPhoneAppNotStarted(): boolean {
      return isPhoneApp && !('deviceBridge' in window)
    },
    isAndroidApp: isPhoneApp && agent(/TasmolindeAndroid/i),
    isIOSApp: isPhoneApp && agent(/TasmolindeIos/i),
    isAndroid,
    isIos,
    get isPhone(): boolean {
      return phoneAgent || width.value === 'phone'
    },
    get isTablet(): boolean {
      return tabletAgent || width.value === 'tablet'
    },
    get isPhoneOrTablet(): boolean {
      return phoneAgent || tabletAgent || width.value !== 'desktop'
    },
    get isDesktop(): boolean {
      return !this.isPhoneOrTablet
    },
    /** Offline operation is offered on these devices only. */
    get isOfflineSupportedDevice(): boolean {
      return this.isPhoneOrTablet || isPhoneApp
    },
  }
}

/** The device that this page runs on; answers that depend on the window's width follow it. */
export const deviceDetectorService = detectDevice(navigator.userAgent, navigator.maxTouchPoints)
