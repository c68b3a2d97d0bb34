/*
 * Reads, stores and deletes the drug templates that are offered for diagnoses. Reading joins two
 * sources: shared templates asked for by diagnosis, and stored records narrowed to the current
 * user and one class. Each request has its own fallback, so a failure of one still leaves the
 * templates of the other.
 */
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { otherwise, post } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import type { Diagnosis } from '@/features/examinations'
import type { PrescriptionItem } from '../prescription'

export const templateClass = 'com.halvestor.tulan.model.template.prescription.CustomPrescriptionTemplate'

/** Drugs that are often prescribed for some diagnoses. */
export interface CustomPrescriptionTemplate extends TulanRecord {
  items?: PrescriptionItem[]
  diagnosis?: Diagnosis[]
}

const address = 'user-saved-info-template'

export const prescriptionTemplateService = {
  /** The user's own first, then those that the server offers to everybody. What can't be read is left out. */
  async queryTemplates(diagnosisIds: string[]): Promise<CustomPrescriptionTemplate[]> {
    // This stands outside both fallbacks: when it rejects, the whole query rejects and neither
    // request is made.
    const { _id } = await knownUser()
    const shared = await post<CustomPrescriptionTemplate[] | null>('reference/prescription-templates', {
      data: { diagnosisIds },
    }).catch(otherwise(null))
    const own = await entityService
      .queryList<CustomPrescriptionTemplate>(address, {
        diagnosisIds,
        createdByActorIds: [_id],
        classes: [templateClass],
      })
      .catch(otherwise([]))
    return [...own, ...(shared ?? [])]
  },

  // The template is spread last, so a _class that it brings along wins over the default.
  create: (template: CustomPrescriptionTemplate) =>
    entityService.create(address, { _class: templateClass, ...template }),
  remove: (template: CustomPrescriptionTemplate) => entityService.deleteEntity(address, template),
}
