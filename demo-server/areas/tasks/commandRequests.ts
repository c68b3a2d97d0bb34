/*
 * Lets one user ask another to approve something, such as deleting a tag, and carries it out on
 * approval. A request waits as PENDING until it is approved or rejected; both routes go through
 * `toDecide`, which turns away the wrong person and requests already decided. Approval looks up an
 * effect by the request's class and runs it together with the change of state. The list of
 * requests and the `can-approve` answers use the same rules about who decides.
 */
import type { Context } from 'hono'
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { delegationClass } from '../../access/delegations.ts'
import { defineArea, type SeedContext } from '../../areas.ts'
import type { Env, Reference, User } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { type Records, referenceTo } from '../../records/records.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import { pageOf } from '../../records/query.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { forbidden, notFound, Refusal } from '../../refusal.ts'
import { userRef } from '../../seed/accounts.ts'
import { day, daysAgo } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { commandPackage, rollBack } from './rollbacks.ts'

/**
 * Types only the fields that the rules below rely on. Others, such as `allowedActions`, `template`
 * and `examReasons`, are read through `StoredRecord`.
 */
export interface CommandRequest extends StoredRecord {
  _class: string
  approvalState: string
  createdByRef: Reference
  contextEntityRef?: Reference
  /**
   * Entries may be null, so `isApprover` reads their ids with optional chaining.
   */
  approvalStrategy?: { approverRefs?: (Reference | null)[] }
  completionSatisfactionRequirementStrategy?: { _class: string }
}

const path = 'command-request'
/**
 * These class names are compared with the stored `_class` and serve as keys of `approvalEffects`,
 * so a spelling that differs leaves a request without its effect.
 */
const deletion = `${commandPackage}approval.DeleteUnownedEntityApprovalCommandRequest`
const modification = `${commandPackage}approval.ModifyUnownedEntityApprovalCommandRequest`
const templateCreation = `${commandPackage}approval.TrainingSpecTemplateCreationApprovalRequest`
const dismissal = `${commandPackage}approval.ArchiveUserOnEmployeeDismissalApprovalCommandRequest`
const revival = `${commandPackage}approval.UnarchiveUserOnEmployeeRevivalApprovalCommandRequest`
const needsReason = `${commandPackage}satisfaction.ReasonRequiredSatisfactionStrategy`
const needsPhoto = `${commandPackage}satisfaction.PhotoRequiredSatisfactionStrategy`

/**
 * The dots on both sides make this match a whole package segment.
 */
const isRollback = ({ _class }: CommandRequest) => _class.includes('.rollback.')
/**
 * A request without a strategy or list has no approver.
 */
const isApprover = ({ approvalStrategy }: CommandRequest, { user }: Records) =>
  !!approvalStrategy?.approverRefs?.some((approver) => approver?._id === user._id)

/**
 * Nobody decides their own request, except that an import is undone by its author alone, and that a change of
 * somebody's work is decided by whoever examines the employee.
 */
function isDecider(request: CommandRequest, records: Records): boolean {
  // Comes first, so for these requests neither the author nor the list of approvers is looked at.
  if (request.examReasons) return records.holds('JOBTRANSFER_EXAMINATION_CREATE')
  const isOwn = request.createdByRef._id === records.user._id
  return isRollback(request) ? isOwn : !isOwn && isApprover(request, records)
}

function subjectOf({ contextEntityRef }: CommandRequest, records: Records) {
  // Only the id of the reference is used, so the record types are tried in turn and the first hit
  // wins. This relies on ids being unique across types.
  for (const subjectPath of recordTypes.keys()) {
    const subject = records.find(subjectPath, contextEntityRef?._id ?? '')
    if (subject) return { subjectPath, subject }
  }
  throw notFound()
}

/**
 * An effect refuses by throwing; its return value is ignored.
 */
type Effect = (request: CommandRequest, records: Records, store: Store) => void

