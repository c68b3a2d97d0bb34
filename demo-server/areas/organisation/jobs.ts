/*
 * Finds jobs by owner or by assignee, starts new ones under a contract and changes who is assigned
 * to them. A job belongs to a company, a department or a zone, and carries its assignments as a
 * list inside the record. Both the route here and the sheet import go through initiate and pass
 * its result to startProcess. Queries first widen the wanted owners by the parts below them, and
 * the filter of this area then tests a job's owner against that widened list.
 */
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { referenceTo, type Records } from '../../records/records.ts'
import { startProcess } from '../tasks/processes.ts'
import { jobContracts } from './workLists.ts'
import { notFound, Refusal } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'

/**
 * One person's share in a job. It has no id of its own, so the code below tells assignments apart
 * by user, role or object identity.
 */
export interface Assignment {
  userRef?: Reference
  managingRole?: string
  defaultAssignment?: boolean
  approvalInfo?: { approved?: boolean; approvalDate?: number; approvedBy?: Reference }
}

export interface Job extends StoredRecord {
  jobOwningEntity?: Reference
  jobAssignments?: Assignment[]
}

/**
 * StoredRecord doesn't type its further fields, hence the cast; a job without an owner gives
 * undefined.
 */
const ownerOf = ({ jobOwningEntity }: StoredRecord) => (jobOwningEntity as Reference | undefined)?._id

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** The parts of a company, or those below a part, at any depth. */
function partsOf(records: Records, path: string, ownerIds: string[], byCompany: boolean): string[] {
  const parts = records.all(path)
  // A part names its company directly, so one pass is enough here and no walk through the parents
  // is needed.
  if (byCompany)
    return parts.filter(({ companyRef }) => ownerIds.includes(idOf(companyRef)!)).map(({ _id }) => _id)
  // Starts with the owners, so they are part of the result. With B below A and C below B, starting
  // from A gives A, B and C. A set takes an id once, so the walk ends even if parents form a
  // circle.
  const found = new Set(ownerIds)
  // What is added on the way is gone through too.
  for (const id of found) for (const part of parts) if (idOf(part.parentRef) === id) found.add(part._id)
  return [...found]
}

/**
 * Which word in a query asks for which kind of part, and whether the given ids are those of
 * companies (true) or of parents (false).
 */
const children: [word: string, path: string, byCompany: boolean][] = [
  ['includeChildDepartmentsForCompany', 'department', true],
  ['includeChildZonesForCompany', 'zone', true],
  ['includeChildDepartmentsForHierarchicalEntity', 'department', false],
  ['includeChildZonesForHierarchicalEntity', 'zone', false],
]

function queryJobs(records: Records, query: EntityQuery): Job[] {
  const owners = (query.jobOwningEntityIds ?? []) as string[]
  const below = children
    .filter(([word]) => query[word])
    .flatMap(([, path, byCompany]) => partsOf(records, path, owners, byCompany))
  // The owner ids are replaced only if some were sent. Otherwise a query that doesn't mention
  // owners would get an empty list, and the filter would let no job through.
  return records.query('job', {
    ...query,
    ...(owners.length && { jobOwningEntityIds: [...owners, ...below] }),
  })
}

/** A new job of the owner under the contract, or a job that gets another assignee. */
export function initiate(
  records: Records,
  path: string,
  ownerId: string,
  contractId: string,
  sent: Job,
): StoredRecord {
  // Checked here as well as in the import's routes, because the contract-init route relies on this
  // line for it.
  records.demand('JOB_CREATE')
  const owner = records.get(path, ownerId)
  const jobContract = jobContracts.find(({ _id }) => _id === contractId)
  if (!jobContract) throw new Refusal(400, 'JOB_CONTRACT_NOT_FOUND')
  // Stays empty without an id or when no such job is found; what was sent then makes a new job.
  const known = sent._id && records.find<Job>('job', sent._id)
  // Under the same owner the job is extended: the sent assignments are appended, and everything
  // else in the request is ignored.
  if (known && ownerOf(known) === ownerId) {
    const jobAssignments = [...(known.jobAssignments ?? []), ...(sent.jobAssignments ?? [])]
    return records.update('job', { ...known, jobAssignments })
  }
  const { _class: type, name } = owner
  // The job of another owner serves as the pattern for this one's.
  const { _id: _pattern, creationDate: _date, defaultAssignment: _default, ...fields } = sent
  // An empty list is allowed and makes a job that nobody is assigned to yet. Otherwise the first
  // assignment becomes the default one unless it says something else itself.
  const given = sent.jobAssignments ?? []
  // The copied fields come first, so that name, owner, company and contract are set from this call
  // and not from the pattern. A department or zone passes its own companyRef on, while a company
  // is its own.
  return records.create('job', {
    ...fields,
    jobAssignments: given.map((one, index) => ({
      defaultAssignment: index === 0,
      approvalInfo: { approved: false },
      ...one,
    })),
    name: jobContract.name,
    jobOwningEntity: { type, _id: ownerId, name },
    companyRef: path === 'company' ? { type: 'COMPANY', _id: ownerId, name } : owner.companyRef,
    eventContractRef: { _id: contractId, name: jobContract.name },
    jobContract,
  })
}

