/*
 * Saves sets of findings, counts their findings in query answers, and prints or exports them. A
 * finding belongs to a set if either one refers to the other; `findingsOf` joins both directions,
 * so counts, deletion and output agree on what is in a set. `rowsOf` builds the table that the
 * Excel sheet and the print share.
 */
import writeSheet from 'write-excel-file/node'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'

const path = 'non-conformity-set'
const findingPath = 'non-conformity'

const refsOf = (references: unknown) => (references ?? []) as Reference[]
const names = (references: unknown, id: string) => refsOf(references).some(({ _id }) => _id === id)
const listed = (references: unknown) =>
  refsOf(references)
    .map(({ name }) => name)
    .join(', ')

/** Those that the set lists, and those that name it as an origin. */
const findingsOf = (set: StoredRecord, findings: StoredRecord[]) =>
  findings.filter(
    ({ _id, stemmingEntityRefs }) => names(set.ncrRefs, _id) || names(stemmingEntityRefs, set._id),
  )

function withCounts(set: StoredRecord, findings: StoredRecord[]) {
  const own = findingsOf(set, findings)
  // Completed and Refused findings count as closed: with 1 of 3 still open, the percentage is
  // floor(2 / 3 * 100) = 66. An empty set has no percentage, which avoids dividing by zero.
  const open = own.filter(({ state }) => state !== 'Completed' && state !== 'Refused').length
  return {
    ...set,
    openNcrCount: open,
    totalNcrCount: own.length,
    maturityPercentage: own.length ? Math.floor(((own.length - open) / own.length) * 100) : undefined,
  }
}

/** A finding that another set has too, or that the user may not delete, stays. */
function removeFindings(records: Records, set: StoredRecord): void {
  // Expects the set itself to be gone from the records. Were it still there, all its findings
  // would count as shared and none would be removed.
  const findings = records.all(findingPath)
  // The set holds the finding objects themselves, so both lookups have to use the same `findings`
  // array; a second read might give other objects for the same records.
  const shared = new Set(records.all(path).flatMap((other) => findingsOf(other, findings)))
  for (const finding of findingsOf(set, findings))
    if (!shared.has(finding)) records.remove(findingPath, finding._id)
}

/**
 * The titles stand in the order of the cells in `rowsOf`. Photos have to stay last, because the
 * export cuts off the last column when they are not asked for.
 */
const headings = {
  TR: ['Sıra', 'Referans no', 'Ad', 'Açıklama', 'Risk skoru', 'Durum', 'Fotoğraflar'],
  EN: ['No.', 'Reference no.', 'Name', 'Description', 'Risk score', 'State', 'Photos'],
}

function rowsOf(set: StoredRecord, records: Records): string[][] {
  // One query fetches the images for the whole set; each row then picks those whose owners include
  // its finding.
  const photos = records.query('resource/managed-resource', { entityIds: [set._id], image: true })
  return findingsOf(set, records.all(findingPath)).map((finding, index) =>
    [
      index + 1,
      finding.uniqueName,
      finding.name,
      finding.description,
      (finding.riskScoring as { riskScore?: unknown } | undefined)?.riskScore,
      finding.state,
      listed(photos.filter(({ ownerEntityRefs }) => names(ownerEntityRefs, finding._id))),
    ].map((value) => String(value ?? '')),
  )
}

export default defineArea({
  routes(app) {
    app.on(['POST', 'PUT'], `/tulan/${path}`, async (c) => {
      // Takes `companyRef` out of what is saved; the print reads the companies from `companyRefs`.
      const { companyRef: _alsoInTheList, ...set } = await c.req.json<Record<string, unknown>>()
      if (!set.name || !set.dateOfAudit) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(
        c.req.method === 'POST' ? c.var.records.create(path, set) : c.var.records.update(path, set),
      )
    })
    app.post(`/tulan/${path}/query/*`, async (c, next) => {
      // Lets the next handler answer the query first, then rewrites its list with the counts. A
      // failed answer passes through unchanged.
      await next()
      if (!c.res.ok) return
      const answer = (await c.res.json()) as { list: StoredRecord[] }
      // Read once for the whole list instead of once for each set.
      const findings = c.var.records.all(findingPath)
      c.res = Response.json({ ...answer, list: answer.list.map((set) => withCounts(set, findings)) })
    })
    app.delete(`/tulan/${path}/:id`, (c) => {
      const { records } = c.var
      // Fetched before the removal, because `removeFindings` still needs its references
      // afterwards. The findings are left alone if the set was not removed.
      const set = records.get(path, c.req.param('id'))
      const result = records.remove(path, set._id)
      if (result.removed) removeFindings(records, set)
      return c.json(result)
    })
    app.get(`/tulan/${path}/excel-report/:id`, async (c) => {
      const { records } = c.var
      records.demand('NCRSET_READ')
      const set = records.get(path, c.req.param('id'))
      // Languages other than Turkish get the English titles.
      const titles = headings[records.user.languageId.toUpperCase() === 'TR' ? 'TR' : 'EN']
      const cells = [titles.map((value) => ({ value, fontWeight: 'bold' as const })), ...rowsOf(set, records)]
      const shown = c.req.query('withPhoto') === 'true' ? cells : cells.map((row) => row.slice(0, -1))
      // The name is percent-encoded as UTF-8, since a header cannot carry Turkish letters such as
      // ş or ğ directly.
      return c.body(new Uint8Array(await writeSheet(shown).toBuffer()), 200, {
        'Content-Type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
        'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(String(set.name))}.xlsx`,
      })
    })
  },
  printLines: {
    // The gap in the pattern skips the description, and the state and photos after the score are
    // left out too.
    [path]: (set, records) => [
      listed(set.companyRefs),
      listed(set.attendeeRefs),
      '',
      ...rowsOf(set, records).map(
        ([number, reference, name, , score]) => `${number}. ${reference}  ${name}  (${score})`,
      ),
    ],
  },
})