const setAccountActive =
  (active: boolean): Effect =>
  ({ contextEntityRef }, records, store) => {
    // The right is demanded before the account is read or changed, and the same right covers both
    // directions. `archived` and `account.active` are set as opposites, so a dismissal gives true
    // and false.
    records.demand('USER_DELETE_CREATEDBY_SELF')
    const user = records.get<User>('user', contextEntityRef?._id ?? '')
    store.put('user', { ...user, archived: !active, account: { ...user.account, active } })
  }

/** What an approval carries out, with the approver's rights, by the class of the request. */
export const approvalEffects: Record<string, Effect> = {
  [deletion](request, records) {
    const { subjectPath, subject } = subjectOf(request, records)
    // The removal runs under the approver's own rights. If nothing was removed, throwing keeps the
    // request from being marked as approved.
    if (!records.remove(subjectPath, subject._id).removed) throw forbidden()
  },
  // Approval does not change the record itself. It gives the author of the request a delegation
  // for that record, which ends seven days later.
  [modification](request, records, store) {
    const { subjectPath, subject } = subjectOf(request, records)
    // A request that names no actions asks for modification alone.
    const allowedActions = (request.allowedActions ?? ['MODIFY']) as string[]
    // The approver must hold each right that is passed on. The checks come before the `put`, so
    // one failed check means no delegation is stored.
    for (const action of allowedActions)
      records.demandChange(subjectPath, subject, action === 'DELETE' ? 'delete' : 'modify')
    store.put('auth-delegation', {
      _id: newRecordId(),
      _class: delegationClass('Entity'),
      ownerId: request.ownerId,
      createdByRef: referenceTo(records.user),
      creationDate: Date.now(),
      requestingActorRef: request.createdByRef,
      relatedEntityRef: refTo(subjectPath, subject),
      allowedActions,
      untilDate: Date.now() + 7 * day,
    })
  },
  [dismissal]: setAccountActive(false),
  [revival]: setAccountActive(true),
  // The template is spread into a new object, and `void` discards the created record because an
  // effect returns nothing.
  [templateCreation]: ({ template }, records) =>
    void records.create('custom-training-spec', { ...template! }),
}

/**
 * The order of the checks matters: somebody who may not decide gets the same refusal whether or
 * not the request is still open, and only a decider learns by the 409 that it was settled.
 */
function toDecide(c: Context<Env>): CommandRequest {
  const request = c.var.records.get<CommandRequest>(path, c.req.param('id')!)
  if (!isDecider(request, c.var.records)) throw forbidden()
  if (request.approvalState !== 'PENDING') throw new Refusal(409, 'REQUEST_ALREADY_DECIDED')
  return request
}

function seedRequests({ samples, sites: [site] }: SeedContext): void {
  // `fields` is spread last so that a sample can replace the defaults, as the rejected one does
  // with `approvalState`.
  const add = (_class: string, days: number, by: string, to: string, fields: object) =>
    samples.add(path, site, {
      _class,
      approvalState: 'PENDING',
      createdByRef: userRef(by),
      creationDate: daysAgo(days),
      approvalStrategy: {
        _class: `${commandPackage}approver.OnlyAssignedCanApproveCommandApprovalStrategy`,
        approverRefs: [userRef(to)],
      },
      ...fields,
    })
  // Tags are found by name and must have been seeded before.
  const tag = (name: string) =>
    refTo(
      'tag',
      samples.all('tag').find((one) => one.name === name)!,
    )
  add(deletion, 2, 'gokhan', 'admin', {
    contextEntityRef: tag('Yaz kampanyası'),
    requestReason: 'Kampanya bitti, etiket artık kullanılmıyor.',
    completionSatisfactionRequirementStrategy: { _class: needsReason },
  })
  add(modification, 5, 'safety', 'admin', {
    contextEntityRef: tag('Yeni ekipman'),
    requestReason: 'Etiketi periyodik kontrollere de açmak istiyorum.',
    allowedActions: ['MODIFY'],
  })
  add(deletion, 40, 'safety', 'admin', {
    contextEntityRef: tag('Bakım duruşu'),
    requestReason: 'Duruş tamamlandı.',
    approvalState: 'REJECTED',
  })
  add(templateCreation, 9, 'nehir', 'admin', {
    template: {
      name: 'Kapalı alanlarda çalışma',
      description: 'Gaz ölçümü, çalışma izni, gözcünün görevleri ve kurtarma uygulaması.',
    },
  })
}

