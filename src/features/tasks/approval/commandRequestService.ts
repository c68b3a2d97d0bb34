/*
 * Describes approval requests for display and sends the decisions on them. An approval may first
 * collect a photo or a reason in a dialog; approvals, rejections and rollbacks then all end in
 * `decide`, which turns the server's answer into true or false. Descriptions come from
 * `requestKinds` and depend on `canApprove`, so `injectAuthorizations` has to mark requests from
 * the server before their approve and reject buttons can appear.
 */
import { reactive } from 'vue'
import { entityService } from '@/core/records/entityService'
import { otherwise, post } from '@/core/records/requests'
import { dateWithTime } from '@/framework/formats'
import { NotSaved } from '@/framework/records/entityDetail'
import { type ButtonStyle, confirm, type FormOptions, openForm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { codeText, t } from '@/ui/translate'
import { commandPackage, type CommandRequest, isDecided, isRollback } from './commandRequest'
import { requestKinds } from './requestKinds'

export type CompletionKind = 'PHOTO' | 'REASON' | 'NONE'

export interface RequestButton {
  mark: 'btn-approve' | 'btn-reject' | 'btn-rollback' | 'btn-detail'
  /** Key of its text. */
  label: string
  style: ButtonStyle | 'info'
}

/** Plain texts, never markup. */
export interface RequestDescription {
  /** Empty for an unknown class. */
  message: string
  /** Empty until the request is decided. */
  state: string
  buttons: RequestButton[]
}

const approve: RequestButton = { mark: 'btn-approve', label: 'ACTIONS.APPROVE', style: 'success' }
const reject: RequestButton = { mark: 'btn-reject', label: 'ACTIONS.REFUSE', style: 'danger' }
const rollback: RequestButton = { mark: 'btn-rollback', label: 'ACTIONS.ROLLBACK', style: 'info' }
const detail: RequestButton = { mark: 'btn-detail', label: 'ACTIONS.DETAIL', style: 'warning' }

/**
 * The completion strategy is looked at only when the satisfaction strategy has no class. Full
 * class names are compared, so any other strategy counts as no requirement.
 */
function getCompletionSatisfactionRequirementKind(request: CommandRequest): CompletionKind {
  const required =
    request.completionSatisfactionRequirementStrategy?._class || request.completionRequirementStrategy?._class
  if (required === `${commandPackage}satisfaction.PhotoRequiredSatisfactionStrategy`) return 'PHOTO'
  return required === `${commandPackage}satisfaction.ReasonRequiredSatisfactionStrategy` ? 'REASON' : 'NONE'
}

/**
 * The state that a request has after each decision. The keys are also the last part of the path
 * that is posted to.
 */
const outcomes = { approve: 'APPROVED', reject: 'REJECTED' }

async function decide(
  id: string | undefined,
  decision: keyof typeof outcomes,
  data: object,
  successText?: string,
): Promise<boolean> {
  if (!id) return false
  // Reads the request back and returns it only in the state that this decision leads to. When
  // approving, a stored "REJECTED" or "PENDING" is no success.
  const findOutcome = async () => {
    const stored = await entityService.findById<CommandRequest>('command-request', id, { showError: false })
    return stored?.approvalState === outcomes[decision] ? stored : undefined
  }
  // A failed call becomes a missing answer, so callers get false instead of an exception.
  const answer = await post(['command-request', id, decision], { data, findOutcome }).catch(
    otherwise(undefined),
  )
  if (answer && successText) myalert('pop-info', successText)
  return !!answer
}

function approveCommandRequest(request: CommandRequest, successText?: string): Promise<boolean> {
  const { _id, photoRef, decisionDescription } = request
  // Spreading undefined adds no field, so an approval without evidence sends {}. The rest of the
  // request is never sent here.
  const data = { ...(photoRef && { photoRef }), ...(decisionDescription && { decisionDescription }) }
  return decide(_id, 'approve', data, successText)
}

type Evidence = Pick<CommandRequest, 'photoRef' | 'decisionDescription'>

interface EvidenceForm extends Pick<FormOptions, 'title' | 'body' | 'props'> {
  /** Nothing when the approver has supplied nothing. Rejects when that could not be sent. */
  read(): Promise<Evidence | undefined> | Evidence | undefined
  missingText: string
}

async function photoForm(request: CommandRequest): Promise<EvidenceForm> {
  // The dialog's body gets this same object as a prop, and `read` looks at it on saving. It starts
  // with the photo that the request already has.
  const evidence = reactive<Evidence>({ photoRef: request.photoRef })
  const [{ default: body }, { uploads }] = await Promise.all([
    import('./ApprovalPhoto.vue'),
    import('@/core/uploads/uploads'),
  ])
  return {
    title: t('COMMAND.REQUEST.PHOTO_APPROVAL_MODAL_TITLE'),
    body,
    props: { request, evidence },
    async read() {
      // Uploads are finished under the request's id before the photo is looked at, because the
      // reference may be missing until then.
      const isComplete = await uploads.finish(request._id!)
      // An incomplete upload stops the saving only when there is no photo at all; one that is
      // already referenced is enough.
      if (!isComplete && !evidence.photoRef) throw new NotSaved()
      // The copy is a plain object, detached from the reactive one. Without a photo the result is
      // undefined, which leads to `missingText`.
      return evidence.photoRef && { ...evidence }
    },
    missingText: t('COMMAND.REQUEST.PHOTO_REQUIRED_VALIDATION'),
  }
}

/**
 * Starts empty, even if the request already has a decision description.
 */
async function reasonForm(): Promise<EvidenceForm> {
  const evidence = reactive<Evidence>({})
  return {
    title: t('COMMAND.REQUEST.REASON_APPROVAL_MODAL_TITLE'),
    body: (await import('./ApprovalReason.vue')).default,
    props: { evidence },
    read() {
      // A text of blanks counts as none: "  " is trimmed to "" and `read` gives undefined.
      const decisionDescription = evidence.decisionDescription?.trim()
      return decisionDescription ? { decisionDescription } : undefined
    },
    missingText: t('COMMAND.REQUEST.REASON_REQUIRED_VALIDATION'),
  }
}

async function approveWith(form: EvidenceForm, request: CommandRequest, successText?: string) {
  // `read` is called on its own from here on, so a form must not use `this` in it. What remains is
  // passed on to the dialog.
  const { read, missingText, ...dialog } = form
  // Turns true only after a successful save, so a dialog closed without one gives false.
  let isApproved = false
  await openForm({
    ...dialog,
    saveLabel: t('ACTIONS.APPROVE'),
    saveStyle: 'success',
    closeStyle: 'danger',
    async onSave() {
      const evidence = await read()
      if (!evidence) return void myalert('pop-error', missingText)
      // Sends a merged copy. The caller's request receives the evidence only after the server has
      // taken the decision, so a failed attempt leaves it as it was.
      isApproved = await approveCommandRequest({ ...request, ...evidence }, successText)
      if (isApproved) Object.assign(request, evidence)
      // After a failure the dialog stays, with what was typed.
      return isApproved
    },
  })
  return isApproved
}

/**
 * Describes and decides approval requests. A decision resolves with true once the server has taken it.
 *
 * @example
 * if (await commandRequestService.confirmAndApproveCommandRequest(request, t('COMMAND.REQUEST.APPROVED'))) reload()
 */
export const commandRequestService = {
  getCompletionSatisfactionRequirementKind,
  approveCommandRequest,

  /** Asks first for the photo or reason that the request requires, or else for a confirmation. */
  async confirmAndApproveCommandRequest(request: CommandRequest, successText?: string): Promise<boolean> {
    // `decide` would refuse this too, but only after the user had filled in a form or confirmed.
    if (!request._id) return false
    const kind = getCompletionSatisfactionRequirementKind(request)
    if (kind === 'PHOTO') return approveWith(await photoForm(request), request, successText)
    if (kind === 'REASON') return approveWith(await reasonForm(), request, successText)
    const isWanted = await confirm({
      message: t('ACTIONS.APPROVAL_REQUIRED'),
      confirmLabel: t('ACTIONS.CONTINUE'),
      confirmStyle: 'success',
      cancelLabel: t('ACTIONS.CANCEL'),
      cancelStyle: 'danger',
    })
    // A declined question gives false and sends nothing.
    return isWanted && approveCommandRequest(request, successText)
  },

  /** Also takes a reference, or the id alone in an object. */
  rejectCommandRequest(request: CommandRequest, successText?: string): Promise<boolean> {
    // Unlike an approval, a rejection sends the request's fields as they are, except for the mark
    // that belongs to this client.
    const { canApprove: _canApprove, ...data } = request
    return decide(request._id, 'reject', data, successText)
  },

  /** The author of an import undoes it by approving its rollback request. */
  async confirmAndRollBack(request: CommandRequest): Promise<boolean> {
    const isWanted = await confirm({
      title: t('COMMAND.IMPORT.QUESTION'),
      message: t('COMMAND.MESSAGES.ROLLBACK_ALERT'),
      confirmLabel: t('ACTIONS.ROLLBACK'),
      confirmStyle: 'danger',
      cancelLabel: t('ACTIONS.CANCEL'),
    })
    // Sent as an ordinary approval, without looking at what the request requires for completion.
    return isWanted && approveCommandRequest(request, t('COMMAND.IMPORT.UNDONE'))
  },

  getCommandRequestDescriptionAndActionButtons(request: CommandRequest): RequestDescription | undefined {
    if (!request._id) return undefined
    const state = isDecided(request) ? codeText(`COMMAND.STATE.${request.approvalState}`) : ''
    const kind = requestKinds.get(request._class)
    // A request of an unknown class still shows its state, but has no buttons, so nobody decides
    // on something that isn't described.
    if (!kind) return { message: '', state, buttons: [] }
    // The values of the kind come last and would replace a `creationDate` of the same name.
    const values = { creationDate: dateWithTime(request.creationDate), ...kind.values?.(request) }
    // An empty string becomes a dash as well, which `??` would let through.
    const shown = Object.entries(values).map(([name, value]) => [name, value || '–'])
    // An unset `canApprove` counts as no. Rollbacks don't use this list: they get their one button
    // either way.
    const decisions = request.canApprove ? [approve, reject] : []
    return {
      message: t(kind.message, Object.fromEntries(shown)),
      state,
      buttons: isRollback(request) ? [rollback] : [...decisions, ...(kind.hasDetail ? [detail] : [])],
    }
  },

  /** Sets `canApprove` on the requests, and resolves with those that the user may decide. */
  async injectAuthorizations<Request extends CommandRequest>(
    requests: readonly Request[],
  ): Promise<Request[]> {
    // One call covers all requests; the answer maps ids to yes or no, and a failure counts as no
    // answer.
    const answer = await post<Record<string, boolean | null> | null>('command-request/can-approve', {
      data: requests.map(({ _id }) => _id),
    }).catch(otherwise(null))
    // An id that is missing or null in the answer is left out, and its request keeps the
    // `canApprove` it had. For a, b and c with the answer { a: false, b: true }, a and b are
    // marked and only b is returned.
    const answered = requests.filter(({ _id = '' }) => typeof answer?.[_id] === 'boolean')
    // Marks the caller's own objects, not copies, so the filter below and later descriptions see
    // the new values.
    for (const request of answered) request.canApprove = answer![request._id!]!
    return answered.filter(({ canApprove }) => canApprove)
  },
}
