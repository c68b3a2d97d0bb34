import { clientConfig } from '@/core/config'
import { dayHere } from '@/core/days'
import { page } from '@/core/page'
import type { EntityReference } from '@/core/records/types'
import { codeText, t } from '@/ui/translate'
import { type Employee, employeeClass, type SensitiveEmployeeData } from './employee'

export const photoAddress = (id: string): string => `${clientConfig.restBaseUrl}/tulan/employee/${id}/img/`

/** Says where the photo is read. Whatever else is missing may be hidden from this user, and stays missing. */
export function completeEmployee(employee: Employee): Employee {
  const { _id, photoExists, photoUrl } = employee
  if (_id) employee.imageSource ??= photoExists ? photoAddress(_id) : photoUrl
  return employee
}

export const newEmployee = (companyRef?: EntityReference): Employee => ({
  pastEmployments: [],
  _class: employeeClass,
  companyRef,
})

/** Nothing for a user who may not read such data. */
export function newSensitiveData({ companyRef }: Employee): SensitiveEmployeeData | undefined {
  if (!page.user!.hasPermission('SENSITIVE_PERSONALINFO_LIST')) return undefined
  const medicalInfo = { allergies: [], familyMemberHistories: [], chronicDiseaseDiagnosii: [] }
  return { companyRef, medicalInfo, createdByRef: page.user!.createRef() }
}

/** The ids of the special considerations that apply. */
export const considerationsOf = (data?: SensitiveEmployeeData): string[] =>
  Object.keys(data?.properties ?? {}).filter((id) => data?.properties?.[id] === true)

/** What has to be considered with a person, in words; an age that the law protects comes first. */
export function specialConsiderations({ age = 0 }: Employee, data?: SensitiveEmployeeData): string[] {
  const ticked = considerationsOf(data).map((id) => codeText(`EMPLOYEE.PROPERTIES.${id}`))
  if (age > 60) return [t('header_employee-header.OVER_60'), ...ticked]
  // Small children are relatives.
  return age > 5 && age < 18 ? [t('header_employee-header.UNDER_18'), ...ticked] : ticked
}

export const isRoleDateBeforeJobStartDate = (jobStartDate?: number, roleStartDate?: number): boolean =>
  !!jobStartDate && !!roleStartDate && dayHere(roleStartDate) < dayHere(jobStartDate)

/** Gives the record that others show the saved contents; it stays the same object. */
export function replaceContents<Kind extends object>(shown: Kind, saved: Kind): void {
  for (const name of Object.keys(shown)) if (!(name in saved)) Reflect.deleteProperty(shown, name)
  Object.assign(shown, saved)
}

function union<Entry>(
  known: Entry[] = [],
  added: Entry[] = [],
  keyOf: (entry: Entry) => unknown = JSON.stringify,
) {
  const keys = new Set(known.map(keyOf))
  return [...known, ...added.filter((entry) => !keys.has(keyOf(entry)))]
}

/** What was entered while nothing was stored yet, added to what somebody else has stored since. */
export function joinSensitiveData(
  stored: SensitiveEmployeeData,
  entered: SensitiveEmployeeData,
): SensitiveEmployeeData {
  const [known, added] = [stored.medicalInfo, entered.medicalInfo]
  return {
    ...stored,
    properties: {
      ...stored.properties,
      ...Object.fromEntries(considerationsOf(entered).map((id) => [id, true])),
    },
    medicalInfo: {
      ...known,
      allergies: union(known?.allergies, added?.allergies),
      familyMemberHistories: union(known?.familyMemberHistories, added?.familyMemberHistories),
      chronicDiseaseDiagnosii: union(
        known?.chronicDiseaseDiagnosii,
        added?.chronicDiseaseDiagnosii,
        ({ diagnosisRef }) => diagnosisRef?._id,
      ),
    },
  }
}
