/*
 * Describes the columns A to J that a user import reads from a spreadsheet. Nine of them are fixed
 * and hidden from the configuration; the tenth, for part-time minutes, takes its value from the
 * caller.
 */
import type { ExcelImportField } from '@/framework/importScreen'

const roleTexts = {
  SAFETY_SPECIALIST: 'İş Güvenliği Uzmanı',
  DOCTOR: 'İşyeri Hekimi',
  HEALTH_SUPPORT: 'Diğer Sağlık Personeli',
  COORDINATOR: 'Koordinatör',
  DEPARTMENTMANAGER: 'Birim Yöneticisi',
  SUPERVISOR: 'Süpervizör',
  TECHNICIAN: 'İSG Teknikeri',
}
/**
 * Spread into three columns, which therefore share one valueMappings object: a change to it shows
 * in all of them.
 */
const role = { filterName: 'role', valueMappings: roleTexts }

const withoutValue: ExcelImportField[] = [
  { fieldName: 'name', usualIndex: 'A', name: 'user-import.COLUMNS.NAME' },
  { fieldName: 'surname', usualIndex: 'B', name: 'user-import.COLUMNS.SURNAME' },
  { fieldName: 'uniqueName', usualIndex: 'C', name: 'user-import.COLUMNS.NATIONAL_ID' },
  { fieldName: 'email', usualIndex: 'D', name: 'user-import.COLUMNS.EMAIL' },
  { fieldName: 'cellphone', usualIndex: 'E', name: 'user-import.COLUMNS.CELLPHONE' },
  { fieldName: 'role1', usualIndex: 'F', name: 'user-import.COLUMNS.ROLE1', ...role },
  { fieldName: 'role2', usualIndex: 'G', name: 'user-import.COLUMNS.ROLE2', ...role, disabled: true },
  { fieldName: 'role3', usualIndex: 'H', name: 'user-import.COLUMNS.ROLE3', ...role, disabled: true },
  {
    fieldName: 'certificateNumber',
    usualIndex: 'I',
    name: 'user-import.COLUMNS.CERTIFICATE',
    disabled: false,
  },
]

/**
 * Each call makes new column objects, so setting a field on one leaves the fixed list as it is.
 * Without an argument the minutes column has an undefined value.
 */
export const userColumns = (partTimeValue?: number): ExcelImportField[] => [
  ...withoutValue.map((column) => ({ ...column, hiddenFromConfig: true })),
  {
    fieldName: 'dedicationMinutes',
    usualIndex: 'J',
    name: 'user-import.COLUMNS.PART_TIME_MINUTES',
    disabled: true,
    value: partTimeValue,
  },
]
