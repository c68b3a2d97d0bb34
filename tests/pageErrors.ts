import type { BrowserContext } from '@playwright/test'
import { newCodes } from '../demo-server/seed/samples.ts'

/** The browser's own notes on refused or cut connections; tests cause them on purpose. */
const networkNote = /^(Failed to load resource|WebSocket connection to)/

const knownAsNew = new Set(Object.values(newCodes).flatMap(Object.values))
/** The page shows a code in readable form; unless the server's samples have it on purpose, its text was forgotten. */
const isForgotten = (text: string): boolean =>
  text.startsWith('Code without a text: ') && !knownAsNew.has(text.split('.').at(-1)!)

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
      const text = message.text()
      if (message.type() === 'error' ? !networkNote.test(text) : isForgotten(text)) this.seen.push(text)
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
