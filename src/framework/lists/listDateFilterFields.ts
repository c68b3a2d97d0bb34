/** A date of the records that a list can be narrowed by. */
export interface DateField {
  queryField: string
  /** Key of its label. */
  name: string
  /** Entered without a time, unlike other dates of this name. */
  isDay?: boolean
}

const defaultField = 'creationDate'

const labels: Record<string, string> = {
  dueDate: 'FORMS.DUE1_DATE',
  creationDate: 'CREATION_DATE',
  findingDate: 'FORMS.FINDING_DATE',
  trainingDate: 'FORMS.TRAINING_DATE',
  givenAt: 'PPE_ITEM.GIVEN_AT',
  untilDate: 'AUTHORIZATION_DELEGATION.UNTIL_DATE',
  startedAt: 'INTEGRATION_TRANSACTION.STARTED_AT',
  startDate: 'LIST.DATE.BEGINNING_DATE',
  beginAndEndDate: 'EXAMINATION_REPORT.BEGIN_DATE',
  validOnDate: 'METRIC.IMPORT.VALID_ON_DATE',
  jobStartDate: 'IMPORT.EMPLOYEE_FIELD_JOB_START_DATE',
  date: 'FORMS.DATE',
  actualVaccinationDate: 'IMMUNIZATION_PROGRAM.DATE',
}

/** By which lists are narrowed unless they name another date. */
export const commonDates = Object.keys(labels)

/** Entered without a time, whatever they belong to. */
const days = new Set([
  'actualVaccinationDate',
  'beginAndEndDate',
  'certificationDate',
  'givenAt',
  'jobStartDate',
  'reportingDate',
  'untilDate',
])
export const isDayField = (field = defaultField, available: readonly DateField[] = []): boolean =>
  days.has(field) || available.some(({ queryField, isDay }) => queryField === field && !!isDay)

export function getDateFilterLabelKey(
  field = defaultField,
  available: readonly DateField[] = [],
  override?: string,
): string {
  const entry = available.find(({ queryField, name }) => queryField === field && name)
  return entry?.name ?? override ?? labels[field] ?? 'LIST.GENERAL.DATE'
}

/** The words of a query for the beginning and the end of a range. */
export const buildDateRangeQueryKeys = (field = defaultField): { from: string; to: string } =>
  field === 'dueDate'
    ? { from: 'dueDateStartDate', to: 'dueDateEndDate' }
    : { from: `${field}From`, to: `${field}To` }

interface DatedList {
  availableDateFields?: DateField[]
  dateQueryField?: string
  dateFilterLabelKey?: string
}

/** The dates that a type's list offers unless it names them itself. */
export function deriveAvailableDateFields(
  list: DatedList = {},
  entity: { isDueDatedEntity?: boolean; isCreationDatedEntity?: boolean } = {},
): DateField[] {
  if (list.availableDateFields?.length) return list.availableDateFields
  const derived = entity.isDueDatedEntity ? 'dueDate' : entity.isCreationDatedEntity && defaultField
  const queryField = list.dateQueryField ?? derived
  const name = list.dateFilterLabelKey ?? (queryField && labels[queryField])
  return queryField && name ? [{ queryField, name }] : []
}
