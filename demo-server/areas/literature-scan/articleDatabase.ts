/*
 * Serves a readable HTML page for a published article, including one that no crawl has collected
 * yet. The `.+` pattern lets the id contain slashes.
 */
import { html } from 'hono/html'
import { defineArea } from '../../areas.ts'
import { notFound } from '../../refusal.ts'
import { publishedArticles } from './articles.ts'

/** In place of the public database of biomedical articles. */
export default defineArea({
  routes(app) {
    app.get('/sample-article/:id{.+}', (c) => {
      // Any part of the address will do and the first match in list order wins: `38114207` finds
      // the article whose address holds `pmid=38114207`.
      const article = publishedArticles.find(({ url }) => url.includes(c.req.param('id')))
      if (!article) throw notFound()
      const { title, resourceName, pages } = article
      return c.html(
        html`<!doctype html>
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width" />
          <title>${title}</title>
          <body style="max-width: 42em; margin: 3em auto; padding: 0 1em; font: 17px/1.6 Georgia, serif">
            <p>${resourceName}</p>
            <h1>${title}</h1>
            ${pages.flat().map((text) => html`<p>${text}</p>`)}
          </body>`,
      )
    })
  },
})
