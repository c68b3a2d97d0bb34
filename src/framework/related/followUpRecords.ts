import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { canCreateRecord, openRecordDialog } from '@/framework/fields/picker/recordForms'
import type { RelatedKind } from '@/framework/records/entityDetail'
import { typeInfo } from '@/framework/typeInfo/typeInfo'

const model = 'com.halvestor.tulan.model'

const classes: Record<RelatedKind, string> = {
  ncr: `${model}.ncr.NonConformity`,
  preventive: `${model}.preventive.PreventiveAction`,
  incentive: `${model}.incentive.Incentive`,
  inspection: `${model}.checklist.inspection.Inspection`,
  meeting: `${model}.meeting.Meeting`,
  risk: `${model}.risk.Risk`,
  actionItem: `${model}.action.ActionItem`,
  workStop: `${model}.workstop.WorkStop`,
}

/** What can be made from a record, as far as there are forms for it. */
export const followUpsOf = (kinds: readonly RelatedKind[]) =>
  kinds
    .map((kind) => classes[kind])
    .filter(canCreateRecord)
    .map((type) => ({ type, name: typeInfo.getNameOfOne(type)! }))

/** Answers with the new record, which refers to the one that it was made from. */
export const createFollowUp = (
  type: string,
  { companyRef, ownerId, ...record }: TulanRecord,
  fields?: object,
) =>
  openRecordDialog(type, {
    companyRef,
    ownerId,
    stemmingEntityRefs: [createReference({ ...record })],
    ...fields,
  })
