/*
 * Builds the list of columns for importing a risk assessment from a spreadsheet, depending on the
 * scoring method and on the modules that are switched on. Groups of columns come from two
 * builders, `on` for columns that start enabled and `off` for those that start disabled, and a
 * group whose condition is false adds nothing. The groups are written in the order of the sheet
 * and flattened at the end, so moving a group moves its columns. Columns about the state after an
 * action repeat the plain field name with the suffix `OnActionTaken`.
 */
import type { ModuleId } from '@/catalog'
import {
  type ExcelImportField,
  labelledValues,
  type ValueMapping,
  yesNoValues,
} from '@/framework/imports/excelImportField'
import { t } from '@/ui/translate'
import { consequenceTaxonomies } from '../scoring/riskScoring'

/** Columns by field name, with the keys of their headings. */
type Headings = Record<string, string>

/**
 * Used twice, for the scores before an action and, through `afterAction`, for those after it, so
 * an entry added here yields two columns.
 */
const kestraInputs: Headings = {
  past_incidents_score: 'RISK_ASSESSMENT.PAST_INCIDENTS',
  technical_precautions_score: 'RISK_ASSESSMENT.TECHNICAL_PRECAUTIONS',
  training_score: 'RISK_ASSESSMENT.TRAINING',
  ppe_score: 'RISK_ASSESSMENT.PPE',
  legislation_conformity_score: 'RISK_ASSESSMENT.LEGISLATION_CONFORMITY',
}
/**
 * Kept apart from the inputs because the two Kestra groups place them differently: the total comes
 * before the effect in the first, and after it in the second.
 */
const effect = { effect_score: 'RISK_ASSESSMENT.EFFECT' }
const total = { probability: 'IMPORT.FORM_PROBABILITY_TOTAL' }

/**
 * Turns `ppe_score` into `ppe_scoreOnActionTaken`, headed "After the action: Protective equipment"
 * in English. The headings come out as translated text, not as keys, so the texts must be loaded
 * when this runs.
 */
const afterAction = (headings: Headings): Headings =>
  Object.fromEntries(
    Object.entries(headings).map(([field, key]) => [
      `${field}OnActionTaken`,
      `${t('FORMS.POST_ACTIVITY')} ${t(key)}`,
    ]),
  )

/**
 * Takes the switch first and the group second, which gives `on` and `off` below. An unwanted group
 * maps an empty object and so becomes an empty array. Value mappings are shared by the whole group
 * and bring the description that explains them; without mappings neither property is set.
 */
const columns =
  (disabled: boolean) =>
  (isWanted: boolean, headings: Headings, valueMappings?: ValueMapping[]): ExcelImportField[] =>
    Object.entries(isWanted ? headings : {}).map(([fieldName, name]) => ({
      fieldName,
      name,
      disabled,
      ...(valueMappings && { valueMappings, description: 'IMPORT.EXCEL_VALUEMAPPING_DESC' }),
    }))
const on = columns(false)
const off = columns(true)

