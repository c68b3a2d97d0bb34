import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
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
  /** It is a draft that the user goes on with, or a stored one of which the draft has more. */
  isContinued?: boolean
  justSaved?: boolean
}

export const examinationPath = 'examination'

/** What the server has made of a draft: both begin at the same moment. On a stored one's page only that is asked for. */
export async function findStored(
  draft: Examination,
  employeeId: string | undefined,
  shown: Examination,
): Promise<Examination | undefined> {
  const all = shown._id
    ? [shown]
    : await entityService.queryList<Examination>('examination', {
        employeeIds: [employeeId],
        includeDummies: true,
        classes: [fullClass(draft._class) ?? adHocExaminationClass],
      })
  return all.find(
    ({ _id, creationDate, createdByRef }) =>
      _id === draft._id || (creationDate === draft.creationDate && createdByRef?._id === page.user!._id),
  )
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
