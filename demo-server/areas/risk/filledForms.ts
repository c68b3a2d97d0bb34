/*
 * Creates, updates and revises filled assessments, and works out when the next one is due. One PUT
 * handler serves both paths: a new form gets its own identity, while for a known one the stored
 * record is loaded first and its server-kept fields are laid over what was sent. A revision then
 * also takes over the corrective actions that pointed at the old form.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { monthsLater } from '../../dates.ts'
import { companyIdsOf } from '../../records/query.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { templateOf } from './formTemplates.ts'

type Fields = Record<string, unknown>

/**
 * Years until the next assessment; a missing or unknown class falls back to 2, the shortest term.
 * A NORMAL workplace gets 12 * 4 = 48 months.
 */
const yearsValid: Record<string, number> = { HIGH: 2, NORMAL: 4, LOW: 6 }

/** By the hazard class of the workplace. */
export function nextMandatoryDate(company: StoredRecord, from: number): number {
  return monthsLater(from, 12 * (yearsValid[String(company.warningClassification)] ?? 2))
}

/**
 * A form without a stored id is identified by the first key of its answers, so data of the shape {
 * metal: ... } gives 'metal'. No data at all gives undefined.
 */
export const subTemplateOf = ({ subTemplateId, data }: StoredRecord): unknown =>
  subTemplateId ?? Object.keys(data ?? {})[0]

/**
 * The position of the spread decides who wins: a date the client sends replaces the computed one,
 * while the id, revision number and archived flag after it can't be overridden.
 */
function create(records: Records, sent: Fields): StoredRecord {
  // The result is not used. The call is there to refuse an unknown template before anything is
  // stored.
  templateOf(records, (sent.templateRef as Reference | undefined)?._id)
  const _id = newRecordId()
  // The company may not be found; the due date then stays undefined unless one was sent.
  const company = records.find('company', String(companyIdsOf(sent as StoredRecord)[0]))
  return records.create('form', {
    nextMandatoryDate:
      company && nextMandatoryDate(company, Number(sent.userSpecifiedCreationDate ?? Date.now())),
    ...sent,
    _id,
    originalEntityId: _id,
    revisionNumber: 1,
    initialRevisionCreationDate: Date.now(),
    archived: false,
  })
}

/** What the server keeps of a form, whatever is sent. */
const keptOf = (known: StoredRecord): Fields => ({
  _class: known._class,
  uniqueName: known.uniqueName,
  originalEntityId: known.originalEntityId ?? known._id,
  revisionNumber: known.revisionNumber,
  initialRevisionCreationDate: known.initialRevisionCreationDate,
  previousRevisionCreationDate: known.previousRevisionCreationDate,
})

/** The actions of a form go on with its new revision. */
function moveActions(store: Store, from: string, to: string): void {
  // Scans all actions, since the link is stored on the action and not on the form. An action
  // qualifies when one of its origins is the old form itself. Then both that origin and those
  // naming the form as parent are pointed at the new id, and other origins stay untouched.
  for (const action of store.all('preventive')) {
    const origins = (action.stemmingEntityRefs ?? []) as (Reference & { parentId?: string })[]
    if (!origins.some(({ _id }) => _id === from)) continue
    const stemmingEntityRefs = origins.map((origin) =>
      origin._id === from
        ? { ...origin, _id: to }
        : origin.parentId === from
          ? { ...origin, parentId: to }
          : origin,
    )
    store.put('preventive', { ...action, stemmingEntityRefs })
  }
}

export default defineArea({
  routes(app, { store }) {
    app.on('PUT', ['/tulan/form', '/tulan/form/revision'], async (c) => {
      const { records } = c.var
      records.demand('RISKASSESSMENT_MODIFY_CREATEDBY_SELF')
      const body = await c.req.json<Fields>()
      if (!body.name) throw new Refusal(400, 'MALFORMED_REQUEST')
      const sent = { ...body, lastModificationDate: Date.now(), lastModifiedBy: referenceTo(records.user) }
      const isRevision = c.req.path.endsWith('/revision')
      // Only the plain path may create. A revision needs a stored form to start from.
      if (!body._id && !isRevision) return c.json(create(records, sent))

      const known = records.get('form', String(body._id))
      // The kept fields come after the sent ones so that a client can't rewrite the revision
      // history. The unique name is the exception: a non-empty one that was sent wins.
      const changed = { ...sent, ...keptOf(known), uniqueName: body.uniqueName || known.uniqueName }
      if (!isRevision) return c.json(records.update('form', changed))
      // An archived form can't be the start of another revision, which is answered with a 409.
      if (known.archived) throw new Refusal(409, 'REVISION_IN_USE')
      // This date must follow the spread, because `changed` already carries the older value from
      // keptOf.
      const revision = records.revise('form', {
        ...changed,
        previousRevisionCreationDate: known.creationDate,
      })
      // Has to wait for the revision, whose new id the actions are to point at.
      moveActions(store, known._id, revision._id)
      return c.json(revision)
    })
    app.post('/tulan/form/next-mandatory-date/:companyId', async (c) => {
      const company = c.var.records.get('company', c.req.param('companyId'))
      // The body is a bare JSON number or string, not an object. Text that is no date becomes NaN
      // and is refused below.
      const from = new Date(await c.req.json<number | string>()).getTime()
      if (Number.isNaN(from)) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json({ nextMandatoryDate: nextMandatoryDate(company, from) })
    })
    app.post('/tulan/form/query', async (c, next) => {
      const query = await c.req.json<Fields>()
      // Only queries that ask for forms without their answers are handled here; the rest go on to
      // the next matching handler.
      if (!query.excludeData) return next()
      return c.json({ list: c.var.records.query('form', query).map(({ data: _data, ...form }) => form) })
    })
  },

  // Whoever may change assessments may go on with a colleague's; only restoring one is up to its maker.
  treatsAsOwn: { form: ({ archived }) => !archived },

  filters: {
    form: { includedTemplateSubIds: (wanted, form) => (wanted as unknown[]).includes(subTemplateOf(form)) },
  },
})
