import type { ModuleId } from '@/catalog'
import { rest } from '@/core/http/myrest'

export interface HandoverType {
  key: string
  labelKey: string
  module?: ModuleId
}

/** Moves no records: the assignee may change those that the user created. */
export const creatorDelegation = 'CreatorAuthorizationDelegation'

export const reassignableTypes: readonly HandoverType[] = [
  { key: 'Job', labelKey: 'COMPANY.JOBS' },
  { key: 'SimpleTask', labelKey: 'PAGE_HEADER.TASKS.TITLE', module: 'TASKMANAGEMENT' },
  { key: 'TrainingSession', labelKey: 'EMPLOYEE.TRAININGS', module: 'TRAINING' },
  { key: 'PreventiveAction', labelKey: 'user.CORRECTIVE_AND_PREVENTIVE_ACTIONS', module: 'PREVENTIVE' },
  { key: 'Visit', labelKey: 'BREADCRUMB.VISITS', module: 'VISIT' },
  { key: 'Intervention', labelKey: 'INTERVENTION.MULTIPLE_NAME', module: 'MEDICAL_INTERVENTION' },
  { key: 'SubcontractorJob', labelKey: 'SUBCONTRACTOR.SUBCONTRACTOR_JOBS', module: 'SUBCONTRACTOR' },
  { key: 'ActionItem', labelKey: 'ACTION_ITEM.MULTIPLE_NAME', module: 'ACTION' },
  { key: 'Form', labelKey: 'PAGE_HEADER.FORMS.TITLE', module: 'RISK_ASSESSMENT' },
  { key: 'Suggestion', labelKey: 'SUGGESTION.MULTIPLE_NAME', module: 'SUGGESTION' },
  { key: 'Drill', labelKey: 'DRILL.MULTIPLE_NAME', module: 'DRILL' },
  {
    key: creatorDelegation,
    labelKey: 'AUTHORIZATION_DELEGATION.USER_HANDOVER.GRANT_ACCESS_TO_CREATED_RECORDS',
    module: 'AUTHORIZATION_DELEGATION',
  },
]

/** By the key of the type. */
export type Selection = Record<string, boolean>

export interface HandoverPreview {
  assignableTasks?: Record<string, number>
  nonAssignableTasks?: Record<string, number>
}

export interface SummaryRow extends HandoverType {
  count: number
  /** The count is of records that can't move. */
  isStuck: boolean
}

export const allOf = (visible: readonly HandoverType[]): Selection =>
  Object.fromEntries(reassignableTypes.map((type) => [type.key, visible.includes(type)]))

export function summaryOf(
  visible: readonly HandoverType[],
  selection: Selection,
  { assignableTasks, nonAssignableTasks }: HandoverPreview,
): SummaryRow[] {
  return visible.flatMap((type) => {
    const stuck = nonAssignableTasks?.[type.key]
    const count = stuck || (selection[type.key] ? assignableTasks?.[type.key] : undefined)
    return count === undefined ? [] : { ...type, count, isStuck: !!stuck }
  })
}

export const handOver = (userId: string, assigneeId: string, selection: Selection, isPreview: boolean) =>
  rest<HandoverPreview | null>({
    method: 'POST',
    root: 'tulan',
    segments: ['user', userId, 'reassign-tasks', assigneeId],
    params: { isPreview },
    data: { ...selection },
    ...(isPreview && { headers: { 'Skip-Success-Message': 'true' } }),
  })
