import { reactive } from 'vue'
import type { RecordAddress } from '@/catalog'
import { page } from '@/core/page'
import { uploads } from '@/core/uploads/uploads'
import { inform, openForm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { NoRecord, otherwise, post, remove } from './requests'
import type { DeleteResult, EntityReference, TulanRecord } from './types'

declare module '@/ui/events' {
  interface AppEvents {
    /** A request for approval about this record was filed. */
    'command-requested': TulanRecord
  }
}

export type AllowedAction = 'MODIFY' | 'DELETE'

/** What the user types and chooses. */
export interface ApprovalWish {
  reason: string
  approver?: EntityReference
  /** What the approver is asked to allow; a deletion needs no more than itself. */
  allowedActions?: AllowedAction[] | null
}

const approval = 'com.halvestor.tulan.model.command'

const kinds = {
  delete: {
    _class: `${approval}.approval.DeleteUnownedEntityApprovalCommandRequest`,
    title: 'FORMS.REQUEST_DELETE_APPROVAL',
    refusal: 'BOOTBOX.ALERTS.UNAUTHORIZED_TO_DELETE',
    offer: 'FORMS.APPROVAL_TO_DELETE',
    submitted: 'BOOTBOX.ALERTS.DELETE_REQUEST_SUBMITTED',
  },
  modify: {
    _class: `${approval}.approval.ModifyUnownedEntityApprovalCommandRequest`,
    title: 'FORMS.REQUEST_MODIFICATION_APPROVAL',
    refusal: 'BOOTBOX.ALERTS.UNAUTHORIZED_TO_MODIFY',
    offer: 'FORMS.APPROVAL_TO_MODIFY',
    submitted: 'BOOTBOX.ALERTS.MODIFY_REQUEST_SUBMITTED',
  },
}

const requestFor = (
  { _class }: (typeof kinds)['delete'],
  record: TulanRecord,
  { reason, approver, allowedActions }: ApprovalWish,
) => ({
  _class,
  requestReason: reason,
  ...(allowedActions && { allowedActions: allowedActions.length ? allowedActions : ['MODIFY'] }),
  contextEntityRef: record,
  ownerId: record.ownerId,
  approvalStrategy: {
    _class: `${approval}.approver.OnlyAssignedCanApproveCommandApprovalStrategy`,
    approverRefs: [approver],
  },
})

async function askFor(
  action: keyof typeof kinds,
  record: TulanRecord,
  approvers: EntityReference[] = [],
): Promise<boolean> {
  const kind = kinds[action]
  // Nobody can approve a request of their own.
  const asked = approvers.filter(({ _id }) => _id !== page.user?._id)
  const [first, ...others] = asked
  if (!first) {
    await inform({ title: t(kind.title), message: t('BOOTBOX.ALERTS.NOBODY_CAN_APPROVE') })
    return false
  }
  const wish = reactive<ApprovalWish>({
    reason: '',
    approver: others.length ? undefined : first,
    allowedActions: action === 'modify' ? ['MODIFY'] : undefined,
  })
  const { default: body } = await import('./ApprovalFields.vue')
  const isSent = await openForm({
    title: t(kind.title),
    body,
    props: { wish, approvers: asked, refusal: t(kind.refusal), offer: t(kind.offer) },
    saveLabel: t('ACTIONS.ASK_FOR_APPROVAL'),
    onSave: async () => void (await post('command-request', { data: requestFor(kind, record, wish) })),
  })
  if (!isSent) return false
  events.emit('command-requested', record)
  await inform({ message: t(kind.submitted) })
  return true
}

interface DeleteOptions {
  bypassApproval?: boolean
  /** Replaces the question that the request asks; empty when the user has been asked already. */
  confirmation?: string
  /** Runs once the user has agreed; nothing is deleted unless it answers true. */
  beforeSending?(): Promise<boolean>
}

/** False when the request failed or the user declined. */
async function deleteById(
  address: RecordAddress,
  id?: string,
  { bypassApproval, ...asked }: DeleteOptions = {},
): Promise<DeleteResult | false> {
  const options = { ...asked, ...(bypassApproval && { params: { byPassApproval: true } }) }
  const result = await remove<DeleteResult>([address, id], options).catch(otherwise(false as const))
  if (result && result.removed) uploads.cancelOf(id!)
  return result
}

/**
 * Deleting and changing records of others. Who may not do it can ask somebody who may; these promises
 * settle when the user is through with that.
 */
export const approvals = {
  deleteById,

  /** Deletes a record, or tells why not. It is gone only when the answer says `removed`. */
  async deleteEntity(
    address: RecordAddress,
    record?: TulanRecord,
    options?: DeleteOptions,
  ): Promise<DeleteResult | false> {
    if (!record) throw new NoRecord()
    const result = await deleteById(address, record._id, options)
    if (!result) return result
    if (result.resolution === 'Forbidden')
      await inform({ message: t('BOOTBOX.ALERTS.UNAUTHORIZED_TO_DELETE') })
    else if (result.resolution === 'ApprovalNeeded')
      return { ...result, isRequested: await askFor('delete', record, result.approversWithOr) }
    else if (result.removed === false) myalert('pop-error', t('BOOTBOX.ALERTS.NOT_DELETED'))
    return result
  },

  /** True when the request was accepted. */
  askForDeletionAuthorization: (record: TulanRecord, approvers: EntityReference[]) =>
    askFor('delete', record, approvers),
  askForModificationAuthorization: (record: TulanRecord, approvers: EntityReference[]) =>
    askFor('modify', record, approvers),
}
