/*
 * Prints single records as PDFs and mails the address of a report. The GET route finds the
 * record's id in the address and leaves the page to `printRecord`, which prefers an area's own
 * print to the general one. The mail route asks this same server for the report with the sender's
 * cookie, so the rights checked while printing also decide who may send it. Both are fallback
 * routes.
 */
import type { Context } from 'hono'
import { areas, defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { readAddress } from '../../records/recordRoutes.ts'
import { typeOf } from '../../records/records.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { samplePdf } from '../../seed/drawings.ts'

interface Signer {
  name: string
  title?: string
  signerType?: 'approval'
}

interface Mail {
  /** Address below `rest`. */
  report: string
  employeeRef?: Reference
  recipients: string[]
  message?: string
}

/**
 * Lower-case hex digits, 24 of them; words such as `pdf` or `OSHA301` don't match.
 */
const recordId = /^[\da-f]{24}$/

/** A few lines about the record, and a place for each signature. */
async function printRecord(c: Context<Env>, path: string, id: string): Promise<Response> {
  const { records } = c.var
  records.demand(typeOf(path).rights.read)
  const record = records.get(path, id)
  const own = await areas.print('recordPrints', path)?.({ records, found: [record], params: c.req.query() })
  if (own) return c.body(new Uint8Array(own), 200, { 'Content-Type': 'application/pdf' })
  const { name = '', uniqueName = '', companyRef, creationDate } = record
  // The form numbers come from the first strategy record that has any, keyed by class name.
  // Without one the line shows just the record's own number.
  const { formIds = {} } = (records.all('managing-entity-config-strategy').find((one) => one.formIds) ??
    {}) as {
    formIds?: Record<string, string>
  }
  const { signatures = [] } = JSON.parse(c.req.query('signatureFieldsInfo') ?? '{}') as {
    signatures?: Signer[]
  }
  // A form's name counts if it follows `/pdf/` at the end and starts with a capital: `pdf/OSHA301`
  // gives `OSHA301`, while `pdf/<id>` gives undefined, as ids have no capitals.
  const lines = [
    [uniqueName, formIds[typeOf(path).className]].filter(Boolean).join('  '),
    String((companyRef as Reference | undefined)?.name ?? ''),
    new Date(Number(creationDate)).toLocaleDateString('tr'),
    '',
    ...areas.printLines(path, record, records, /\/pdf\/([A-Z]\w*)$/.exec(c.req.path)?.[1]),
    ...signatures.flatMap(({ name, title = '', signerType }) => [
      '',
      `${name}, ${title}${signerType ? ' (onay)' : ''}: ______________________`,
    ]),
  ]
  return c.body(new Uint8Array(samplePdf(String(name), lines)), 200, { 'Content-Type': 'application/pdf' })
}

export default defineArea({
  fallbackRoutes(app, { outbox }) {
    // As in `incident/<id>/pdf/OSHA301` and `inspection/pdf/<id>`.
    app.get('/tulan/*', (c, next) => {
      const address = c.req.path.replace('/rest/tulan/', '')
      if (!address.split('/').includes('pdf')) return next()
      const { path, rest } = readAddress(address)
      // The id may stand before or after `pdf`, so it is known by its shape and not by its place.
      const id = rest.find((segment) => recordId.test(segment))
      return id ? printRecord(c, path, id) : next()
    })

    app.post('/tulan/report-mail', async (c) => {
      const { report, employeeRef, recipients, message = '' } = await c.req.json<Mail>()
      const to = [...recipients, ...(employeeRef ? [String(employeeRef.name)] : [])]
      if (!to.length) throw new Refusal(400, 'MALFORMED_REQUEST')
      // The slash at the end matters twice: `tulan/x` resolves to `/rest/tulan/x`, and the
      // comparison below can't be met by a mere `/restful`.
      const base = new URL('/rest/', c.req.url)
      const address = new URL(report, base)
      // Resolved before it is compared, so `../x` or `//host/x` is judged by where it really
      // leads.
      if (!address.href.startsWith(base.href)) throw notFound()
      // What the sender may not read isn't sent either.
      const answer = await fetch(address, { headers: { cookie: c.req.header('cookie') ?? '' } })
      if (answer.headers.get('Content-Type') !== 'application/pdf') throw notFound()
      // Each recipient gets a mail of their own. It carries the path of the report without its
      // query, and not the PDF.
      for (const recipient of to)
        outbox.send({ kind: 'mail', to: recipient, text: message, secret: address.pathname })
      return c.json({ value: true })
    })
  },
})
