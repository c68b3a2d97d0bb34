import { deviceDetectorService } from '@/core/deviceDetector'
import type { EntityReference } from '@/core/records/types'
import { type RenderType, rendererService } from '@/framework/renderers/rendererService'
import { type Column, column, type ColumnOptions } from '@/framework/table/columns'
import type { Employee } from '../employee'

export interface EmployeeColumnOptions {
  /** The fields that the rows were read with; the columns of the others are left out. */
  fields?: readonly string[]
  /** All work in the same company, so its column is left out. */
  withinCompany?: boolean
  showDiagnosis?: boolean
}

const healthRelated: ColumnOptions = { permission: 'EMPLOYEE_HEALTHRELATEDINFO_LIST' }

const link = rendererService.Renderer('EMPLOYEE')
/** A blank sorts before every name, while an empty value would come last. */
const nameCell = (id: unknown, type: RenderType, row: Employee) =>
  type === 'sort' ? row.name || ' ' : link(id, type, row)

const placeLink = rendererService.Renderer('ENTITY_RELATION')
/** On a card they share a line with plain text, where a link would differ by its colour alone. */
const placeCell = (place: EntityReference | undefined, type: RenderType, row: Employee) =>
  deviceDetectorService.isPhone ? (place?.name ?? '') : placeLink(place, type, row)

function diagnosesOf({ chronicDiseaseRefs, medicalInfo }: Employee): string {
  const diagnoses: (EntityReference | undefined)[] =
    medicalInfo?.chronicDiseaseDiagnosii?.map(({ diagnosisRef }) => diagnosisRef) ?? chronicDiseaseRefs ?? []
  return diagnoses.flatMap((diagnosis) => diagnosis?.name ?? []).join(', ')
}

/**
 * The columns of every table of employees; identity numbers and health data only for those who may see them.
 *
 * @example const columns = employeeColumns({ withinCompany: true })
 */
export function employeeColumns(options: EmployeeColumnOptions = {}): Column<Employee>[] {
  const { fields, withinCompany, showDiagnosis } = options
  const ofFields = [
    column<Employee>('EMPLOYEE.UNIQUEID', 'uniqueName', 'STRING', {
      permission: 'SENSITIVEINFO_EMPLOYEE_UNIQUEID',
    }),
    column<Employee>('EMPLOYEE.INTERNAL_UNIQUE_NAME', 'internalUniqueName', 'STRING', { card: 'start' }),
    column<Employee, EntityReference>('EMPLOYEE.COMPANY', 'companyRef', placeCell, {
      when: () => !withinCompany,
      card: 'text',
    }),
    column<Employee, EntityReference>('EMPLOYEE.DEPARTMENT', 'departmentRef', placeCell, { card: 'text' }),
    column<Employee>('FORMS.OCCUPATION', 'occupation', 'STRING', { card: 'text' }),
    column<Employee>('EMPLOYEE.AGE', 'dateOfBirth', 'AGE', { exportOnly: showDiagnosis }),
    column<Employee>('EMPLOYEE.GENDER', 'gender', 'GENDER', { exportOnly: !withinCompany }),
    column<Employee>('EMPLOYEE.ADMITTANCE_DATE', 'jobStartDate', 'SORTDAY', {
      card: 'end',
      exportOnly: showDiagnosis,
    }),
    column<Employee>('EMPLOYEE.REGISTRATION_TYPE', 'registrationType', 'REGISTRATIONTYPE', {
      exportOnly: !withinCompany || showDiagnosis,
    }),
    column<Employee>('EMPLOYEE.OCCUPATION_CODE', 'occupationCode._id', 'STRING', { exportOnly: true }),
    column<Employee>('EMPLOYEE.LOCATION', 'locationRef.name', 'STRING', {
      exportOnly: true,
      module: 'LOCATION',
    }),
    column<Employee>('EMPLOYEE.CONTRACT', 'contractRef.name', 'STRING', {
      exportOnly: true,
      module: 'CONTRACTOR_CONTRACT',
    }),
    column<Employee>('EMPLOYEE.ADDRESS', 'address', 'ADDRESS', { exportOnly: true }),
    column<Employee>('EMPLOYEE.BLOOD_TYPE', 'bloodType', 'BLOOD_TYPE', {
      exportOnly: true,
      ...healthRelated,
    }),
  ]
  const diagnosis = column<Employee>('FORMS.DIAGNOSIS', '_id', (_id, _type, row) => diagnosesOf(row), {
    card: 'text',
    ...healthRelated,
  })
  return [
    column<Employee>('EMPLOYEE.FULL_NAME', '_id', nameCell, { card: 'title', order: 'asc' }),
    ...(showDiagnosis ? [diagnosis] : []),
    ...ofFields.filter(({ path }) => !fields || fields.includes(path.split('.')[0]!)),
  ]
}
