import type { EntityQuery, EntityReference, TulanRecord } from '@/core/records/types'
import { rendererService } from '../../renderers/rendererService'
import type { Definitions, FieldType } from '../fieldKinds'
import { showNumber } from '../inputs/numbers'
import { type Entry, titleOf } from '../picker/entries'

type Place = EntityReference | TulanRecord | null

interface Diagnosis {
  diagnosisRef?: { _id?: string; name?: string }
  name?: string
}

/**
 * Choices that belong to a feature, which gives them an input with `registerFieldKind`. Until then they
 * show what was chosen.
 */
export interface DomainKinds {
  company: FieldType<
    Entry,
    {
      /** The user's companies unless given. */
      companies?: readonly TulanRecord[]
      /** Starts with the first one. */
      autoSelect?: boolean
      /** The list is there without a click. */
      opened?: boolean
    }
  >
  department: FieldType<
    Entry,
    { company?: Place; companyRef?: Place; entity?: object; doNotRedirect?: boolean }
  >
  location: FieldType<
    Entry,
    { company?: Place; companies?: readonly Place[]; entity?: object; baseQuery?: EntityQuery }
  >
  zone: FieldType<
    Entry | Entry[],
    { company?: Place; entity?: object; doNotRedirect?: boolean; multi?: boolean; baseQuery?: EntityQuery }
  >
  tagging: FieldType<Entry[], { entity?: object }>
  customEmployeeGroupSelectAndCreate: FieldType<
    Entry[],
    { entity?: object; companies?: readonly TulanRecord[] }
  >
  diagnosisSelect: FieldType<
    Diagnosis | Diagnosis[],
    { entity?: object; employee?: Place; multi?: boolean; isNew?: boolean; excludeFrequent?: boolean }
  >
  loinc: FieldType<Entry>
  'machinery-type': FieldType<Entry>
  'machinery-select': FieldType<Entry>
  'machinery-select-multiple': FieldType<Entry[], { ownerId?: string }>
  chemical: FieldType<Entry[], { entity?: object }>
  operation: FieldType<Entry[], { entity?: object }>
  metric: FieldType<number>
  metricSpecChooseMultiple: FieldType<Entry[]>
  companyContainerSelect: FieldType<Entry[]>
  qualitativeSubject: FieldType<Entry>
  sustainabilityCategory: FieldType<Entry[], { entity?: object }>
}

const linkTo = rendererService.Renderer('ENTITY_RELATION')
const records = { show: (references: unknown) => linkTo(references, 'display') }
const names = {
  show: (entries: Entry | Entry[]) =>
    [entries]
      .flat()
      .map((entry) => titleOf(entry))
      .join('\n'),
}

export const domainKinds: Definitions<DomainKinds> = {
  company: records,
  department: records,
  location: records,
  zone: records,
  tagging: names,
  customEmployeeGroupSelectAndCreate: records,
  diagnosisSelect: {
    show: (diagnoses) =>
      [diagnoses]
        .flat()
        .map(({ diagnosisRef, name }) => diagnosisRef?.name ?? name)
        .join('\n'),
  },
  loinc: names,
  'machinery-type': names,
  'machinery-select': records,
  'machinery-select-multiple': records,
  chemical: records,
  operation: records,
  metric: { show: showNumber },
  metricSpecChooseMultiple: names,
  companyContainerSelect: records,
  qualitativeSubject: names,
  sustainabilityCategory: names,
}
