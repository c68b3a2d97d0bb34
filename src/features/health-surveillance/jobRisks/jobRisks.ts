/*
 * Holds the job risks of an employee and the rules for reading and changing them. A group id is
 * mapped to a field of the record, and both reading and choosing risks go through that mapping.
 * The functions that change something write to the record passed in, but replace its lists and
 * flags by new ones. The last functions turn definitions and equipment into rows for a sheet.
 */
import type { ReferenceItem } from '@/core/records/types'
import type { HealthRecord, TestFlag } from '@/features/examinations'
import { codeText, t } from '@/ui/translate'

/** Where an exposure record keeps the risks of each group. */
const riskFields = {
  PHYSICAL_ENVIRONMENT: 'physicalEnvironment',
  AIR_QUALITY: 'thermalComfort',
  OTHER_ENVIRONMENT: 'otherEnvironment',
  ELECTRICAL_ENVIRONMENT: 'electricalEnvironment',
  DUST_ENVIRONMENT: 'dustEnvironment',
  CHEMICAL_ENVIRONMENT: 'chemicalEnvironment',
  BIOLOGICAL_AGENTS: 'biologicalAgents',
  WORKING_POSITION: 'workingPosition',
  CONTRACT: 'contract',
  VEHICLE: 'vehicleUsage',
} as const

type RiskGroupId = keyof typeof riskFields
/**
 * Derived from the mapping above, so a group added there also becomes a field of the record type.
 */
type RiskField = (typeof riskFields)[RiskGroupId]

export interface JobRiskGroup extends ReferenceItem {
  mainScope?: 'ENVIRONMENT' | 'CONDITION'
}

export interface JobRiskDefinition extends ReferenceItem {
  groupId: string
  /** Is no longer offered. */
  hiddenFromChoose?: boolean
  /** Was chosen by the user. */
  value?: boolean
}

export interface EquipmentType extends ReferenceItem {
  parentId?: string
  /** Its group. */
  parent?: ReferenceItem
}

/** What an employee is exposed to at work, as known at one examination. */
export interface EmployeeOwnedJobRisks extends HealthRecord, Partial<Record<RiskField, JobRiskDefinition[]>> {
  equipments?: EquipmentType[]
  /** Whether a test is called for; older records hold texts. */
  additionalProperties?: Partial<Record<TestFlag, boolean | 'true' | 'false'>>
}

export const testFlags: [flag: TestFlag, label: string][] = [
  ['urineTest', 'EXAMINATION_TEST_ITEM.RESULTS.URINE_TEST'],
  ['hearingTest', 'EXAMINATION_TEST_ITEM.RESULTS.HEARING_TEST'],
  ['bloodTest', 'EXAMINATION_TEST_ITEM.RESULTS.BLOOD_TEST'],
  ['radiologyTest', 'EXAMINATION_TEST_ITEM.RESULTS.RADIOLOGY_TEST'],
  ['respiratoryTest', 'EXAMINATION_TEST_ITEM.RESULTS.RESPIRATORY_TEST'],
]

/**
 * Compares with true and its text instead of testing for truth, because the text false would pass
 * such a test. A missing flag counts as false.
 */
export const isCalledFor = ({ additionalProperties }: EmployeeOwnedJobRisks, flag: TestFlag): boolean =>
  [true, 'true'].includes(additionalProperties?.[flag] ?? false)

/**
 * Copies the flags before setting one, so it also works on a record that has none. Flags stored as
 * texts stay texts; the one set here becomes a boolean.
 */
export function callFor(risks: EmployeeOwnedJobRisks, flag: TestFlag, isCalled = true): void {
  risks.additionalProperties = { ...risks.additionalProperties, [flag]: isCalled }
}

/**
 * The cast lets any string be looked up; an id that is not in the mapping gives undefined, which
 * callers have to handle.
 */
const fieldOf = (groupId: string): RiskField | undefined => riskFields[groupId as RiskGroupId]

/**
 * Returns the stored list itself, not a copy. For an unknown group or a missing list it returns a
 * fresh empty one that is not attached to the record, so adding to it changes nothing there.
 */
export function risksOf(risks: EmployeeOwnedJobRisks, groupId: string): JobRiskDefinition[] {
  const field = fieldOf(groupId)
  return (field && risks[field]) ?? []
}

/** Those that were there stay as they are stored. */
export function chooseRisks(
  risks: EmployeeOwnedJobRisks,
  groupId: string,
  ids: readonly string[],
  definitions: readonly JobRiskDefinition[],
): void {
  const field = fieldOf(groupId)
  // Needed because risksOf answers an unknown group with an empty list, which would hide that
  // there is no field to write to.
  if (!field) return
  // Filters the record and not the definitions, so a risk that is no longer offered survives as
  // long as its id is chosen.
  const before = risksOf(risks, groupId).filter(({ _id }) => ids.includes(_id))
  // New ones follow the order of the definitions, not of the ids, and an id found in neither place
  // is ignored. With NOISE stored and both NOISE and VIBRATION chosen, only VIBRATION is added.
  const added = definitions
    .filter(({ _id }) => ids.includes(_id) && !before.some((known) => known._id === _id))
    .map((definition) => ({ ...definition, value: true }))
  // Choosing no ids stores an empty list.
  risks[field] = [...before, ...added]
}

/**
 * The keys are free strings because the headings for group and name depend on the language; only
 * Id is fixed.
 */
type SheetRow = Record<string, string>

/** What the cells of an import may hold, with its ids. */
const sheetRow = ({ _id, name }: ReferenceItem, group = ''): SheetRow => ({
  Id: _id,
  [t('LIST.GENERAL.GROUP')]: group,
  [t('LIST.GENERAL.NAME')]: name,
})

export const definitionRows = (definitions: readonly JobRiskDefinition[]): SheetRow[] =>
  definitions.map((definition) => sheetRow(definition, codeText(`RISK_GROUP.${definition.groupId}`)))

/**
 * Names are translated once per group and then looked up for each type by its parentId.
 */
export function equipmentRows(types: readonly EquipmentType[], groups: readonly ReferenceItem[]): SheetRow[] {
  const names = new Map(groups.map(({ _id, name }) => [_id, t(name)]))
  // An unknown parent gives undefined, which makes sheetRow use its default for the group; null
  // would not.
  return types.map((type) => sheetRow(type, names.get(type.parentId ?? '')))
}
