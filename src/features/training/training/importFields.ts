/*
 * Lists the columns that an import of past trainings can have, each a field name with the
 * translation key of its heading. The fixed columns come first, then a pair for each further
 * trainer, then the yes-or-no columns. The last column is there only when the caller says that
 * trainings are reported to the ministry.
 */
import type { ExcelImportField } from '@/framework/importScreen'

/**
 * Cell values by the translation key of their text, shared by all yes-or-no columns.
 */
const yesOrNo = { true: 'FORMS.YES', false: 'FORMS.NO' }
/**
 * For texts of this import alone: own('TRAINER') gives 'company-training-import.TRAINER'.
 */
const own = (key: string) => `company-training-import.${key}`

/**
 * The two columns of one further trainer, spread into the list. Both field names are passed whole
 * because the number sits in different places: assignee2Tckimlik, but assigneeName2.
 */
const trainer = (id: string, idKey: string, name: string, nameKey: string): ExcelImportField[] => [
  { fieldName: id, name: own(idKey), disabled: true },
  { fieldName: name, name: own(nameKey), disabled: true },
]

/** The columns of a sheet of past trainings: one row for each employee who attended. */
export const trainingImportFields = (reportsToMinistry: boolean): ExcelImportField[] => [
  { fieldName: 'employeeUniqueName', name: own('EMPLOYEES_NATIONAL_IDENTITY_NUMBER') },
  {
    fieldName: 'trainingName',
    name: own('TRAINING'),
    description: 'FORMS.INFO_SEPARATE_SEMICOLON',
  },
  { fieldName: 'assigneeTckimlik', name: own('TRAINERS_NATIONAL_IDENTITY_NUMBER') },
  { fieldName: 'assigneeName', name: own('TRAINER') },
  { fieldName: 'dueDate', name: 'LIST.DATE.BEGINNING_DATE' },
  { fieldName: 'endDate', name: 'LIST.DATE.COMPLETION_DATE' },
  {
    fieldName: 'trainingDuration',
    name: own('DURATION_MINUTES'),
    description: 'IMPORT.TRAINING.DESCRIPTION_DURATION',
  },
  ...trainer('assignee2Tckimlik', 'TRAINERS_NATIONAL_IDENTITY_NUMBER_2ND', 'assigneeName2', 'TRAINER_2ND'),
  ...trainer('assignee3Tckimlik', 'TRAINER_ID_THIRD', 'assigneeName3', 'TRAINER_NAME_THIRD'),
  ...trainer('assignee4Tckimlik', 'TRAINER_ID_FORTH', 'assigneeName4', 'TRAINER_NAME_FORTH'),
  ...trainer('assignee5Tckimlik', 'TRAINER_ID_FIFTH', 'assigneeName5', 'TRAINER_NAME_FIFTH'),
  { fieldName: 'remote', name: own('REMOTE_TRAINING'), disabled: true, valueMappings: yesOrNo },
  { fieldName: 'forceRenewal', name: 'FORMS.TRAINING.FIRST_OR_NOT', disabled: true, valueMappings: yesOrNo },
  ...(reportsToMinistry
    ? [
        {
          fieldName: 'submittedToIbys',
          name: own('has-been-sent-to-ssi'),
          description: own('SUCH_TRAININGS_NOT_REPORTED_AGAIN'),
          disabled: true,
          valueMappings: yesOrNo,
        },
      ]
    : []),
]
