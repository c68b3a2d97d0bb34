import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Definitions, FieldType } from '../fieldKinds'
import { showNumber } from '../inputs/numbers'
import { type Entry, titleOf } from '../picker/entries'
import { showReferences } from '../showReferences'

interface Diagnosis {
  diagnosisRef?: { _id?: string; name?: string }
  name?: string
}

/**
 * Kinds whose features aren't built yet: they only show what was chosen. A feature moves its kind from here
 * to the `fieldKinds` of its module.
 */
export interface DomainKinds {
  diagnosisSelect: FieldType<
    Diagnosis | Diagnosis[],
    {
      entity?: object
      employee?: EntityReference | TulanRecord | null
      multi?: boolean
      isNew?: boolean
      excludeFrequent?: boolean
    }
  >
  loinc: FieldType<Entry>
  metric: FieldType<number>
  metricSpecChooseMultiple: FieldType<Entry[]>
  companyContainerSelect: FieldType<Entry[]>
  sustainabilityCategory: FieldType<Entry[], { entity?: object }>
}

const records = { show: showReferences }
const names = {
  show: (entries: Entry | Entry[]) =>
    [entries]
      .flat()
      .map((entry) => titleOf(entry))
      .join('\n'),
}

export const domainKinds: Definitions<DomainKinds> = {
  diagnosisSelect: {
    show: (diagnoses) =>
      [diagnoses]
        .flat()
        .map(({ diagnosisRef, name }) => diagnosisRef?.name ?? name)
        .join('\n'),
  },
  loinc: names,
  metric: { show: showNumber },
  metricSpecChooseMultiple: names,
  companyContainerSelect: records,
  sustainabilityCategory: names,
}
