import type { Employee } from '@/features/employees'
import type { EmployeeTrainingClassificationMap } from '../training/trainingService'

export type Restriction = keyof EmployeeTrainingClassificationMap

/** Whom the chosen trainings concern, the usual choice first. */
export const restrictions: readonly { value: Restriction; label: string }[] = [
  { value: 'restrictToRequired', label: 'FORMS.TRAINING.EMPLOYEE_FILTER.REQUIRED_AND_MISSING' },
  { value: 'restrictToNonTrained', label: 'FORMS.TRAINING.EMPLOYEE_FILTER.MISSING' },
  { value: 'restrictToTrained', label: 'FORMS.TRAINING.EMPLOYEE_FILTER.TRAINED' },
  { value: 'allEmployees', label: 'FORMS.TRAINING.EMPLOYEE_FILTER.ALL_EMPLOYEES' },
]

const { compare } = new Intl.Collator('tr')

export const byTurkishName = (employees: readonly Employee[]): Employee[] =>
  employees.toSorted((one, other) => compare(one.name ?? '', other.name ?? ''))

/** Whoever lacks the compared text comes last. */
const byText = (field: 'name' | 'occupation') => (one: Employee, other: Employee) =>
  Number(!one[field]) - Number(!other[field]) || compare(one[field] ?? '', other[field] ?? '')

/** Numbers come first, then texts, then whoever has neither. */
function rankOf(uniqueName: string): number {
  if (!uniqueName.trim()) return 2
  return Number.isNaN(+uniqueName) ? 1 : 0
}

function byInternalUniqueName(one: Employee, other: Employee): number {
  const [first, second] = [one.internalUniqueName ?? '', other.internalUniqueName ?? '']
  const rank = rankOf(first)
  return rank - rankOf(second) || (rank === 0 ? +first - +second : compare(first, second))
}

/** How the candidates can be ordered; `name` is a text's key. */
export const orders: readonly { name: string; sortFunction(one: Employee, other: Employee): number }[] = [
  { name: 'EMPLOYEE.GIVENNAME', sortFunction: byText('name') },
  { name: 'EMPLOYEE.ROLE', sortFunction: byText('occupation') },
  { name: 'EMPLOYEE.INTERNAL_UNIQUE_NAME', sortFunction: byInternalUniqueName },
]

export const nameAndInternalUniqueName = ({ name = '', internalUniqueName }: Employee): string =>
  internalUniqueName ? `${name} (${internalUniqueName})` : name

/** As choosers list them: what people do stands below their names. */
export const asEntries = (employees: readonly Employee[]) =>
  employees.map((employee) => ({
    chooseWithListDescription: employee.occupation,
    ...employee,
    _id: employee._id!,
    name: employee.name ?? '',
  }))