/** The columns of an imported assessment, in the order of the usual sheet. */
export function assessmentFields(
  method: string | null | undefined,
  hasModule: (id: ModuleId) => boolean,
): ExcelImportField[] {
  // A null, undefined or unknown method matches none of these tests and gets severity, probability
  // and frequency, as Fine-Kinney does, but not the routine columns.
  const isKestra = method === 'KESTRA'
  // Kestra without its module keeps little more than the section columns, frequency and the
  // columns of the action, since `!isKestra` still drops the general ones.
  const hasKestraFields = isKestra && hasModule('RISK_ASSESSMENT_KESTRA')
  const isPear = method === 'PEAR_MATRIX_COMBINED'
  // The combined method counts as a matrix too, which removes frequency both before and after the
  // action.
  const isMatrix = isPear || method === 'MATRIX'
  const isCustomised = hasModule('RISKASSESS_CUSTOMIZATION')
  // One key for two headings: passed on as a key before the action, and translated as part of a
  // longer text after it.
  const taxonomy = 'RISK_ASSESSMENT.CONSEQUENCE_TAXONOMY'
  const taxonomies = labelledValues('RISK_ASSESSMENT.CONSEQUENCE_TAXONOMY_VALUES', consequenceTaxonomies)

  return [
    on(true, { section: 'IMPORT.FORM_SECTION', subSection: 'IMPORT.FORM_SUB_SECTION' }),
    on(!isKestra, {
      dangers: 'IMPORT.FORM_DANGERS',
      precautions: 'IMPORT.FORM_PRECAUTIONS',
      currentSituation: 'IMPORT.FORM_CURRENT_SITUATION',
      risks: 'RISK_ASSESSMENT.RISK',
      affecteds: 'IMPORT.FORM_AFFECTEDS',
    }),
    on(hasKestraFields, {
      dangers: 'RISK_ASSESSMENT.DANGERS',
      nonconformities_dangers: 'RISK_ASSESSMENT.NONCONFORMITIES_DANGERS',
      currentSituation: 'RISK_ASSESSMENT.CURRENT_SITUATION',
      incident_accident: 'RISK_ASSESSMENT.INCIDENT_ACCIDENT',
      result: 'FORMS.RESULT',
      legislation: 'RISK_ASSESSMENT.LEGISLATION',
      process_procedure_form: 'RISK_ASSESSMENT.PROCESS_PROCEDURE_FORM',
    }),
    on(!isKestra, { severity: 'IMPORT.FORM_SEVERITY', probability: 'IMPORT.FORM_PROBABILITY' }),
    on(!isMatrix, { frequency: 'IMPORT.FORM_FREQUENCY' }),
    off(isCustomised, { legislation: 'RISK_ASSESSMENT.LEGISLATION' }),
    on(isPear, { consequenceTaxonomy: taxonomy }, taxonomies),
    on(hasKestraFields, {
      ...kestraInputs,
      ...total,
      ...effect,
      severity: 'IMPORT.FORM_SEVERITY',
      probabilityLetter: 'IMPORT.FORM_PROBABILITY',
    }),

    off(true, {
      preventiveName: 'PREVENTIVE.NAME_OF',
      preventiveDescription: 'PREVENTIVE.DESC',
      preventiveAssignee: 'PREVENTIVE.IMPORT.ASSIGNEE',
      CAPA_UniqueId: 'PREVENTIVE.UNIQUEID',
      preventiveDueDate: 'PREVENTIVE.DUEDATE',
      CAPA_FindingDate: 'PREVENTIVE.FINDING_DATE',
      CAPA_CompletionDate: 'PREVENTIVE.COMPLETIONDATE',
      severityOnActionTaken: 'PREVENTIVE.SEVERITY',
    }),
    off(!isMatrix, { frequencyOnActionTaken: 'PREVENTIVE.FREQUENCY' }),
    off(!isKestra, { probabilityOnActionTaken: 'PREVENTIVE.PROBABILITY' }),
    off(
      isPear,
      { consequenceTaxonomyOnActionTaken: `${t(taxonomy)} - ${t('RISK.SCORE_AFTER_ACTION')}` },
      taxonomies,
    ),
    off(
      hasKestraFields,
      { CAPA_Type: 'PREVENTIVE.CORRECTIVE' },
      labelledValues('PREVENTIVE.TYPES', ['CORRECTIVE', 'PREVENTIVE']),
    ),
    off(hasKestraFields, {
      ...afterAction({ ...kestraInputs, ...effect, ...total }),
      probabilityLetterOnActionTaken: 'PREVENTIVE.PROBABILITY',
      description: 'FORMS.DESCRIPTION',
      expert: 'RISK_ASSESSMENT.EXPERT',
      manager: 'RISK_ASSESSMENT.MANAGER',
    }),

    off(isCustomised && !isKestra, { region: 'IMPORT.FORM_REGION', actionPoint: 'IMPORT.FORM_ACTION_POINT' }),
    off(
      isCustomised && method === 'FINE_KINNEY',
      {
        routine_manufacturing: 'IMPORT.FORM_ROUTINE_MANUFACTURING',
        routine_setup: 'IMPORT.FORM_ROUTINE_SETUP',
        routine_cleaning_manufacturing: 'IMPORT.FORM_ROUTINE_CLEANING_MANUFACTURING',
        routine_cleaning_other: 'IMPORT.FORM_ROUTINE_CLEANING_OTHER',
        routine_maintenance: 'EQUIPMENT_MAINTENANCE.ROUTINE',
        routine_other: 'IMPORT.FORM_ROUTINE_OTHER',
        not_routine: 'IMPORT.FORM_NOTROUTINE',
      },
      yesNoValues(),
    ),
  ].flat()
}
