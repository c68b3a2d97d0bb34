import { reactive } from 'vue'
import { referenceService } from '@/core/records/referenceService'
import { put } from '@/core/records/requests'
import type { ReferenceItem } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import { openForm, t } from '@/framework/recordScreen'

/**
 * The ministry wants to know what the employee does. True when that is known, if need be because the user has
 * just said and stored it.
 */
export async function completeDuty(employee: Employee): Promise<boolean> {
  if (employee.occupationCode?._id) return true
  const { occupation } = employee
  // Suggestions only: the list of all codes is there in any case.
  const similar = occupation
    ? await referenceService.findSimilarOccupationCodes(occupation).catch(() => [])
    : []
  const { default: body } = await import('./DutyFields.vue')
  const chosen = reactive<{ occupationCode?: ReferenceItem }>({})
  return openForm({
    title: t('DIRECTIVE.EMPLOYEE.EMPTY_OCCUPATION.TITLE'),
    body,
    props: { chosen, similar },
    saveLabel: t('ACTIONS.SAVE'),
    async onSave() {
      const { occupationCode } = chosen
      await put(['employee/update-duty', employee._id], { data: { ...occupationCode } })
      employee.occupationCode = occupationCode
    },
  })
}
