/*
 * Asks the user for another firm, posts the employee with a reference to it, and then opens the
 * employee's page there. The object `choice` joins the steps: the form gets it as a prop, `onSave`
 * reads the firm from it, and so does the code after the dialog.
 */
import { reactive } from 'vue'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { post } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { byName } from '@/framework/lists/byName'
import { go } from '@/framework/router/router'
import { openForm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { type Subcontractor, subcontractorClass } from '../subcontractor/subcontractor'
import type { SubcontractorEmployee } from './subcontractorEmployee'
import TransferForm from './TransferForm.vue'

/** Moves somebody to another firm that the user chooses, and shows them there. */
export async function transferEmployee(employee: SubcontractorEmployee): Promise<void> {
  const firms = await entityService.queryList<Subcontractor>('subcontractor', {
    excludedProhibitionStates: ['PROHIBITED'],
  })
  // Begins without a firm; `choice.firm!` further down relies on one being there by the time of
  // saving.
  const choice = reactive<{ firm?: TulanRecord }>({})
  const isMoved = await openForm({
    title: t('PAGE_HEADER.EMPLOYEE_TRANSFER.TITLE'),
    body: TransferForm,
    props: { choice, firms: byName(firms.filter(({ _id }) => _id !== employee.subcontractorRef?._id)) },
    saveLabel: t('ACTIONS.TRANSFER'),
    async onSave() {
      const subcontractorRef = createReference(choice.firm!, subcontractorClass)
      const moved = await post<unknown[] | null>('subcontractor-employee/transfer-employees', {
        data: [{ ...employee, subcontractorRef }],
      })
      // The request takes a list and answers with one. Null or an empty list means that nobody was
      // moved, so the user is told and the answer is false.
      if (moved?.length) return true
      myalert('pop-error', t('SUBCONTRACTOR_EMPLOYEE.NOT_TRANSFERRED'))
      return false
    },
  })
  if (!isMoved) return
  const { _id: subcontractorId, name: contractorName } = choice.firm!
  myalert(
    'pop-info',
    t('SUBCONTRACTOR_EMPLOYEE.ALERT_TRANSFERRED', { employeeName: employee.name, contractorName }),
  )
  // The address of an employee's page contains the firm's id, so the page must be opened anew
  // under the new firm. `replace` keeps the address with the former firm out of the history.
  await go('subcontractor.employee', { subcontractorId, employeeId: employee._id }, { replace: true })
}