export default defineArea({
  seeds: { commandRequests: { after: ['cooperation'], fill: seedRequests } },
  defaults: {
    // Only a deletion gets the demand for a reason by default, which is why its approval needs a
    // `decisionDescription`.
    [path]: ({ _class }) => ({
      approvalState: 'PENDING',
      ...(_class === deletion && { completionSatisfactionRequirementStrategy: { _class: needsReason } }),
    }),
  },
  filters: {
    [path]: {
      // `[wanted].flat()` accepts a single value as well as a list, here and in the next filter.
      includedApprovalStates: (wanted, { approvalState }) => [wanted].flat().includes(approvalState),
      contextEntityIds: (wanted, request) =>
        [wanted].flat().includes((request as CommandRequest).contextEntityRef?._id),
    },
  },
  routes(app, { store }) {
    /** A query that names no request, record or author gets what was sent to the user. */
    app.post(`/tulan/${path}/query`, async (c) => {
      const { records } = c.var
      const query = await c.req.json<EntityQuery>()
      // An empty list names nothing: `ids: []` flattens away, and the query is then limited to
      // requests addressed to the user.
      const isNamed = [query.ids, query.contextEntityIds, query.createdByActorIds].flat().some(Boolean)
      // Fetched unpaged because the filter drops rows; cutting pages first would leave some of
      // them short.
      const found = records
        .query<CommandRequest>(path, { ...query, notPaged: true })
        .filter((request) => isNamed || isApprover(request, records))
      return c.json({ list: pageOf(found, query) })
    })

    /** Only a decision changes the state. */
    app.put(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<StoredRecord>()
      // The stored state is spread over what was sent, so a state in the body has no effect.
      const { approvalState } = records.get<CommandRequest>(path, sent._id)
      return c.json(records.update(path, { ...sent, approvalState }))
    })

    app.post(`/tulan/${path}/can-approve`, async (c) => {
      const { records } = c.var
      const ids = await c.req.json<string[]>()
      if (!Array.isArray(ids)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Ids that are not found are left out of the answer: three ids with one unknown give two
      // keys.
      const found = ids.flatMap((id) => records.find<CommandRequest>(path, id) ?? [])
      // Mirrors the two checks in `toDecide`; if they drift apart, this answer no longer predicts
      // what approving does.
      const isOpen = (request: CommandRequest) =>
        request.approvalState === 'PENDING' && isDecider(request, records)
      return c.json(Object.fromEntries(found.map((request) => [request._id, isOpen(request)])))
    })

    app.post(`/tulan/${path}/:id/approve`, async (c) => {
      const { records } = c.var
      const { photoRef, decisionDescription } = await c.req.json<StoredRecord>()
      const request = toDecide(c)
      // The demand is checked before any effect runs. An empty description counts as missing, and
      // a request without a strategy demands nothing.
      const required = request.completionSatisfactionRequirementStrategy?._class
      if ((required === needsReason && !decisionDescription) || (required === needsPhoto && !photoRef))
        throw new Refusal(400, 'MALFORMED_REQUEST')
      // Effect and new state belong together: when an effect throws, the `put` after it is not
      // reached and the request stays PENDING. A class without an effect is simply marked as
      // approved.
      const approved = records.together(() => {
        const effect = isRollback(request) ? rollBack : approvalEffects[request._class]
        effect?.(request, records, store)
        return store.put(path, { ...request, approvalState: 'APPROVED', photoRef, decisionDescription })
      })
      return c.json(approved)
    })

    // Rejecting runs no effect and asks for neither reason nor photo; `toDecide` throws before
    // anything is stored.
    app.post(`/tulan/${path}/:id/reject`, (c) =>
      c.json(store.put(path, { ...toDecide(c), approvalState: 'REJECTED' })),
    )
  },
})
