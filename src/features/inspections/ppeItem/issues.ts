import { dayHere } from '@/core/days'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { reportAddress } from '@/framework/documents/print/reportFile'
import { ppeSpecAlias } from '../ppeSpec/ppeSpec'
import type { PersonalProtectiveEquipmentItem as Item } from './ppeItem'

/** What a bulk issue starts from. */
export interface IssueChoices {
  selectedSpecs?: TulanRecord[]
  selectedEmployees?: TulanRecord[]
  /** Offered in a list, so that nobody has to be searched for. */
  missingEmployees?: TulanRecord[]
}

/** The document that the employee signs. */
export const issueRecordAddress = ({ _id }: Item): string =>
  reportAddress('ppe-item', 'ppe-item', _id, 'ppe-report', 'pdf')

export const isSameDay = (one: number | undefined, other: number): boolean =>
  !!one && dayHere(one) === dayHere(other)

function keyOf({
  employeeRef,
  personalProtectiveEquipmentSpecRef: specRef,
  givenAt,
}: Item): string | undefined {
  return employeeRef && specRef && givenAt
    ? `${employeeRef._id} ${specRef._id} ${dayHere(givenAt)}`
    : undefined
}

/** Makes the test of whether somebody got the same equipment on the same day already. */
export function repeats(stored: readonly Item[]): (item: Item) => boolean {
  const known = new Set(stored.map(keyOf))
  known.delete(undefined)
  return (item) => known.has(keyOf(item))
}

/** One issue for each pair, definition by definition. */
export const issuesFor = (
  specs: readonly TulanRecord[],
  employees: readonly TulanRecord[],
  common: Item,
): Item[] =>
  specs.flatMap((spec) =>
    employees.map((employee) => ({
      ...common,
      ...(spec.ownerId && { ownerId: spec.ownerId }),
      personalProtectiveEquipmentSpecRef: createReference(spec, ppeSpecAlias),
      employeeRef: createReference(employee),
      companyRef: employee.companyRef,
    })),
  )

export function describeIssue({ personalProtectiveEquipmentSpecRef: specRef, employeeRef }: Item): string {
  const number = employeeRef?.internalUniqueName
  return `${specRef?.name} - ${employeeRef?.name}${number ? ` (${number} )` : ''}`
}
