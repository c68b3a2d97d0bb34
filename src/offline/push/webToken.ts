/*
 * Fetches this browser's messaging token from Firebase, with a time limit on each wait that could
 * hang. `getWebToken` is the entrance: it refuses without a project, lets `requestToken` load
 * Firebase and ask, and stores the result if it differs from the stored one. Callers at the same
 * time share one attempt; a failed attempt is given up, so that the next call tries again.
 */
import { once } from '@/core/once'
import { storedText } from '@/core/storage'
import { clock } from '@/ui/clock'

const storedToken = storedText('firebaseWebId')

/**
 * Settles as `work` does, or rejects after `limit` ms. The work itself is not cancelled; its late
 * result is ignored, since a promise settles once. `finally` stops the timer when the work ends
 * first.
 */
function within<Value>(limit: number, work: Promise<Value>): Promise<Value> {
  return new Promise((resolve, reject) => {
    const stop = clock.after(limit, () => reject(new Error(`No answer within ${limit} ms`)))
    void work.then(resolve, reject).finally(stop)
  })
}

async function requestToken(): Promise<string> {
  // Loaded on demand, so that a page which needs no token does not fetch these modules.
  const [{ getApps, initializeApp }, { getMessaging, getToken }] = await Promise.all([
    import('firebase/app'),
    import('firebase/messaging'),
  ])
  // An app that is already initialized is reused.
  const app =
    getApps()[0] ??
    initializeApp({
      apiKey: import.meta.env.VITE_FIREBASE_API_KEY,
      authDomain: import.meta.env.VITE_FIREBASE_AUTH_DOMAIN,
      databaseURL: import.meta.env.VITE_FIREBASE_DATABASE_URL,
      projectId: import.meta.env.VITE_FIREBASE_PROJECT_ID,
      storageBucket: import.meta.env.VITE_FIREBASE_STORAGE_BUCKET,
      messagingSenderId: import.meta.env.VITE_FIREBASE_SENDER_ID,
      appId: import.meta.env.VITE_FIREBASE_APP_ID,
      measurementId: import.meta.env.VITE_FIREBASE_MEASUREMENT_ID,
    })
  const messaging = getMessaging(app)
  const vapidKey = import.meta.env.VITE_FIREBASE_VAPID_KEY as string
  if (!navigator.serviceWorker) return within(2000, getToken(messaging, { vapidKey }))

  // `ready` never rejects and stays pending while no worker is active, so without the limit this
  // could wait forever.
  const serviceWorkerRegistration = await within(1000, navigator.serviceWorker.ready)
  // From now on the worker gets messages, and must know where their clicks lead.
  // eslint-disable-next-line unicorn/require-post-message-target-origin
  serviceWorkerRegistration.active?.postMessage({ type: 'SET_FIREBASE_CONFIG' })
  return within(8000, getToken(messaging, { vapidKey, serviceWorkerRegistration }))
}

/** This browser's address at the messaging service. Rejects in a build that names no project there. */
export const getWebToken = once(async () => {
  // A missing project ends the expression here, before Firebase is loaded. An empty token is
  // refused by the same check below.
  const token = import.meta.env.VITE_FIREBASE_PROJECT_ID && (await requestToken())
  if (!token) throw new Error('This browser has no push token')
  if (token !== storedToken.load()) storedToken.save(token)
  return token as string
})
