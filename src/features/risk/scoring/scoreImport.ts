import { computed, reactive, toRef, watch } from 'vue'
import { showNumber } from '@/core/i18n/numberFormat'
import { useRead } from '@/core/read/useRead'
import { managingEntityService } from '@/core/tenants/managingEntityService'
import { guessNumber } from '@/framework/fields/inputs/numbers'
import { type ExcelImportField, labelledValues } from '@/framework/imports/excelImportField'
import type { StoredSettings } from '@/framework/imports/storedSettings'
import type { CellValue } from '@/framework/imports/workbook/cells'
import { t } from '@/ui/translate'
import { consequenceTaxonomies, riskScoringType, type ScoringMethod } from './riskScoring'
import { readLegends, scalesOf } from './scales'

const recordMethods: readonly ScoringMethod[] = [
  'FINE_KINNEY',
  'MATRIX',
  'SIMPLIFIED',
  'PEAR_MATRIX_COMBINED',
]

const columnsOf: Partial<Record<ScoringMethod, string[]>> = {
  FINE_KINNEY: ['severity', 'probability', 'frequency'],
  MATRIX: ['severity', 'probability'],
  PEAR_MATRIX_COMBINED: ['severity', 'probability', 'consequenceTaxonomies'],
  SIMPLIFIED: ['simpleScore'],
}

const mapped: Record<string, Partial<ExcelImportField>> = {
  consequenceTaxonomies: {
    description: 'IMPORT.EXCEL_VALUEMAPPING_DESC',
    valueMappings: labelledValues('RISK_ASSESSMENT.CONSEQUENCE_TAXONOMY_VALUES', consequenceTaxonomies),
  },
  simpleScore: { valueMappings: labelledValues('NCR.SIMPLIFIEDRISKSCORE', ['MINOR', 'MAJOR', 'CRITICAL']) },
}

/** The columns of a method, in the order of their headings. */
const fieldsOf = (method: ScoringMethod | undefined, headings: Record<string, string>) =>
  Object.entries(headings)
    .filter(([fieldName]) => method && columnsOf[method]?.includes(fieldName))
    .map(([fieldName, name]) => ({ ...mapped[fieldName], fieldName, name }))

/** The columns of a row's score; `headings` replaces the usual ones by field name. */
export const scoreImportFields = (
  method: ScoringMethod | undefined,
  headings: Record<string, string> = {},
): ExcelImportField[] =>
  fieldsOf(method, {
    severity: 'IMPORT.FORM_SEVERITY',
    probability: 'IMPORT.FORM_PROBABILITY',
    consequenceTaxonomies: 'RISK_ASSESSMENT.CONSEQUENCE_TAXONOMY',
    frequency: 'IMPORT.FORM_FREQUENCY',
    simpleScore: 'LIST.GENERAL.SCORE',
    ...headings,
  }).map((field) => ({ ...field, disabled: false }))

/** The columns of the score that is expected once a row's action is done. */
export const scoreAfterActionImportFields = (method: ScoringMethod | undefined): ExcelImportField[] =>
  fieldsOf(method, {
    frequency: 'PREVENTIVE.FREQUENCY',
    severity: 'PREVENTIVE.SEVERITY',
    probability: 'PREVENTIVE.PROBABILITY',
    consequenceTaxonomies: `${t('RISK_ASSESSMENT.CONSEQUENCE_TAXONOMY')} — ${t('RISK.SCORE_AFTER_ACTION')}`,
    simpleScore: 'PREVENTIVE.SIMPLE_SCORE',
  }).map((field) => ({ ...field, fieldName: `${field.fieldName}OnActionTaken`, disabled: true }))

interface ImportMethodOptions {
  /** Those that the import can read; all but Kestra unless given. */
  supported?: readonly ScoringMethod[]
  /** Takes the first method on offer, where others wait for the user. */
  choosesFirst?: boolean
}

/**
 * Keeps the `riskScoringMethod` of an import's reactive settings among the methods allowed for a record class.
 *
 * @example
 * const scoring = useImportMethod(nearMissClass, settings)
 * useImport({
 *   settings,
 *   fields: () => [...own, ...scoreImportFields(scoring.method)],
 *   onSettings: scoring.takeStored,
 * })
 * // <template v-if="scoring.isOffered" #settings><import-method-field :scoring /></template>
 */
export function useImportMethod(
  recordClass: string,
  settings: { riskScoringMethod?: string | null },
  { supported = recordMethods, choosesFirst }: ImportMethodOptions = {},
) {
  const offered = useRead(async () => {
    const allowed = await managingEntityService.getApplicableRiskScoringMethods({ _class: recordClass })
    return allowed.flatMap((id) => supported.filter((one) => one === id))
  })
  const method = computed(() => offered.data?.find((id) => id === settings.riskScoringMethod))
  const legends = useRead(() => method.value, readLegends)
  let chosenForUser = settings.riskScoringMethod ?? null

  // Remembered settings may bring a method after the list has arrived.
  watch([() => offered.data, () => settings.riskScoringMethod], ([methods]) => {
    if (methods && !method.value)
      settings.riskScoringMethod = chosenForUser = (choosesFirst && methods[0]) || null
  })

  return reactive({
    /** Of the allowed ones. */
    read: offered,
    /** The chosen one, once it is known to be allowed. */
    method,
    isOffered: computed(() => !!offered.data?.length || (offered.hasFailed && !offered.isRefused)),
    choices: computed(() => (offered.data ?? []).map((value) => ({ value, name: riskScoringType(value) }))),
    chosen: toRef(settings, 'riskScoringMethod'),
    /** There is always one; otherwise the chosen one can be let go of. */
    isRequired: choosesFirst,
    /** For a cell with a number that the method's scale doesn't reach. */
    faultOf({ fieldName }: ExcelImportField, value: CellValue): string | undefined {
      const input = fieldName.replace('OnActionTaken', '')
      const scale = method.value && scalesOf(method.value, legends.data).find((one) => one.input === input)
      const number = guessNumber(String(value))
      if (!scale || number === undefined) return undefined
      const steps = scale.steps.map((step) => step.value)
      const [from, to] = [Math.min(...steps), Math.max(...steps)]
      if (number >= from && number <= to) return undefined
      return t('EXCEL_IMPORT.OFF_SCALE', { from: showNumber(from), to: showNumber(to) })
    },
    /** Goes on with the method of the last import, unless the user was quicker. */
    takeStored({ record: { riskScoringMethod } }: StoredSettings): void {
      if (riskScoringMethod && (settings.riskScoringMethod ?? null) === chosenForUser)
        settings.riskScoringMethod = String(riskScoringMethod)
    },
  })
}

export type ImportMethod = ReturnType<typeof useImportMethod>
