import type { EntityReference, ReferenceItem } from '@/core/records/types'
import { type HealthRecord, usualVisit } from '@/features/examinations'
import { newRecordId } from '@/core/recordId'
import { clock } from '@/ui/clock'

/** One visit to the infirmary: the complaint, and what was done about it. */
export interface Intervention extends HealthRecord {
  /** The one that the form shows. */
  complaint?: ReferenceItem | null
  complaints?: Partial<ReferenceItem>[]
  story?: string
  procedures?: ReferenceItem[]
  /** Some records name a single one. */
  procedure?: ReferenceItem
  description?: string
  authorizedByRef?: EntityReference | null
  occuranceDate?: number
}

/** The chosen complaint replaces those of the record, unless it is their first already. */
export function complaintsOf({ complaint, complaints = [] }: Intervention): Partial<ReferenceItem>[] {
  if (complaint?._id === complaints[0]?._id) return complaints
  return complaint ? [complaint] : []
}

interface Person {
  _id: string
  managingRoles?: string[]
}

/** Who may have treated somebody, and who may have ordered it. */
export function staffOf<User extends Person>(
  users: readonly User[],
): { professionals: User[]; doctors: User[] } {
  const has = (word: string) => (user: User) =>
    !!user.managingRoles?.some((role) => role.toLowerCase().includes(word))
  const doctors = users.filter(has('doctor'))
  return {
    doctors,
    professionals: users.filter((user) => doctors.includes(user) || has('health_support')(user)),
  }
}

/** Procedures whose result is a test, by the LOINC code of that test. */
const testCodes: Record<string, string> = { ECG: '34534-8', ANTIGEN: '130223' }

/** The test that the chosen procedures stand for; of several the last. */
export const testCodeOf = (procedures: readonly Partial<ReferenceItem>[] = []): string | undefined =>
  procedures.flatMap(({ _id }) => testCodes[_id ?? ''] ?? []).at(-1)

/** Vital signs and files name it before it is stored. */
export function newIntervention(): Partial<Intervention> {
  const startTime = clock.now()
  return {
    _id: newRecordId(),
    startTime,
    endTime: startTime + usualVisit,
    complaints: [{}],
    assigneeRefs: undefined,
  }
}
