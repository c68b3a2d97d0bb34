import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { lists } from '@/core/records/storableLists'
import { SessionUser } from '@/core/session/sessionUser'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { useEntityDetail } from '@/framework/records/useEntityDetail'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { Employee, SensitiveEmployeeData } from '../employee'
import EmployeeForm from './EmployeeForm.vue'

vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

test('the record around the form saves the employee first, and stops when that fails', async () => {
  let isDown = true
  const server = testServer(({ method, path, body }) => {
    if (method === 'GET') return { body: [] }
    return isDown && path === 'tulan/sensitive-info' ? { status: 500, body: {} } : { body }
  })
  const permissionsMap = { SENSITIVEINFO_EMPLOYEE_UNIQUEID: true }
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap } })
  lists.employeeprops = { pregnant: { _id: 'pregnant', name: 'Pregnant' } }
  const employee = reactive<Employee>({
    _id: 'e1',
    givenName: 'Ela',
    surname: 'Su',
    uniqueName: '10000000146',
  })
  const sensitiveEmployeeData = reactive<SensitiveEmployeeData>({ _id: 's1' })
  const examination = {}

  let host!: EntityDetail
  const Host = defineComponent(() => {
    host = useEntityDetail({ address: 'examination', record: () => examination })
    const flags = { uniqueIdReadOnly: true, doNotTriggerSaveAutomatically: true }
    return () => h(EmployeeForm, { employee, sensitiveEmployeeData, ...flags })
  })
  const view = mount(Host, { global: { plugins: [vuetify, texts] } })
  await flushPromises()
  expect(view.text()).toContain('10000000146')
  expect(view.find('input[name=uniqueName]').exists()).toBe(false)
  const written = () => server.seen.filter(({ method }) => method !== 'GET').map(({ path }) => path)

  // Nothing of the employee's own record changes.
  await view.get('input[type=checkbox]').setValue(true)
  await expect(host.save()).rejects.toThrow()
  expect(written()).not.toContain('tulan/examination')
  expect(sensitiveEmployeeData.properties).toBeUndefined()

  isDown = false
  await host.save()
  expect(written()).toEqual([
    'tulan/employee',
    'tulan/sensitive-info',
    'tulan/sensitive-info',
    'tulan/examination',
  ])
  expect(sensitiveEmployeeData.properties).toEqual({ pregnant: true })
})
