/*
 * Describes the fields that an Excel import of machines can fill, in a fixed order. Most are
 * always listed, while those that refer to records of another module depend on that module being
 * enabled. The fields with a closed set of values also carry mappings from what may stand in a
 * cell to what is stored.
 */
import type { ModuleId } from '@/catalog'
import { type ExcelImportField, labelledValues, yesNoValues } from '@/framework/imports/excelImportField'
import { machineryStates } from './machinery'

/**
 * Only the label differs between callers; the field and its mapping to the values of
 * `machineryStates` stay the same.
 */
export const stateField = (name: string): ExcelImportField => ({
  fieldName: 'state',
  name,
  description: 'IMPORT.EXCEL_VALUEMAPPING_DESC',
  valueMappings: labelledValues('MACHINERY.STATE', machineryStates),
})

export function machineryImportFields(isEnabled: (module: ModuleId) => boolean): ExcelImportField[] {
  // Returns an array so that spreading a disabled module's field adds nothing, not even an
  // undefined entry. With only ZONE enabled, `zone` directly follows `state`, and `location` and
  // `operatorName` are absent.
  const given = (module: ModuleId, field: ExcelImportField) => (isEnabled(module) ? [field] : [])
  return [
    { fieldName: 'name', name: 'MACHINERY.IMPORT.NAME' },
    { fieldName: 'uniqueName', name: 'MACHINERY.IMPORT.ID', disabled: false },
    { fieldName: 'make', name: 'MACHINERY.IMPORT.MAKE', disabled: false },
    { fieldName: 'model', name: 'MACHINERY.IMPORT.MODEL', disabled: false },
    { fieldName: 'description', name: 'MACHINERY.IMPORT.DESCRIPTION', disabled: true },
    { fieldName: 'dateOfManufacture', name: 'MACHINERY.IMPORT.PRODUCTIONDATE', disabled: false },
    { fieldName: 'dateOfPurchase', name: 'MACHINERY.IMPORT.DATE_BEGINNING_USE', disabled: true },
    { fieldName: 'checkedAt', name: 'MACHINERY.IMPORT.CHECKDATE' },
    { fieldName: 'toBeCheckedAt', name: 'MACHINERY.IMPORT.TOBECHECKAT' },
    { fieldName: 'periodicCheckUnitSize', name: 'MACHINERY.IMPORT.PERIODICCHECKINMONTHS' },
    { fieldName: 'department', name: 'MACHINERY.IMPORT.DEPARTMENT', disabled: false },
    { fieldName: 'capacity', name: 'MACHINERY.IMPORT.CAPACITY', disabled: false },
    stateField('EQUIPMENT_MAINTENANCE.STATE'),
    ...given('LOCATION', { fieldName: 'location', name: 'LOCATION.NAME', disabled: true }),
    ...given('ZONE', { fieldName: 'zone', name: 'ZONE.IMPORT', disabled: true }),
    { fieldName: 'machineryType', name: 'MACHINERY.TYPE' },
    ...given('EMPLOYEE', {
      fieldName: 'operatorName',
      name: 'machinery.OPERATORS',
      description: 'FORMS.INFO_SEPARATE_COMMA_OPERATOR',
      disabled: true,
    }),
    {
      fieldName: 'operable',
      name: 'MACHINERY.IMPORT.OPERABLE',
      disabled: true,
      valueMappings: yesNoValues(),
    },
  ]
}
