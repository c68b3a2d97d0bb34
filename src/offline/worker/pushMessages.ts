/*
 * Shows a notification for a push message, and on a click brings a page to the front and posts the
 * click to it. The host of that page is the origin of the last `SET_FIREBASE_CONFIG` message. It
 * is kept in IndexedDB because a worker loses its memory when the browser stops it. The listeners
 * share one database connection and pass their work to `waitUntil`, so that the worker isn't
 * stopped halfway.
 */
import { type IDBPDatabase, openDB } from 'idb'
import { clock } from '@/ui/clock'
import type { ExtendableEvent } from './scope'

interface PushMessage {
  notification?: { title?: string; body?: string; image?: string; icon?: string }
  data?: { url?: string }
}

interface PageWindow {
  url: string
  /**
   * Optional, so `openPage` tests for it before it picks a page of the host.
   */
  focus?(): Promise<unknown>
  navigate(address: string): Promise<unknown>
  postMessage(message: unknown): void
}

interface PushEvents {
  push: { data: { json(): unknown } | null }
  notificationclick: { notification: Pick<Notification, 'data' | 'close'> }
  message: { data: { type?: string } | null; origin: string }
}

/** The worker's globals that push messages need. */
export interface PushScope {
  registration: { showNotification(title: string, options: object): Promise<void> }
  clients: {
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<PageWindow[]>
    openWindow(address: string): Promise<PageWindow | null>
  }
  addEventListener<Name extends keyof PushEvents>(
    name: Name,
    listener: (event: ExtendableEvent & PushEvents[Name]) => void,
  ): void
}

/** The time that a new page gets to start listening. */
const pageStart = 1000

/**
 * Shows push messages and leads their clicks to a page. The messaging library stays out of the worker: it
 * would show each message a second time, and keep the click on that one to itself.
 */
export function handlePushMessages(scope = globalThis as unknown as PushScope): void {
  // Holds the promise and not the database, so calls that come during the opening share it.
  let opening: Promise<IDBPDatabase> | undefined
  const settings = async () =>
    (opening ??= openDB('FirebaseServiceWorkerDB', 1, {
      // Runs when the browser has no such database yet. Records are stored under their `key`
      // property, so `host` finds what the message listener puts.
      upgrade: (database) => void database.createObjectStore('settings', { keyPath: 'key' }),
    }))

  async function readHost(): Promise<string> {
    // A database that can't be opened or read counts as one without a host, and a click still
    // leads somewhere.
    const stored = await settings()
      .then((database) => database.get('settings', 'host') as Promise<{ value: string } | undefined>)
      .catch(() => undefined)
    return stored?.value ?? `${import.meta.env.VITE_PUBLIC_SERVER}/`
  }

  async function show(content: { json(): unknown }): Promise<void> {
    const { notification, data } = (content.json() ?? {}) as PushMessage
    const title = notification?.title || 'Bildirim Başlığı'
    // With the title as its tag, a message replaces an earlier notification of the same title
    // instead of adding one.
    await scope.registration.showNotification(title, {
      body: notification?.body || 'Bildirim içeriği',
      tag: title,
      image: notification?.image,
      icon: notification?.icon || 'asset/images/site/ico/tasmolinde.ico',
      data,
    })
  }

  async function openPage(data: PushMessage['data']): Promise<void> {
    const host = await readHost()
    const target = host + (data?.url || 'main').replace(/^\//, '')
    const windows = await scope.clients.matchAll({ type: 'window', includeUncontrolled: true })
    let page = windows.find(({ url, focus }) => url.includes(host) && focus)
    // An open page is not navigated here, which would reload it or lose its state; it learns the
    // target from the message below.
    if (page) await page.focus!()
    else {
      // A refusal and a null result both end as undefined, which leads to the first open window,
      // if there is one.
      page = (await scope.clients.openWindow(target).catch(() => null)) ?? undefined
      if (!page && windows[0]) {
        page = windows[0]
        await page.navigate(target)
        await page.focus?.()
      } else await clock.wait(pageStart)
    }
    // eslint-disable-next-line unicorn/require-post-message-target-origin
    page?.postMessage({ type: 'notificationClick', data })
  }

  const finish = (event: ExtendableEvent, work: Promise<unknown>) => event.waitUntil(work.catch(() => {}))

  scope.addEventListener('push', (event) => event.data && finish(event, show(event.data)))
  scope.addEventListener('notificationclick', (event) => {
    event.notification.close()
    finish(event, openPage(event.notification.data as PushMessage['data']))
  })
  scope.addEventListener('message', (event) => {
    if (event.data?.type !== 'SET_FIREBASE_CONFIG') return
    const host = { key: 'host', value: `${event.origin}/` }
    finish(
      event,
      settings().then((database) => database.put('settings', host)),
    )
  })
}
