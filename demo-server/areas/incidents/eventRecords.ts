/*
 * Stores evidence and expenditure that belong to an event, and adds filters and a sorted query for
 * timeline items. Both saving routes go through `store`, which swaps the event in the body for a
 * reference before it creates or updates the record. The timeline route demands the list right
 * itself before it queries.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { type Records, typeOf } from '../../records/records.ts'
import { Refusal } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { refTo } from '../../seed/samples.ts'

type Fields = Record<string, unknown>

const eventPaths = ['incident', 'near-miss', 'work-stop']

/**
 * `flat` evens out a single id and a list of ids, so a filter may send either.
 */
const belongsTo = (field: string) => (wanted: unknown, record: StoredRecord) =>
  [wanted].flat().includes((record[field] as Reference | undefined)?._id)

/** The client sends the whole event; only a reference to it is kept. */
function eventRef(records: Records, sent: unknown): Reference {
  // A missing event turns into the text “undefined” and is looked up like any other id; an id that
  // no event type has ends in a 400.
  const id = String((sent as Reference | undefined)?._id)
  const path = eventPaths.find((one) => records.find(one, id))
  if (!path) throw new Refusal(400, 'MALFORMED_REQUEST')
  return refTo(path, records.get(path, id))
}

/** New and changed records both arrive by POST. */
function store(records: Records, path: string, ownerField: string, sent: Fields): StoredRecord {
  const fields = { ...sent, [ownerField]: eventRef(records, sent[ownerField]) }
  // An id that is sent but not found leads to a create, not to an error.
  return sent._id && records.find(path, String(sent._id))
    ? records.update(path, fields)
    : records.create(path, fields)
}

export default defineArea({
  filters: {
    evidence: { relatedEvidenceOwnerIds: belongsTo('evidenceOwnerRef') },
    expenditure: { relatedExpenditureOwningIds: belongsTo('relatedEntityRef') },
    'timeline-item': { relatedEntityIds: belongsTo('relatedEntityRef') },
  },
  routes(app) {
    app.post('/tulan/evidence', async (c) =>
      c.json(store(c.var.records, 'evidence', 'evidenceOwnerRef', await c.req.json<Fields>())),
    )
    app.post('/tulan/expenditure', async (c) =>
      c.json(store(c.var.records, 'expenditure', 'relatedEntityRef', await c.req.json<Fields>())),
    )
    app.post('/tulan/timeline-item/query', async (c) => {
      const { records } = c.var
      records.demand(typeOf('timeline-item').rights.list)
      // The body is spread last, so a sort that the client sends replaces the one by event date.
      const query = { sort: { field: 'eventDate' }, ...(await c.req.json<Fields>()) }
      return c.json({ list: records.query('timeline-item', query) })
    })
  },
})
