/*
 * Describes the table of assignments: who is assigned, whether and by whom this was accepted, and
 * who is the default. A row is an assignment with its job attached, which is why the owner is
 * reached through `relatedJob`. What the two row actions do is up to the caller, whose functions
 * are run through `attempt`.
 */
import { type Column, column, rowAction } from '@/framework/table/columns'
import { attempt } from '@/ui/attempt'
import { yesNo } from '@/framework/formats'
import type { AssignmentRow } from './assignments'

interface Options {
  /** Whether the table says whose job each row belongs to. */
  withOwner: boolean
  remove(row: AssignmentRow): Promise<void>
  makeDefault(row: AssignmentRow): Promise<void>
}

export const assignmentColumns = ({ withOwner, remove, makeDefault }: Options): Column<AssignmentRow>[] => [
  column('COMPANY.SUPERVISOR', 'userRef', 'ENTITY_RELATION'),
  column('company-main.ASSIGNED', 'relatedJob.jobOwningEntity', 'ENTITY_RELATION', {
    when: () => withOwner,
  }),
  column('company-main.ACCEPTED', 'approvalInfo.approved', (flag?: boolean) => yesNo(flag)),
  column('COMPANY.APPROVAL_DATE', 'approvalInfo.approvalDate', 'SORTDATE'),
  column('COMPANY.APPROVED_BY', 'approvalInfo.approvedBy', 'ENTITY_RELATION'),
  column('company-main.PRIMARY', 'defaultAssignment', (flag?: boolean) => yesNo(flag)),
  rowAction('ACTIONS.DEFAULT_ASSIGNMENT_SET', (row) => attempt(() => makeDefault(row)), {
    permission: { allOf: ['JOB_DELETE_CREATEDBY_SELF', 'JOB_MODIFY_CREATEDBY_SELF'] },
    // The default assignee is not offered this action, but can still be deleted.
    when: ({ defaultAssignment }) => !defaultAssignment,
  }),
  rowAction('ACTIONS.DELETE', (row) => attempt(() => remove(row)), {
    permission: { allOf: ['JOB_DELETE_CREATEDBY_SELF', 'UI_GENERAL_DELETE'] },
    style: 'danger',
  }),
]
