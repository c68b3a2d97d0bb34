import { page } from '@/core/page'
import { createReference } from '@/core/records/references'
import type { Employee, SensitiveEmployeeData } from '@/features/employees'
import { fullClass } from '../healthRecord/healthRecord'
import { adHocExaminationClass, type Examination } from './examination'

/** What the page hands to the form of each kind. */
export interface ExaminationFormProps {
  employee: Employee
  /** Missing for a user who may not read it. */
  sensitiveEmployeeData?: SensitiveEmployeeData
  /** Is edited in place. */
  examination: Examination
  draftPrefix: string
  /** It is a draft that the user goes on with. */
  isContinued?: boolean
  justSaved?: boolean
}

export const examinationPath = 'examination'

/**
 * The phone may have closed the page of a draft while it was being stored. The next save then completes the record that
 * the server has: both begin at the same moment.
 */
export function takeOverStored(draft: Examination, all: readonly Examination[] = []): void {
  const stored = all.find(
    ({ creationDate, createdByRef }) =>
      creationDate === draft.creationDate && createdByRef?._id === page.user!._id,
  )
  if (stored) Object.assign(draft, { ...stored, ...draft, _id: stored._id })
}

/** An examination as the server wants it. */
export function examinationToSend(record: Examination, { withinPreEmploymentStage }: Employee): Examination {
  const isNew = !record._id
  const [assignee] = record.assigneeRefs ?? []
  return {
    ...record,
    _class: fullClass(record._class) ?? adHocExaminationClass,
    employeeRef: record.employeeRef && createReference(record.employeeRef),
    assigneeRefs: assignee ? [createReference(assignee)] : [],
    dummy: false,
    ...(isNew && withinPreEmploymentStage && { withinPreEmploymentStage }),
  }
}
