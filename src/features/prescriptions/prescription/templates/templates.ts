/*
 * Offers stored drug templates for the diagnoses of a prescription, and stores the drugs of a
 * prescription as a new one. The function from useTemplates queries by diagnosis, lets the user
 * choose and merges the choice into the record. Both directions pass through withDrugs, so copied
 * lines lose their stock entry and what concerns one person's routine medication.
 */
import { reactive } from 'vue'
import { latest } from '@/core/latest'
import type { Diagnosis } from '@/features/examinations'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { openForm, page, t } from '@/framework/recordScreen'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { openDialog } from '@/ui/dialogs/dialogs'
import { usePause } from '@/ui/dialogs/pause'
import { diagnosisIds, type Prescription, withDrugs } from '../prescription'
import { type CustomPrescriptionTemplate, prescriptionTemplateService } from './prescriptionTemplateService'

/** Offers the templates of some diagnoses, if there are any, and adds the drugs of the chosen one. */
export function useTemplates(screen: EntityDetail<Prescription>) {
  const find = latest(prescriptionTemplateService.queryTemplates)
  const atPause = usePause()
  let asked: readonly Diagnosis[] | undefined

  return async (diagnoses: readonly Diagnosis[] | undefined): Promise<void> => {
    // Set before the early return, so that clearing the diagnoses also outdates an offer that is
    // still waiting.
    asked = diagnoses
    const ids = diagnosisIds(diagnoses)
    if (!ids.length || !page.user!.hasPermission('USER_SAVED_INFO_TEMPLATE_LIST')) return
    const templates = await find(ids)
    if (!templates?.length) return
    const { default: TemplateChooser } = await import('./TemplateChooser.vue')
    // The condition compares arrays by identity: a later call with a new array makes it false,
    // even when the diagnoses are equal.
    const chosen = await openDialog<CustomPrescriptionTemplate>(
      TemplateChooser,
      { templates },
      { when: atPause(() => asked === diagnoses && screen.beingEdited && !screen.isLoading) },
    )
    // The items are read after the choice, so lines added meanwhile count. With A and B in the
    // record and B and C in the template, the result is A, B, C, and B keeps the record's own
    // dosage.
    if (chosen) screen.record.items = withDrugs(screen.record.items ?? [], chosen.items ?? [])
  }
}

export const maySaveTemplate = (): boolean => page.user!.hasPermission('USER_SAVED_INFO_TEMPLATE_CREATE')

/** Asks for a name and keeps the drugs for the diagnoses that they were written for. */
export async function saveAsTemplate({
  items = [],
  prescriptionDiagnosis = [],
}: Prescription): Promise<void> {
  const { default: body } = await import('./TemplateFields.vue')
  const template = reactive<{ name?: string; tenant?: { _id: string } }>({})
  await openForm({
    title: t('HSE_PRESCRIPTION.DIAGNOSIS.CREATING_TEMPLATE'),
    body,
    props: { template },
    saveLabel: t('ACTIONS.SAVE'),
    async onSave() {
      const { name, tenant } = template
      // Starting from no lines, withDrugs copies all the items, repeated drugs included. An
      // ownerId is sent only when a tenant was chosen.
      await prescriptionTemplateService.create({
        items: withDrugs([], items),
        diagnosis: copyOf(prescriptionDiagnosis),
        name,
        ...(tenant && { ownerId: tenant._id }),
      })
    },
  })
}
