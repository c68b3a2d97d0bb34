/*
 * Runs the push message handlers in a scope made of mocks. `startWorker` collects the listeners
 * that they add, and its functions raise the events and wait for the work to end. The stored host
 * lives in a fake IndexedDB, which workers started in the same test share.
 */
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { beforeEach, expect, it, vi } from 'vitest'
import { clock } from '@/ui/clock'
import { handlePushMessages, type PushScope } from './pushMessages'

const host = 'https://osh.example'
const data = { url: '/main#/task/7', message: '{}' }
const click = { type: 'notificationClick', data }
const pageAt = (url: string) => ({ url, focus: vi.fn(), navigate: vi.fn(), postMessage: vi.fn() })

function startWorker(windows: ReturnType<typeof pageAt>[] = []) {
  const listeners = new Map<string, (event: object) => void>()
  const showNotification = vi.fn()
  const opened = pageAt('')
  const openWindow = vi.fn(async (_address: string) => opened)
  handlePushMessages({
    registration: { showNotification },
    clients: { matchAll: async () => windows, openWindow },
    addEventListener: (name: string, listener: (event: object) => void) => listeners.set(name, listener),
  } as PushScope)
  // The promise's own resolve function serves as `waitUntil`, so awaiting `send` also awaits the
  // work that the listener hands over. A listener that never calls it would leave the test
  // waiting.
  const send = (name: string, event: object) =>
    new Promise((waitUntil) => listeners.get(name)!({ ...event, waitUntil }))
  return {
    showNotification,
    openWindow,
    opened,
    push: (message: object) => send('push', { data: { json: () => message } }),
    tellHost: () => send('message', { data: { type: 'SET_FIREBASE_CONFIG' }, origin: host }),
    click: (clicked?: object) => send('notificationclick', { notification: { data: clicked, close() {} } }),
  }
}

/**
 * Resolves at once, so the tests check the length of the wait without spending it.
 */
const wait = vi.spyOn(clock, 'wait').mockResolvedValue()
// A new factory has no databases, so a host that one test stored can't reach the next.
beforeEach(() => void vi.stubGlobal('indexedDB', new IDBFactory()))

it.each([
  [{ title: 'Task', body: 'Due', icon: 'a.png' }, 'Task', 'Due', 'a.png'],
  [{ title: '', body: '' }, 'Bildirim Başlığı', 'Bildirim içeriği', 'asset/images/site/ico/tasmolinde.ico'],
  [undefined, 'Bildirim Başlığı', 'Bildirim içeriği', 'asset/images/site/ico/tasmolinde.ico'],
])('shows %j', async (notification, title, body, icon) => {
  const worker = startWorker()
  await worker.push({ notification, data })
  // `toEqual` passes over undefined properties, which is why the missing `image` isn't listed.
  expect(worker.showNotification.mock.calls).toEqual([[title, { body, icon, tag: title, data }]])
})

it('a click goes to an open page of the host, which a later worker still knows', async () => {
  // This worker only stores the host. The one started below has to read it from the database.
  await startWorker().tellHost()
  const [other, own] = [pageAt('https://other.example/'), pageAt(`${host}/main#/`)]
  const worker = startWorker([other, own])
  await worker.click(data)
  expect(own.focus).toHaveBeenCalled()
  expect(own.postMessage).toHaveBeenCalledWith(click)
  expect(worker.openWindow).not.toHaveBeenCalled()
})

it('without a page it opens one, and tells it a second later', async () => {
  const worker = startWorker()
  await worker.click()
  await worker.tellHost()
  await worker.click(data)
  // The first click had neither data nor a stored host, so it led to `main` on the build's server.
  // The second came after the host was stored and carried an address of its own.
  expect(worker.openWindow.mock.calls.flat()).toEqual([
    `${import.meta.env.VITE_PUBLIC_SERVER}/main`,
    `${host}/main#/task/7`,
  ])
  expect(wait).toHaveBeenLastCalledWith(1000)
  expect(worker.opened.postMessage).toHaveBeenLastCalledWith(click)
})

it('where no window may be opened, it takes the first', async () => {
  const other = pageAt('https://other.example/')
  const worker = startWorker([other])
  // No open page belongs to the host and opening one fails, which leaves only the first window to
  // navigate.
  worker.openWindow.mockRejectedValue(new Error('not allowed'))
  await worker.tellHost()
  await worker.click(data)
  expect(other.navigate).toHaveBeenCalledWith(`${host}/main#/task/7`)
  expect(other.postMessage).toHaveBeenCalledWith(click)
})