export default defineArea({
  filters: {
    job: { jobOwningEntityIds: (wanted, job) => (wanted as unknown[]).includes(ownerOf(job)) },
  },
  routes(app, { store }) {
    // Jobs without assignments drop out here, which is why callers may read jobAssignments of the
    // result without a check.
    const jobsOf = (records: Records, userId: string) =>
      records
        .all<Job>('job')
        .filter(({ jobAssignments = [] }) => jobAssignments.some(({ userRef }) => userRef?._id === userId))
    // Takes user and roles first and returns the test, so that one test can both pick the jobs and
    // sort their assignments.
    const serves = (userId: string, roles: string[]) => (assignment: Assignment) =>
      assignment.userRef?._id === userId && roles.includes(assignment.managingRole ?? '')

    app.post('/tulan/job/query', async (c) =>
      c.json({ list: queryJobs(c.var.records, await c.req.json<EntityQuery>()) }),
    )
    app.get('/tulan/job/of-user/:id', (c) => c.json(jobsOf(c.var.records, c.req.param('id'))))

    app.post('/tulan/job/:segment{company|department|zone}/:owner/contract-init/:contract', async (c) => {
      const { segment, owner, contract } = c.req.param()
      const job = initiate(c.var.records, segment, owner, contract, await c.req.json<Job>())
      return c.json(startProcess(store, job))
    })

    // Nobody accepts the assignment of somebody else, and no further right is needed for one's own.
    app.get('/tulan/job/action/approve-assignment/:id', (c) => {
      const { records, user } = c.var
      const job = records.get<Job>('job', c.req.param('id'))
      const own = (job.jobAssignments ?? []).filter(({ userRef }) => userRef?._id === user._id)
      if (!own.length) throw notFound()
      const approvalInfo = { approved: true, approvalDate: Date.now(), approvedBy: referenceTo(user) }
      // The comparison is by identity, as own holds the very objects of this list. Somebody else's
      // assignment in the same job stays as it is.
      const jobAssignments = job.jobAssignments!.map((one) =>
        own.includes(one) ? { ...one, approvalInfo } : one,
      )
      return c.json(store.put('job', { ...job, jobAssignments }))
    })

    app.post('/tulan/user/:id/job-assignments-for-roles', async (c) => {
      const id = c.req.param('id')
      const isServed = serves(id, await c.req.json<string[]>())
      return c.json(jobsOf(c.var.records, id).filter(({ jobAssignments }) => jobAssignments!.some(isServed)))
    })
    app.post('/tulan/user/:id/remove-job-assignments-for-roles', async (c) => {
      const { records } = c.var
      const id = c.req.param('id')
      const isServed = serves(id, await c.req.json<string[]>())
      // Only jobs that really lose an assignment are updated and returned.
      const changed = jobsOf(records, id).filter(({ jobAssignments }) => jobAssignments!.some(isServed))
      // The changes run as one group. A user who serves a job in roles A and B and loses A stays
      // assigned for B, and a job whose last assignment goes remains with an empty list.
      return c.json(
        records.together(() =>
          changed.map((job) =>
            records.update('job', {
              ...job,
              jobAssignments: job.jobAssignments!.filter((one) => !isServed(one)),
            }),
          ),
        ),
      )
    })
  },
})
