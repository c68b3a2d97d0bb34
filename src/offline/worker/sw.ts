// The one service worker: a second one on the same scope would replace it. Built by `scripts/vite-worker.ts`.
import { worker } from './scope'

worker.addEventListener('install', () => void worker.skipWaiting())
worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()))
