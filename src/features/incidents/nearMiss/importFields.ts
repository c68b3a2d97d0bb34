/*
 * Builds the column list for importing near misses from Excel. The fixed columns come first, then
 * the ones shared with other imports, of which the scoring columns depend on the method passed in,
 * and last those tied to a module.
 */
import { viewer } from '@/core/session/viewer'
import { scoreImportFields, type ScoringMethod } from '@/features/risk'
import { preventiveActionImportFields, stemmingImportFields } from '@/framework/imports/columnPresets'
import type { ExcelImportField } from '@/framework/imports/excelImportField'

/**
 * The viewer's modules are read on each call, so a list that is kept doesn't follow a later change
 * of session. Without a viewer, location, zone and tag are hidden.
 */
export const nearMissFields = (method: ScoringMethod | undefined): ExcelImportField[] => [
  { fieldName: 'name', name: 'NEARMISS.SHORT_DEFINITION_OF', disabled: false },
  { fieldName: 'description', name: 'FORMS.DESCRIPTION' },
  { fieldName: 'date', name: 'FORMS.DATE' },
  { fieldName: 'dateHour', name: 'FORMS.HOUR', description: 'FORMS.INFO_DATE_HOUR_FORMAT', disabled: true },
  { fieldName: 'department', name: 'DEPARTMENT.NAME', disabled: true },
  { fieldName: 'machineryId', name: 'MACHINERY.RELATED', disabled: true },
  { fieldName: 'predefinedPerson', name: 'INCIDENT.AFFECTED_PERSON', disabled: true },
  ...scoreImportFields(method),
  ...stemmingImportFields(),
  ...preventiveActionImportFields(),
  {
    fieldName: 'location',
    name: 'LOCATION.NAME',
    disabled: true,
    hidden: !viewer()?.isModuleEnabled('LOCATION'),
  },
  { fieldName: 'zone', name: 'ZONE.IMPORT', disabled: true, hidden: !viewer()?.isModuleEnabled('ZONE') },
  {
    fieldName: 'tag',
    name: 'TAG.NAME',
    description: 'FORMS.INFO_SEPARATE_COMMA',
    disabled: true,
    hidden: !viewer()?.isModuleEnabled('TAG'),
  },
]
