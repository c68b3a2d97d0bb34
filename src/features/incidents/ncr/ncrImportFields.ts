/*
 * Builds the list of fields that a spreadsheet of findings can be mapped to. Fixed fields come
 * first, joined by the ones that the scoring method and the shared presets supply, and those of
 * optional modules close the list. Text keys are stored here, not translated texts.
 */
import type { ModuleId } from '@/catalog'
import { scoreImportFields, type ScoringMethod } from '@/features/risk'
import {
  operationReferenceImportFields,
  preventiveActionImportFields,
  stemmingImportFields,
} from '@/framework/imports/columnPresets'
import { type ExcelImportField, labelledValues, page } from '@/framework/importScreen'
import { ncrTypes } from './ncr'

/**
 * Gives an empty array when the module is off or no user is loaded, because the result is spread
 * into the list and spreading undefined would throw.
 */
const withModule = (module: ModuleId, ...fields: ExcelImportField[]) =>
  page.user?.isModuleEnabled(module) ? fields : []

/**
 * A function and not a constant, since the fields depend on the scoring method and on the modules
 * of the current user, neither of which is fixed at import.
 */
export const ncrImportFields = (method: ScoringMethod | undefined): ExcelImportField[] => [
  { fieldName: 'name', name: 'FORMS.NAME', disabled: false },
  { fieldName: 'uniqueName', name: 'NCR.UNIQUE_NAME', disabled: false },
  { fieldName: 'description', name: 'NCR.DESC' },
  { fieldName: 'correction', name: 'NCR.CORRECTION', disabled: true },
  {
    fieldName: 'ncrType',
    name: 'NCR.TYPE',
    description: 'IMPORT.EXCEL_VALUEMAPPING_DESC',
    disabled: false,
    valueMappings: labelledValues('NCR.TYPES', ncrTypes),
  },
  ...scoreImportFields(method),
  { fieldName: 'findingDate', name: 'FORMS.FINDING_DATE', disabled: true },
  { fieldName: 'dateHour', name: 'FORMS.HOUR', description: 'FORMS.INFO_DATE_HOUR_FORMAT', disabled: true },
  { fieldName: 'machineryId', name: 'MACHINERY.RELATED', disabled: true },
  { fieldName: 'reportedByRef', name: 'FORMS.REPORTED_BY', disabled: false },
  { fieldName: 'department', name: 'DEPARTMENT.NAME', disabled: false },
  ...stemmingImportFields(),
  ...preventiveActionImportFields(),
  ...withModule('LOCATION', { fieldName: 'location', name: 'LOCATION.NAME', disabled: true }),
  ...withModule('ZONE', { fieldName: 'zone', name: 'ZONE.IMPORT', disabled: true }),
  ...withModule('TAG', {
    fieldName: 'tag',
    name: 'TAG.NAME',
    description: 'FORMS.INFO_SEPARATE_COMMA',
    disabled: true,
  }),
  ...withModule('OPERATION', ...operationReferenceImportFields()),
]
