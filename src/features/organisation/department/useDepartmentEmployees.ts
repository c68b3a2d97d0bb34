import { computed, reactive, shallowRef, watch } from 'vue'
import { post } from '@/core/records/requests'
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
  const all = shallowRef<Employee[]>()
  const hasFailed = shallowRef(false)
  const selected = computed(() =>
    all.value?.filter(({ departmentRef }) => departmentRef?._id === department()._id),
  )

  async function load(): Promise<void> {
    const { companyRef } = department()
    hasFailed.value = false
    const answer = await post<QueryAnswer<Employee> | null>('employee/query', {
      data: {
        notPaged: true,
        companyIds: [companyRef?._id],
        fields: ['departmentRef', 'name', 'internalUniqueName'],
      },
      showError: false,
    }).catch(() => null)
    all.value = answer ? byName(answer.list) : undefined
    hasFailed.value = !answer
  }

  const mayRead = !!viewer()?.hasPermissions('EMPLOYEE_LIST || EMPLOYEE_READ')
  watch(
    () => department()._id,
    (id) => id && mayRead && load(),
    { immediate: true },
  )

  return reactive({
    mayRead,
    selected,
    hasFailed,
    load,
    /** Asks who works in the department from now on. */
    async choose(): Promise<void> {
      if (!all.value) await load()
      if (!all.value) return
      const choice = reactive({ employees: selected.value })
      const isSaved = await openForm({
        title: t('EMPLOYEE_SELECTION'),
        body: EmployeeChoice,
        props: { choice, all: all.value },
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
