import { vi } from 'vitest'

// A part of the page that is loaded first can take seconds on a busy machine, and the default is one.
const { waitFor, waitUntil } = vi
vi.waitFor = (callback, options = 30_000) => waitFor(callback, options)
vi.waitUntil = (callback, options = 30_000) => waitUntil(callback, options)
