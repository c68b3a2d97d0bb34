import { computed, inject, watch } from 'vue'
import { type EntityDetail } from '@/framework/records/entityDetail'
import { approvalService } from '@/framework/records/lifeCycle/unsavedWork'
import { recordDialogKey } from '@/framework/records/recordDialog'
import { entityService, t, useRead } from '@/framework/recordScreen'
import { ask } from '@/ui/dialogs/dialogs'
import { usePause } from '@/ui/dialogs/pause'
import { isProhibited } from '../prohibition/prohibition'
import type { SubcontractorEmployee } from './subcontractorEmployee'

const digits = 11

/** What is said of the person who has the number already. */
export function messageAbout({
  name,
  archived,
  state,
}: SubcontractorEmployee): [key: string, params: object] {
  if (isProhibited({ state })) return ['SUBCONTRACTOR_EMPLOYEE.PROHIBITED_EMPLOYEE', { employeeName: name }]
  const key = archived ? 'ARCHIVED_EMPLOYEE_MESSAGE' : 'DUPLICATE_EMPLOYEE_WARNING_MESSAGE'
  return [`BOOTBOX.EMPLOYEE.${key}`, { employee: name }]
}

/**
 * Looks for a national identity number among the people of all firms as soon as it is typed. The user then
 * goes on with the person who has it, or gives the number up.
 */
export function useIdentityCheck(
  screen: EntityDetail<SubcontractorEmployee>,
  hasIdentityNumber: () => boolean,
) {
  const { record } = screen
  const atPause = usePause()
  const dialog = inject(recordDialogKey, undefined)
  let ownNumber = record.uniqueName
  watch(
    () => screen.beingEdited,
    () => (ownNumber = record.uniqueName),
  )

  const namesakes = useRead(
    () => {
      const { uniqueName } = record
      const isNew = screen.beingEdited && hasIdentityNumber() && uniqueName !== ownNumber
      return isNew && uniqueName?.length === digits && uniqueName
    },
    (number) =>
      entityService.queryList<SubcontractorEmployee>('subcontractor-employee', {
        uniqueNames: [number],
        includeArchiveds: true,
      }),
  )

  // What was read for another number has gone from `data` before the field shows that number.
  const findNamesake = () => namesakes.data?.find(({ _id, uniqueName }) => uniqueName && _id !== record._id)

  const textAbout = (person: SubcontractorEmployee) => {
    const [key, params] = messageAbout(person)
    return t(key, { ...params })
  }
  /** Until the user has answered. */
  const problem = computed(() => {
    const namesake = findNamesake()
    return namesake && textAbout(namesake)
  })

  async function tellOf(person: SubcontractorEmployee): Promise<void> {
    const opens = await ask({
      when: atPause(() => findNamesake() === person),
      title: t('BOOTBOX.EMPLOYEE.DUPLICATE_NATIONAL_ID'),
      message: textAbout(person),
      buttons: [
        { label: t('BOOTBOX.ACTIONS.CANCEL'), value: false, style: 'danger', destructive: false },
        { label: t('BOOTBOX.ACTIONS.GO_TO_EMPLOYEE_PAGE'), value: true, style: 'success' },
      ],
      dismissible: false,
    })
    if (opens === undefined) return
    if (!opens) return void (record.uniqueName = undefined)
    dialog?.close()
    const { _id: employeeId, subcontractorRef } = person
    await approvalService.askApprovalBeforeRedirect(
      'subcontractor.employee',
      { subcontractorId: subcontractorRef?._id, employeeId },
      false,
    )
  }
  watch(findNamesake, (person) => person && void tellOf(person))
  return { namesakes, problem }
}
