/*
 * Hands the work of one user over to another, or only counts what would move. `plansOf` turns each
 * kind of work into a `Plan` whose moves are functions not yet called, so building the plans
 * writes nothing. The route picks the kinds that the body asks for, runs their moves within one
 * `records.together` unless it is a preview, and answers with the counts either way. What the
 * first user created isn't rewritten; a delegation lets the successor change and delete it
 * instead.
 */
import { delegationClass } from '../../access/delegations.ts'
import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'

interface Assignment {
  userRef?: Reference
  managingRole?: string
}

/** What handing over one kind of work would do. */
interface Plan {
  moves: (() => unknown)[]
  stuck?: number
}

/**
 * Months count from 0, so this is 31 December 2099 in the server's time zone.
 */
const indefinite = new Date(2099, 11, 31).getTime()

const paths = {
  SimpleTask: 'simple-task',
  TrainingSession: 'training',
  PreventiveAction: 'preventive',
  Visit: 'visit',
  Intervention: 'healthcare/intervention',
  SubcontractorJob: 'subcontractor-job',
  ActionItem: 'action-item',
  Form: 'form',
  Suggestion: 'suggestion',
  Drill: 'drill',
}

/**
 * `jobState` counts only where `state` is missing; a record with neither is tested as the text
 * "undefined", which closes nothing. The pattern looks at the beginning and ignores case, so
 * "CANCELLED" closes a record.
 */
const isOpen = ({ archived, completed, completionDate, state, jobState }: StoredRecord) =>
  !archived &&
  !completed &&
  !completionDate &&
  !/^(completed|refused|cancel)/i.test(String(state ?? jobState))

const onceEach = <Item>(items: Item[], keyOf: (item: Item) => unknown) =>
  items.filter((item, index) => index === items.findIndex((other) => keyOf(other) === keyOf(item)))

function plansOf(store: Store, records: Records, from: User, to: User): Record<string, Plan> {
  const isLeaving = (reference: unknown) => (reference as Reference | undefined)?._id === from._id
  const successor = referenceTo(to)

  function assigned(path: string): Plan {
    const moves = records.all(path).flatMap((record) => {
      const assignees = (record.assigneeRefs ?? []) as Reference[]
      const supervises = isLeaving(record.supervisingUserRef)
      // Supervising alone is enough to move a record, even where the user isn't an assignee.
      if (!isOpen(record) || !(supervises || assignees.some(isLeaving))) return []
      // The successor may be an assignee already: where A hands over to B, the list A, B becomes
      // B, B, and `onceEach` leaves one B.
      const assigneeRefs = assignees.map((one) => (isLeaving(one) ? successor : one))
      return () =>
        store.put(path, {
          ...record,
          assigneeRefs: onceEach(assigneeRefs, ({ _id }) => _id),
          ...(supervises && { supervisingUserRef: successor }),
          ...(record.assignee === from._id && { assignee: to._id }),
        })
    })
    return { moves }
  }

  /** An assignment moves only to somebody who has its role, and has to be accepted anew. */
  function jobs(): Plan {
    const assignmentsOf = (job: StoredRecord) => (job.jobAssignments ?? []) as Assignment[]
    const canMove = ({ userRef, managingRole = '' }: Assignment) =>
      isLeaving(userRef) && to.managingRoles.includes(managingRole)
    const served = records
      .all('job')
      .filter((job) => assignmentsOf(job).some(({ userRef }) => isLeaving(userRef)))
    // One assignment that can move is enough, so a job where another has to stay counts as moved,
    // not as stuck. Of 5 jobs with 3 movable ones, `stuck` is 2.
    const movable = served.filter((job) => assignmentsOf(job).some(canMove))
    const moves = movable.map((job) => () => {
      const all = assignmentsOf(job).map((one) =>
        canMove(one) ? { ...one, userRef: successor, approvalInfo: { approved: false } } : one,
      )
      // Keyed by person and role, because the successor may hold several roles in the same job.
      const jobAssignments = onceEach(all, ({ userRef, managingRole }) => `${userRef?._id} ${managingRole}`)
      return store.put('job', { ...job, jobAssignments })
    })
    return { moves, stuck: served.length - movable.length }
  }

  // One for each tenant that the first user shares with whoever sends the request; that user's
  // other tenants get none.
  const delegations = from.ownerIds
    .filter((id) => records.user.ownerIds.includes(id))
    .map(
      (ownerId) => () =>
        records.create('auth-delegation', {
          _class: delegationClass('Creator'),
          ownerId,
          sourceCreatorRef: referenceTo(from),
          requestingActorRef: successor,
          allowedActions: ['MODIFY', 'DELETE'],
          untilDate: indefinite,
        }),
    )

  return {
    Job: jobs(),
    ...Object.fromEntries(Object.entries(paths).map(([key, path]) => [key, assigned(path)])),
    CreatorAuthorizationDelegation: { moves: delegations },
  }
}

export default defineArea({
  routes(app, { store }) {
    app.post('/tulan/user/:id/reassign-tasks/:assignee', async (c) => {
      const { records } = c.var
      records.demand('USER_DELETE_CREATEDBY_SELF')
      const wanted = await c.req.json<Record<string, boolean>>()
      const from = records.get<User>('user', c.req.param('id'))
      const to = records.get<User>('user', c.req.param('assignee'))
      if (from._id === to._id || !to.account.active) throw new Refusal(400, 'MALFORMED_REQUEST')
      const plans = Object.entries(plansOf(store, records, from, to)).filter(([key]) => wanted[key])
      // Only the literal text "false" writes; a missing or misspelt parameter gives a preview.
      if (c.req.query('isPreview') === 'false')
        records.together(() => plans.flatMap(([, { moves }]) => moves).forEach((move) => move()))
      const stuck = plans.flatMap(([key, plan]) => (plan.stuck ? [[key, plan.stuck]] : []))
      return c.json({
        assignableTasks: Object.fromEntries(plans.map(([key, { moves }]) => [key, moves.length])),
        ...(stuck.length && { nonAssignableTasks: Object.fromEntries(stuck) }),
      })
    })
  },
})
