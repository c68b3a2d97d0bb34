import type { ExcelImportField } from '@/framework/importScreen'

const yesOrNo = { true: 'FORMS.YES', false: 'FORMS.NO' }
const own = (key: string) => `company-training-import.${key}`

const trainer = (id: string, idKey: string, name: string, nameKey: string): ExcelImportField[] => [
  { fieldName: id, name: own(idKey), disabled: true },
  { fieldName: name, name: own(nameKey), disabled: true },
]

/** The columns of a sheet of past trainings: one row for each employee who attended. */
export const trainingImportFields = (reportsToMinistry: boolean): ExcelImportField[] => [
  { fieldName: 'employeeUniqueName', name: own('49bazfhmq4jv5qkafc') },
  {
    fieldName: 'trainingName',
    name: own('49bazfhmq4jv5qkafd'),
    description: 'FORMS.INFO_SEPARATE_SEMICOLON',
  },
  { fieldName: 'assigneeTckimlik', name: own('49bazfhmq4jv5qkafz') },
  { fieldName: 'assigneeName', name: own('49bazfhmq4jv5qkafe') },
  { fieldName: 'dueDate', name: 'LIST.DATE.BEGINNING_DATE' },
  { fieldName: 'endDate', name: 'LIST.DATE.COMPLETION_DATE' },
  {
    fieldName: 'trainingDuration',
    name: own('49bazfhmq4jv5qkafl'),
    description: 'IMPORT.TRAINING.DESCRIPTION_DURATION',
  },
  ...trainer('assignee2Tckimlik', '49bazfhmq4jv5qkafx', 'assigneeName2', '49bazfhmq4jv5qkafk'),
  ...trainer('assignee3Tckimlik', 'TRAINER_ID_THIRD', 'assigneeName3', 'TRAINER_NAME_THIRD'),
  ...trainer('assignee4Tckimlik', 'TRAINER_ID_FORTH', 'assigneeName4', 'TRAINER_NAME_FORTH'),
  ...trainer('assignee5Tckimlik', 'TRAINER_ID_FIFTH', 'assigneeName5', 'TRAINER_NAME_FIFTH'),
  { fieldName: 'remote', name: own('49bazfhmq4jv5qkafw'), disabled: true, valueMappings: yesOrNo },
  { fieldName: 'forceRenewal', name: 'FORMS.TRAINING.FIRST_OR_NOT', disabled: true, valueMappings: yesOrNo },
  ...(reportsToMinistry
    ? [
        {
          fieldName: 'submittedToIbys',
          name: own('has-been-sent-to-ssi'),
          description: own('49bazfhmq4jv5qkahz'),
          disabled: true,
          valueMappings: yesOrNo,
        },
      ]
    : []),
]
