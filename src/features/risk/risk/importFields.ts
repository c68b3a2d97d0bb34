/*
 * Lists the columns of a risk import in a fixed order: the risk's own fields, its score, the
 * shared presets, the score after actions and the place. The list is built anew at each call,
 * since it depends on the scoring method and on the modules enabled for the current viewer.
 */
import { viewer } from '@/core/session/viewer'
import {
  operationReferenceImportFields,
  preventiveActionImportFields,
  stemmingImportFields,
} from '@/framework/imports/columnPresets'
import type { ExcelImportField } from '@/framework/imports/excelImportField'
import { placeFields } from '../preventive/importFields'
import type { ScoringMethod } from '../scoring/riskScoring'
import { scoreAfterActionImportFields, scoreImportFields } from '../scoring/scoreImport'

const tag = { fieldName: 'tag', name: 'TAG.NAME', description: 'FORMS.INFO_SEPARATE_COMMA', disabled: true }

/**
 * Both score presets get the same `method`, so the columns before and after the actions belong
 * together. Without a viewer the tag and operation columns are left out, just as when their
 * modules are off.
 */
export const riskImportFields = (method: ScoringMethod | undefined): ExcelImportField[] => [
  { fieldName: 'name', name: 'FORMS.NAME' },
  { fieldName: 'uniqueName', name: 'NCR.UNIQUE_NAME', disabled: false },
  { fieldName: 'definition', name: 'NCR.DESC', disabled: false },
  { fieldName: 'controlMeasures', name: 'RISK.CONTROL_MEASURES', disabled: false },
  {
    fieldName: 'affected',
    name: 'IMPORT.FORM_AFFECTEDS',
    description: 'FORMS.INFO_AFFECTEDS',
    disabled: true,
  },
  ...scoreImportFields(method),
  { fieldName: 'findingDate', name: 'RISK.DATEOF_IDENTIFICATION' },
  { fieldName: 'machineryId', name: 'MACHINERY.RELATED', disabled: true },
  { fieldName: 'department', name: 'DEPARTMENT.NAME', disabled: true },
  ...stemmingImportFields(),
  ...preventiveActionImportFields(),
  ...scoreAfterActionImportFields(method),
  ...placeFields(),
  ...(viewer()?.isModuleEnabled('TAG') ? [tag] : []),
  ...(viewer()?.isModuleEnabled('OPERATION') ? operationReferenceImportFields() : []),
]
