// The one service worker: a second one on the same scope would replace it. Built by `scripts/vite-worker.ts`.
import { serveOffline } from './offline'
import { handlePushMessages } from './pushMessages'
import { worker } from './scope'

worker.addEventListener('install', () => void worker.skipWaiting())
worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()))

handlePushMessages()

// On a desktop every request goes to the network untouched.
if (new URL(worker.location.href).searchParams.get('device') === 'mobile') serveOffline()
