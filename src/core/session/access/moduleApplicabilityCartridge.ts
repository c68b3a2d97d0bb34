/**
 * Decides whether a module applies to a person by checking the registration type against two lists
 * of module ids. A module in neither list applies to everyone, so a new one is open until it is
 * listed.
 */
export interface ApplicabilityRecord {
  _class?: string
  type?: string
  registrationType?: string
}

const staffOnly = [
  'HEALTH_VITALS',
  'ACTIVITY_PERMISSION',
  'VACCINATION',
  'EXAMINATIONTEST',
  'FASTEXAMINATIONTEST',
  'PSYCHOLOGICAL_EXAMINATION',
  'COMMITEE',
  'INCENTIVE',
  'PREVENTIVE',
  'NCR',
  'MACHINERY',
  'RISK_MANAGEMENT',
  'WORKPLACE_POLICY',
]
const staffAndInterns = [
  'TRAINING',
  'SAFETY',
  'PPE',
  'INCIDENT',
  'EMPLOYEE_SET',
  'LOCATION',
  'ZONE',
  'MANDATORY_EXAM',
]

const isEmployee = ({ _class = '', type }: ApplicabilityRecord): boolean =>
  type === 'EMPLOYEE' || ['.Employee', 'com.halvestor.tulan.model.employee.Employee'].includes(_class)

/** Whether a module applies to an employee: students, relatives and interns are kept out of some. */
export function isApplicable(record: ApplicabilityRecord, moduleId: string): boolean {
  const { registrationType } = record
  // Only an employee with a registration type can be refused; anyone else passes before the lists
  // matter.
  if (!isEmployee(record) || !registrationType) return true
  const module = moduleId.toUpperCase()
  if (['STUDENT', 'EMPLOYEE_RELATIVE'].includes(registrationType))
    return !staffOnly.includes(module) && !staffAndInterns.includes(module)
  // An intern is refused `VACCINATION` but gets `TRAINING`.
  return registrationType !== 'INTERN' || !staffOnly.includes(module)
}
