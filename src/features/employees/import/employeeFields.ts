/*
 * Lists the columns that a sheet of employees can have, each tied to a field name and a label key.
 * Columns with a closed set of values carry value mappings, while department and location carry
 * the class of the records they name and the label for a new one. Identity number, location and
 * blood type are shown or hidden by the viewer's permissions and modules.
 */
import { viewer } from '@/core/session/viewer'
import { type ExcelImportField, labelledValues } from '@/framework/importScreen'
import { bloodTypes } from '@/framework/renderers/kinds/labels'

/**
 * Passed to labelledValues for the registrationType column, together with the prefix of their
 * labels.
 */
const registrationTypes = ['EMPLOYEE', 'INTERN', 'STUDENT', 'EMPLOYEE_RELATIVE']

/** The columns of a sheet of employees; what the user may not see of a person is not imported either. */
export function employeeFields(): ExcelImportField[] {
  // Read on each call, so the list follows the session at that moment and must be built again
  // after a change of user. Without a user the optional calls give undefined, the negation gives
  // true, and all three conditional columns are hidden. With the permission, false || undefined
  // leaves hidden undefined, so it is true or undefined but never false.
  const user = viewer()
  return [
    { fieldName: 'givenName', name: 'EMPLOYEE.GIVENNAME' },
    { fieldName: 'surname', name: 'EMPLOYEE.SURNAME' },
    {
      fieldName: 'uniqueName',
      name: 'EMPLOYEE.UNIQUEID',
      disabled: false,
      hidden: !user?.hasPermission('SENSITIVEINFO_EMPLOYEE_UNIQUEID') || undefined,
    },
    { fieldName: 'internalUniqueName', name: 'EMPLOYEE.INTERNAL_UNIQUE_NAME', disabled: false },
    {
      fieldName: 'gender',
      name: 'EMPLOYEE.GENDER',
      disabled: false,
      valueMappings: labelledValues('EMPLOYEE', ['FEMALE', 'MALE']),
    },
    { fieldName: 'dateOfBirth', name: 'EMPLOYEE.DATE_OF_BIRTH', disabled: false },
    { fieldName: 'jobStartDate', name: 'IMPORT.EMPLOYEE_FIELD_JOB_START_DATE', disabled: false },
    {
      fieldName: 'department',
      name: 'DEPARTMENT.NAME',
      description: 'EMPLOYEE_IMPORT.BY_NAME',
      disabled: false,
      names: {
        recordClass: 'com.halvestor.tulan.model.company.Department',
        newLabel: 'DEPARTMENT.ACTIONS.NEW',
      },
    },
    { fieldName: 'occupation', name: 'EMPLOYEE.ROLE', disabled: false },
    { fieldName: 'occupationCode', name: 'EMPLOYEE.OCCUPATION_CODE', disabled: true },
    { fieldName: 'title', name: 'EMPLOYEE.TITLE', disabled: true },
    { fieldName: 'roleStartDate', name: 'EMPLOYEE.ROLESTART_DATE', disabled: true },
    {
      fieldName: 'registrationType',
      name: 'EMPLOYEE.REGISTRATION_TYPE',
      disabled: true,
      valueMappings: labelledValues('IMPORT.EMPLOYEE_REGISTRATIONTYPE.NAME', registrationTypes),
    },
    {
      fieldName: 'location',
      name: 'EMPLOYEE.LOCATION',
      description: 'EMPLOYEE_IMPORT.BY_NAME',
      disabled: true,
      names: { recordClass: 'com.halvestor.tulan.model.company.Location', newLabel: 'LOCATION.NEW' },
      hidden: !user?.isModuleEnabled('LOCATION') || undefined,
    },
    { fieldName: 'email', name: 'EMPLOYEE.EMAIL', disabled: true },
    { fieldName: 'cellPhone', name: 'EMPLOYEE.CELLPHONE', disabled: true },
    {
      fieldName: 'bloodType',
      name: 'EMPLOYEE.BLOOD_TYPE',
      valueMappings: Object.entries(bloodTypes).map(([id, name]) => ({ id, name, value: name })),
      disabled: true,
      hidden: !user?.hasPermission('EMPLOYEE_HEALTHRELATEDINFO_LIST') || undefined,
    },
  ]
}
