import type { BrowserContext } from '@playwright/test'

/** The browser's own notes on refused or cut connections; tests cause them on purpose. */
const networkNote = /^(Failed to load resource|WebSocket connection to)/

/**
 * Collects uncaught errors and everything logged as an error, which includes missing texts and what
 * Vue catches in a component.
 *
 * @example
 * test('a broken chart says so', async ({ page, pageErrors }) => {
 *   pageErrors.expect(/Failed to fetch dynamically imported module/)
 */
export class PageErrors {
  private readonly seen: string[] = []
  private readonly expected: RegExp[] = []

  constructor(context: BrowserContext) {
    this.watch(context)
  }

  /** What happens in another browser counts too. */
  watch(context: BrowserContext): void {
    context.on('weberror', (event) => this.seen.push(event.error().stack || String(event.error())))
    context.on('console', (message) => {
      if (message.type() === 'error' && !networkNote.test(message.text())) this.seen.push(message.text())
    })
  }

  /** Errors that match don't fail the test. */
  expect(pattern: RegExp): void {
    this.expected.push(pattern)
  }

  /** The unexpected errors since the last call. */
  take(): string[] {
    const errors = new Set(this.seen.splice(0))
    return [...errors].filter((error) => !this.expected.some((pattern) => pattern.test(error)))
  }
}
