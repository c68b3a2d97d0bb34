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
