/*
 * Builds groups of columns that imports of different records can share. Each call makes new
 * objects, so a change to one import's columns doesn't reach another's. They carry `disabled:
 * true`, which isRequired takes as optional, since only an absent flag makes a column required;
 * sentField turns it to false for a column that is sent. Names and mapped values are keys until
 * they are translated there.
 */
import { type ExcelImportField, labelledValues } from './excelImportField'

/** The reference number of the record that each imported one stems from. */
export const stemmingImportFields = (): ExcelImportField[] => [
  { fieldName: 'stemmingEntityUniqueName', name: 'FORMS.IMPORT_STEMMING', disabled: true },
]

/**
 * The description only helps to fill the column in: sentField leaves it out of what the server
 * gets.
 */
export const operationReferenceImportFields = (): ExcelImportField[] => [
  {
    fieldName: 'operationReferences',
    name: 'OPERATION.NAME_STEPNAME',
    description: 'FORMS.INFO_SEPARATE_SEMICOLON',
    disabled: true,
  },
]

/** A corrective action that is created with each imported record. */
export const preventiveActionImportFields = (): ExcelImportField[] => [
  { fieldName: 'preventiveName', name: 'PREVENTIVE.NAME_OF', disabled: true },
  { fieldName: 'preventiveDescription', name: 'PREVENTIVE.DESC', disabled: true },
  { fieldName: 'preventiveAssignee', name: 'PREVENTIVE.IMPORT.ASSIGNEE', disabled: true },
  { fieldName: 'preventiveSupervisor', name: 'PREVENTIVE.SUPERVISOR', disabled: true },
  { fieldName: 'preventiveDueDate', name: 'PREVENTIVE.DUEDATE', disabled: true },
  { fieldName: 'preventiveCompletionDate', name: 'PREVENTIVE.COMPLETIONDATE', disabled: true },
  {
    fieldName: 'preventiveAction.state',
    name: 'IMPORT.STATUS',
    description: 'IMPORT.EXCEL_VALUEMAPPING_DESC',
    disabled: true,
    valueMappings: [
      { id: 'Open', name: 'PREVENTIVE.IMPORT.STATE_OPEN', value: 'PREVENTIVE.IMPORT.STATE_OPEN' },
      {
        id: 'Completed',
        name: 'PREVENTIVE.IMPORT.STATE_COMPLETED',
        value: 'PREVENTIVE.IMPORT.STATE_COMPLETED',
      },
    ],
  },
  {
    fieldName: 'preventiveAction.cpaType',
    name: 'PREVENTIVE.CORRECTIVE',
    description: 'IMPORT.EXCEL_VALUEMAPPING_DESC',
    disabled: true,
    valueMappings: labelledValues('PREVENTIVE.TYPES', ['CORRECTIVE', 'PREVENTIVE']),
  },
]
