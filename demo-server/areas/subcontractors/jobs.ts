/*
 * Runs a subcontractor job from its creation through its changes of state, and serves its reports.
 * Saving a job goes through demandFields for the required fields and `moved` for the change of
 * state, which returns the fields that go with it; the result is then updated and noted in the
 * history. Sending documents changes the documents and leaves the job's state alone. The report
 * routes read jobs and hand them to the print and training helpers, and one route sets a worker's
 * watched videos back to incomplete.
 */
import {
  hasAnyMissingDocument,
  hasAnyNotApprovedDocument,
  type RequiredDocumentCategory,
} from '../../../src/features/subcontractors/documents/requiredDocuments.ts'
import {
  type JobRights,
  jobMoves,
  type SubcontractorJobState,
} from '../../../src/features/subcontractors/job/subcontractorJob.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { noteState } from '../../records/history.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import { type Records, referenceTo, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { forbidden, Refusal } from '../../refusal.ts'
import { sentForApproval } from './jobDocuments.ts'
import { printJob, printJobs } from './jobPrint.ts'
import { jobTrainingReport } from './workerTrainings.ts'

const path = 'subcontractor-job'

export interface Job extends StoredRecord {
  description?: string
  jobState?: SubcontractorJobState
  subcontractorRef?: Reference
  companyRef?: Reference
  startDate?: number
  dueDate?: number
  endDate?: number
  assigneeRefs?: Reference[]
  approvedByRef?: Reference
  relatedEmployeeRefs?: Reference[]
  relatedMachineryRefs?: Reference[]
  requiredDocumentCategories?: RequiredDocumentCategory[]
}

const rightsOf = (records: Records): JobRights => ({
  creates: records.holds('SUBCONTRACTOR_CREATE'),
  decides: records.holds('SUBCONTRACTOR_DOCUMENT_APPROVEDENY'),
})

/** What a move brings with it. Refuses one that the job's state or the user's rights don't allow. */
function moved(records: Records, job: Job, from: SubcontractorJobState): Partial<Job> {
  const { jobState: to } = job
  // Leaves before the checks below, so a save that keeps the state needs none of the rights for a
  // move.
  if (to === from) return {}
  // jobMoves lists the moves out of each state; a target missing there gives 409 before any right
  // is looked at.
  const move = jobMoves[from].find(({ toState }) => toState === to)
  if (!move) throw new Refusal(409, 'SUBCONTRACTOR_JOB_MOVED')
  if (records.user.managingRoles.includes('SECURITY') || !move.isOpenTo(rightsOf(records))) throw forbidden()
  if (to === 'APPROVED') {
    if (hasAnyMissingDocument(job) || hasAnyNotApprovedDocument(job))
      throw new Refusal(409, 'SUBCONTRACTOR_JOB_NOT_APPROVED')
    return { approvedByRef: referenceTo(records.user) }
  }
  if (to === 'COMPLETED') return { endDate: Date.now() }
  // The undefined is meant to be spread over the job: it wipes the earlier approver when the job
  // asks for approval again.
  return to === 'AWAITING_APPROVAL' ? { approvedByRef: undefined } : {}
}

function demandFields({ name, companyRef, subcontractorRef, startDate, dueDate }: Job): void {
  // Start and end may fall on the same moment; a missing or zero date is refused.
  const isInOrder = !!startDate && !!dueDate && startDate <= dueDate
  if (!name || !companyRef || !subcontractorRef || !isInOrder) throw new Refusal(400, 'MALFORMED_REQUEST')
}

export default defineArea({
  filters: {
    [path]: {
      statesIn: (wanted, { jobState }) => (wanted as unknown[]).includes(jobState),
    },
  },
  recordPrints: { [path]: ({ records, found }) => printJob(records, found[0] as Job) },

  routes(app, { store }) {
    app.post(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Job>()
      records.demand('SUBCONTRACTOR_CREATE')
      demandFields(sent)
      const firm = records.get('subcontractor', sent.subcontractorRef!._id)
      if (firm.state === 'PROHIBITED') throw new Refusal(409, 'SUBCONTRACTOR_PROHIBITED')
      // The state stands after the spread, so a new job starts here whatever was sent.
      const { _id } = records.create(path, { ...sent, jobState: 'AWAITING_FOR_JOB_DEFINITION' })
      // Read again because the afterCreate hook in jobDocuments.ts stores a version with settled
      // documents.
      return c.json(records.get(path, _id))
    })

    app.put(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Job>()
      const before = records.get<Job>(path, sent._id)
      demandFields(sent)
      // A stored job without a state counts as AWAITING_FOR_JOB_DEFINITION. The end and the
      // approver come from the stored job, so a client can't set them.
      const { jobState: from = 'AWAITING_FOR_JOB_DEFINITION', endDate, approvedByRef } = before
      const jobState = sent.jobState ?? from
      const job = { ...sent, jobState, endDate, approvedByRef }
      // The fields of the move come last and win: going to COMPLETED replaces the stored endDate
      // with the present time, while an unchanged state adds nothing.
      records.update(path, { ...job, ...moved(records, job, from) })
      noteState(store, records, { ...before, state: from }, jobState)
      return c.json(records.get(path, sent._id))
    })

    app.post(`/tulan/${path}/send-pending-documents-for-approval/:id`, (c) => {
      const { records } = c.var
      const job = records.get<Job>(path, c.req.param('id'))
      records.demandChange(path, job, 'modify')
      return c.json(store.put(path, sentForApproval(job)))
    })

    app.post(`/tulan/${path}/:which{query-all|query-ongoing}/pdf-report`, async (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.list)
      const { whole, companyQuery } = readQuery(await c.req.json())
      const pdf = await printJobs(records, records.query<Job>(path, whole, companyQuery))
      return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
    })

    app.get(`/tulan/${path}/remote-training-report/:id`, (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.read)
      return c.json(jobTrainingReport(store, records.get(path, c.req.param('id'))))
    })

    app.post(`/tulan/${path}/set-employee-video-events-incomplete/:employeeId`, async (c) => {
      const employee = c.var.records.get('subcontractor-employee', c.req.param('employeeId'))
      const videoIds = await c.req.json<string[]>()
      // The type argument of `json` checks nothing at run time. A plain string also has `includes`
      // and would match parts of ids.
      if (!Array.isArray(videoIds)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const isMeant = ({ createdByRef, videoRef }: StoredRecord) =>
        (createdByRef as Reference | undefined)?._id === employee._id &&
        videoIds.includes(String((videoRef as Reference | undefined)?._id))
      // The events stay stored with completed set to false, and an empty list of videos changes
      // none.
      for (const event of store.all('video-event').filter(isMeant))
        store.put('video-event', { ...event, completed: false })
      return c.json({ value: true })
    })
  },
})
