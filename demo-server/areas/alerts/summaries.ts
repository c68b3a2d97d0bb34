/*
 * Seeds summaries of missing emergency plans and serves the summary groups, the trimming of
 * summary queries and an Excel report. The query route here only wraps the handler that answers
 * it, while the report runs its own query and flattens the result into rows.
 */
import writeSheet from 'write-excel-file/node'
import { areas, defineArea, type SeedContext } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import type { StoredRecord } from '../../records/store.ts'

interface Summary extends StoredRecord {
  companyRef?: Reference
  summaryGroupRef?: Reference
  relatedEntities?: (Reference & { internalUniqueName?: string })[]
}

const headings = {
  tr: ['Firma', 'Uyarı', 'Sicil no', 'Ad'],
  en: ['Company', 'Alert', 'Registry no.', 'Name'],
}

/** Every fourth workplace lacks its emergency plan. */
function fill({ samples, sites }: SeedContext): void {
  // The index counts all sites, not just the Turkish ones: positions 1, 5, 9 and so on qualify,
  // and only if their language is "tr".
  for (const site of sites.filter(({ language }, index) => language === 'tr' && index % 4 === 1))
    samples.of('summary', site, {
      _class: '.CompaniesSummary',
      summaryType: 'DAILY',
      summaryGroupRef: { _id: 'EMERGENCY_PLAN', name: 'EMERGENCY_PLAN' },
      count: 1,
      totalItems: 1,
      content: 'İşyerinin geçerli bir acil durum planı yok.',
      creationDate: Date.now(),
    })
}

export default defineArea({
  seeds: { missingPlans: { fill } },
  routes(app) {
    app.get('/tulan/user/get-related-summary-groups', (c) => {
      const { records, user } = c.var
      // A reference may be a plain value or a function of the request, so both forms are handled
      // below.
      const groups = areas.reference('relatedsummarygroups')
      const asked = { records, language: user.languageId.toLowerCase(), rest: [], query: {} }
      return c.json((typeof groups === 'function' ? groups(asked) : groups) as object[])
    })

    app.post('/tulan/summary/query/*', async (c, next) => {
      const { whole } = readQuery(await c.req.json<object>())
      // Lets the real handler answer first; the code after it works on the finished response.
      await next()
      // Failed answers pass unchanged, as they need not hold a list.
      if (!whole.hideRelations || !c.res.ok) return
      const answer = (await c.res.json()) as { list: Summary[] }
      const list = answer.list.map(({ relatedEntities: _hidden, ...summary }) => summary)
      // The old body has been consumed by reading it, so a new response must take its place.
      c.res = Response.json({ ...answer, list })
    })

    /** One line for each record that needs attention. */
    app.post('/tulan/summary/excel-report', async (c) => {
      const { records, user } = c.var
      const { whole, companyQuery } = readQuery(await c.req.json<object>())
      // A summary with three related entities gives three rows, and one with none gives no row.
      // The cell order must match headings.
      const rows = records
        .query<Summary>('summary', whole, companyQuery)
        .flatMap(({ companyRef, summaryGroupRef, relatedEntities = [] }) =>
          relatedEntities.map(({ internalUniqueName, name }) =>
            [companyRef?.name, summaryGroupRef?.name, internalUniqueName, name].map((text) => text ?? ''),
          ),
        )
      // Any language other than Turkish gets the English headings.
      const sheet = await writeSheet([
        headings[user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en'],
        ...rows,
      ]).toBuffer()
      return c.body(new Uint8Array(sheet), 200, {
        'Content-Type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
      })
    })
  },
})
