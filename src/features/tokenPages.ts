import type { StateDef } from '@/framework/router/stateDef'

declare module '@/framework/router/stateDef' {
  interface StateData {
    /** On the token page: tells how to reach support. */
    supportFooter?: boolean
    /** On the token page: where a visitor goes on when this page can't be opened. */
    overview?: string
    /** On the token page: where on the main page those who can sign in go on. Gets the state's values. */
    mainPage?(values: object): string | undefined
  }
}

/**
 * What features show to visitors with a content token, found by file name: each `tokenPages.ts` exports its states. No
 * `module.ts` loads there, and the page's size is measured: import nothing of lists and record pages.
 */
export const tokenPages: StateDef[] = Object.values(
  import.meta.glob<StateDef[]>('./*/**/tokenPages.ts', { eager: true, import: 'default' }),
).flat()
