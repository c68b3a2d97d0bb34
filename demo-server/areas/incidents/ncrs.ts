/*
 * Keeps the life cycle of findings, from submission or entry through planned actions to
 * completion, and registers it with defineArea. Findings and preventive actions point at each
 * other through stemmingEntityRefs: an action names the findings it came from, and the hooks for
 * actions add it to, or take it from, those findings and move their state along. The helper change
 * stores a finding and then notes the state it reached. The routes cover editing, completing and
 * linking in bulk.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { noteState } from '../../records/history.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { createImportedAction, scoredImport } from './importedRows.ts'

type Fields = Record<string, unknown>

const path = 'non-conformity'
/**
 * Holding one of these roles is enough to make a new finding a submission that awaits approval.
 */
const selfServiceRoles = ['VELSHARE_USER', 'NCR_CREATION_ROLE']

/**
 * A record without references yields an empty list, so callers can map and filter without a check.
 */
const originsOf = (record: StoredRecord) => (record.stemmingEntityRefs ?? []) as Reference[]
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
/**
 * Origins that are not findings have no record under this path and drop out, because flatMap
 * flattens the empty list away.
 */
const findingsOf = (action: StoredRecord, store: Store) =>
  originsOf(action).flatMap(({ _id }) => store.get(path, _id) ?? [])

/** The first who is assigned to the company's safety service. */
function supervisorAt(companyId: string | undefined, store: Store): Reference | undefined {
  const isSafetyJob = ({ jobOwningEntity, jobContract }: StoredRecord) =>
    idOf(jobOwningEntity) === companyId &&
    idOf((jobContract as Fields | undefined)?.contractScopeRef) === 'OCCUPATIONALSAFETY'
  const jobs = store.all('job').filter(isSafetyJob)
  // Takes the first assignment over all matching jobs in store order; jobs without assignments add
  // nothing, and no match at all gives undefined.
  return jobs.flatMap((job) => (job.jobAssignments ?? []) as { userRef?: Reference }[])[0]?.userRef
}

/**
 * The fields win over those of the finding. History receives the finding as it was before,
 * together with the new state, so pass the unmodified record here.
 */
function change(finding: StoredRecord, fields: Fields, records: Records, store: Store): StoredRecord {
  const changed = store.put(path, { ...finding, ...fields })
  noteState(store, records, finding, changed.state)
  return changed
}

/** Closes a finding that is being worked on, in the user's name. */
function completeFinding(id: string, records: Records, store: Store): StoredRecord {
  const finding = records.get(path, id)
  // The supervisor may close the finding without the demand for 'modify'; everyone else goes
  // through it first.
  if (idOf(finding.supervisingUserRef) !== records.user._id) records.demandChange(path, finding, 'modify')
  // Completing twice returns the stored record, so the first completion date and user stay.
  if (finding.state === 'Completed') return finding
  if (['AwaitingApproval', 'Refused'].includes(String(finding.state))) throw new Refusal(409, 'NCR_NOT_OPEN')
  const closure = { completionDate: Date.now(), completedByRef: referenceTo(records.user) }
  return change(finding, { state: 'Completed', ...closure }, records, store)
}

export default defineArea({
  filters: {
    [path]: {
      // Accepts one id or a list of ids.
      supervisedByUserId: (wanted, record) => [wanted].flat().includes(idOf(record.supervisingUserRef)),
    },
  },
  imports: { [path]: scoredImport('findingDate') },
  afterCreate: {
    [path](created, records, { store }) {
      const isSubmission = records.user.managingRoles.some((role) => selfServiceRoles.includes(role))
      // For a submission, state and origin are forced: a sent 'Completed' still becomes
      // 'AwaitingApproval'. For others the sent values stand and only gaps are filled.
      const finding = store.put(path, {
        ...created,
        name: created.name ?? created.description,
        state: isSubmission ? 'AwaitingApproval' : (created.state ?? 'Open'),
        origin: isSubmission ? 'EMPLOYEE_USER' : (created.origin ?? 'MANAGING_USER'),
        domainContext: created.domainContext ?? 'HSE',
        findingDate: created.findingDate ?? created.creationDate,
        supervisingUserRef: created.supervisingUserRef ?? supervisorAt(idOf(created.companyRef), store),
      })
      createImportedAction(path, finding, records, store)
    },
    preventive(action, records, { store }) {
      for (const finding of findingsOf(action, store)) {
        const stemmingEntityRefs = [...originsOf(finding), refTo('preventive', action)]
        // Only an open finding advances; one that awaits approval or is completed gains the link
        // but keeps its state.
        const state = finding.state === 'Open' ? 'ActionPlanned' : finding.state
        change(finding, { stemmingEntityRefs, state }, records, store)
      }
    },
  },
  afterRemove: {
    preventive(action, { store }) {
      for (const finding of findingsOf(action, store)) {
        const stemmingEntityRefs = originsOf(finding).filter(({ _id }) => _id !== action._id)
        // With two linked actions, removing one leaves the finding 'ActionPlanned'; removing the
        // second takes it back to 'Open'.
        const hasActions = stemmingEntityRefs.some(({ type }) => type === 'PREVENTIVE_ACTION')
        const state = finding.state === 'ActionPlanned' && !hasActions ? 'Open' : finding.state
        store.put(path, { ...finding, stemmingEntityRefs, state })
      }
    },
  },
  routes(app, { store }) {
    app.put(`/tulan/${path}`, async (c, next) => {
      const sent = await c.req.json<Fields>()
      // Lists are left to the next handler; this one edits a single finding.
      if (Array.isArray(sent)) return next()
      const { records } = c.var
      const before = records.get(path, String(sent._id))
      // Leaving 'Completed' clears the closing fields. For 'Completed' this is false, and
      // spreading false adds nothing.
      const reopened = sent.state !== 'Completed' && { completionDate: undefined, completedByRef: undefined }
      const after = records.update(path, { ...sent, ...reopened })
      noteState(store, records, before, after.state)
      return c.json(after)
    })
    app.get(`/tulan/${path}/:id/complete`, (c) =>
      c.json(completeFinding(c.req.param('id'), c.var.records, store)),
    )
    app.post(`/tulan/${path}/insert-stemming`, async (c) => {
      const { stemmingEntity, stemmedEntities } = await c.req.json<{
        stemmingEntity?: Reference
        stemmedEntities?: string[]
      }>()
      if (!stemmingEntity?._id || !Array.isArray(stemmedEntities)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const { records } = c.var
      const link = (id: string) => {
        const finding = records.get(path, id)
        // Dropping an existing link to the same entity first keeps a repeated call from linking it
        // twice.
        const others = originsOf(finding).filter(({ _id }) => _id !== stemmingEntity._id)
        return records.update(path, { ...finding, stemmingEntityRefs: [...others, stemmingEntity] })
      }
      return c.json(records.together(() => stemmedEntities.map(link)))
    })
  },
})
