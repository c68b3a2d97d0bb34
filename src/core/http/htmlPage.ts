import type { HttpAnswer } from './types'

/** A plain value such as an id may come with the type of HTML too; a page begins with a tag. */
export const isHtmlPage = (body: string, contentType: string | null): boolean =>
  /^\s*<(!doctype html|html)\b/i.test(body) || (!!contentType?.includes('text/html') && /^\s*</.test(body))

/** The body of the failure that such a page counts as. */
export const unexpectedPage = Object.freeze({ error: 'UNEXPECTED_PAGE' })

/** A proxy has answered in the server's place, with its sign-in page for example: a bad gateway. */
export const asFailure = (answer: HttpAnswer): HttpAnswer => ({
  ...answer,
  status: 502,
  data: unexpectedPage,
})
