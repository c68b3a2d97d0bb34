import { computed, reactive } from 'vue'
import { useRead } from '@/core/read/useRead'
import { NoRecord, post } from '@/core/records/requests'
import type { EntityReference, QueryAnswer, TulanRecord } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import { byName } from '@/framework/lists/byName'
import { reload } from '@/framework/router/router'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { Department } from './department'
import EmployeeChoice from './EmployeeChoice.vue'

export interface Employee extends TulanRecord {
  departmentRef?: EntityReference
}

/**
 * Who works in a department. Without the company's employees there is nothing to choose from, and so
 * nothing is saved that would empty the department.
 */
export function useDepartmentEmployees(department: () => Department) {
  const mayRead = !!viewer()?.hasPermissions({ anyOf: ['EMPLOYEE_LIST', 'EMPLOYEE_READ'] })
  const all = useRead(
    () => mayRead && department()._id,
    async () => {
      const answer = await post<QueryAnswer<Employee> | null>('employee/query', {
        data: {
          notPaged: true,
          companyIds: [department().companyRef?._id],
          fields: ['departmentRef', 'name', 'internalUniqueName'],
        },
        showError: false,
      })
      if (!answer) throw new NoRecord(true)
      return byName(answer.list ?? [])
    },
  )
  const selected = computed(() =>
    all.data?.filter(({ departmentRef }) => departmentRef?._id === department()._id),
  )

  return reactive({
    mayRead,
    selected,
    all,
    /** Asks who works in the department from now on. */
    async choose(): Promise<void> {
      // All of them are sent, so those whom a colleague has added since must be among them.
      await all.reload()
      if (!all.data) return
      const choice = reactive({ employees: selected.value })
      const isSaved = await openForm({
        title: t('EMPLOYEE_SELECTION'),
        body: EmployeeChoice,
        props: { choice, all: all.data },
        size: 'large',
        saveLabel: t('ACTIONS.SAVE'),
        async onSave() {
          const ids = choice.employees?.map(({ _id }) => _id)
          await post(['employee/department', department()._id], { data: ids })
        },
      })
      if (isSaved) await reload()
    },
  })
}
