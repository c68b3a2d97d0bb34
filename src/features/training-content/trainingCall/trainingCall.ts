/** What a training call will do; once it is sent, what it did. */
export interface TrainingCallPreview {
  numberOfEmployeesThatAreWithinScope?: number
  /** Of those, the ones who still have to take the training. */
  numberOfEmployeesTrainingRequired?: number
  /** Notified in the employees' self-service area. */
  numberOfEmployeesAlertedByVelshare?: number
  numberOfEmployeesEmailed?: number
  numberOfEmployeesSMSd?: number
  /** They can't be reached, and keep the call from being sent. */
  numberOfEmployeesMissingContact?: number
  /** May be fewer than their number says. */
  employeesMissingContact?: { employeeId: string; employeeName?: string }[]
}

export interface ContactRow {
  employeeId: string
  employeeName: string
  cellPhone?: string
  email?: string
}

const mostRows = 50

/** Every count, where a missing one is 0. */
export const countsOf = (preview: TrainingCallPreview) => ({
  numberOfEmployeesThatAreWithinScope: preview.numberOfEmployeesThatAreWithinScope ?? 0,
  numberOfEmployeesTrainingRequired: preview.numberOfEmployeesTrainingRequired ?? 0,
  numberOfEmployeesAlertedByVelshare: preview.numberOfEmployeesAlertedByVelshare ?? 0,
  numberOfEmployeesEmailed: preview.numberOfEmployeesEmailed ?? 0,
  numberOfEmployeesSMSd: preview.numberOfEmployeesSMSd ?? 0,
  numberOfEmployeesMissingContact:
    preview.numberOfEmployeesMissingContact ?? preview.employeesMissingContact?.length ?? 0,
})

/** Whose contacts can be entered now, and how many come after them. */
export function missingContactsOf({ employeesMissingContact: all }: TrainingCallPreview) {
  const listed = all ?? []
  const rows = listed.slice(0, mostRows).map(({ employeeId, employeeName }): ContactRow => ({
    employeeId,
    employeeName: employeeName || employeeId,
  }))
  return { rows, overflowCount: listed.length - rows.length }
}
