import { offline } from '@/core/http/hooks'
import { authService } from '@/core/session/authService'
import { registerPushTokens } from '@/core/session/pushTokens'
import { events } from '@/ui/events'

/** To be called before the user is read. Nothing is loaded on a device that can have no token. */
export function offerPushTokens(): void {
  registerPushTokens(async (user, inPhoneApp) => {
    if (!inPhoneApp && window.Notification?.permission !== 'granted') return false
    return (await import('./firebaseService')).firebaseService.setUserToken(user, inPhoneApp)
  })
  // On a first visit the worker, to which a token is bound, comes later than the user.
  if (navigator.serviceWorker?.controller) return
  navigator.serviceWorker?.addEventListener(
    'controllerchange',
    () => void authService.updateFirebaseTokenAfterPermissionGrant(),
    { once: true },
  )
}

/**
 * Opens the server's channel, and again whenever the connection or the session has returned: its own tries are few.
 */
export function openPushChannel(): void {
  function subscribe(): void {
    if (offline.isOffline()) return
    import('./atmosphereService').then(
      ({ atmosphereService }) => atmosphereService.subscribe(),
      () => {},
    )
  }
  subscribe()
  events.on('tulan-network-status', ({ online }) => online && subscribe())
  events.on('session-returned', subscribe)
}
