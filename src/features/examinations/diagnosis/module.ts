/*
 * Adds a field kind for choosing diagnoses, with its types, its input and its text for reading.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Diagnosis } from '../healthRecord/healthRecord'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** Diagnoses by ICD-10; a single one unless `multi`. */
    diagnosisSelect: FieldType<
      Diagnosis | Diagnosis[],
      {
        entity?: object
        employee?: EntityReference | TulanRecord | null
        multi?: boolean
        isNew?: boolean
        /** Doesn't offer what the employee has had before. */
        excludeFrequent?: boolean
      }
    >
  }
}

export default defineModule({
  fieldKinds: {
    diagnosisSelect: {
      input: () => import('./DiagnosisSelect.vue'),
      // Wrapping and flattening treats one diagnosis and a list alike, one line for each. Id "J45"
      // and name "Asthma" give "J45 - Asthma"; if either is missing, the dash goes too.
      show: (diagnoses) =>
        [diagnoses]
          .flat()
          .map(({ diagnosisRef }) => [diagnosisRef?._id, diagnosisRef?.name].filter(Boolean).join(' - '))
          .join('\n'),
    },
  },
})
