/*
 * Mounts the form on an employee who is already stored, with a test server that refuses the
 * sensitive record until `isDown` is cleared. The same form is saved twice, and the paths of the
 * writes show which of its two records went out each time. Between the saves the test also checks
 * that the record given in the props has not taken over a value that the server refused.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { type SeenRequest, testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { lists } from '@/core/records/storableLists'
import { SessionUser } from '@/core/session/sessionUser'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { Employee, SensitiveEmployeeData } from '../employee'
import EmployeeForm from './EmployeeForm.vue'

// Asset files answer with an empty object, so what the form shows here cannot depend on their
// content.
vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

test('a second try sends only what the first one could not store', async () => {
  let isDown = true
  // Writes are answered with their own body, as if stored unchanged. While `isDown` holds, only
  // the sensitive record fails, which leaves the save half done.
  const server = testServer(({ method, path, body }) => {
    if (method === 'GET') return { body: [] }
    return isDown && path === 'tulan/sensitive-info' ? { status: 500, body: {} } : { body }
  })
  const rights = ['SENSITIVEINFO_EMPLOYEE_UNIQUEID', 'UI_GENERAL_MODIFY', 'EMPLOYEE_MODIFY_CREATEDBY_SELF']
  const permissionsMap = Object.fromEntries(rights.map((right) => [right, true]))
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap } })
  lists.employeeprops = { pregnant: { _id: 'pregnant', name: 'Pregnant' } }
  const employee = reactive<Employee>({
    _id: 'e1',
    givenName: 'Ela',
    surname: 'Su',
    uniqueName: '10000000146',
  })
  const sensitiveEmployeeData = reactive<SensitiveEmployeeData>({ _id: 's1' })
  const view = mount(EmployeeForm, {
    props: { employee, sensitiveEmployeeData, uniqueIdReadOnly: true, beingEdited: true },
    global: { plugins: [vuetify, texts] },
  })
  await flushPromises()
  expect(view.text()).toContain('10000000146')
  expect(view.find('input[name=uniqueName]').exists()).toBe(false)

  async function save(): Promise<string[]> {
    // Emptied in place because the server keeps writing to this same array; each call then returns
    // only the writes of its own click.
    server.seen.length = 0
    await view.get('[data-save-button]').trigger('click')
    await flushPromises()
    // Parts of the form load late, and read then.
    const isRead = ({ method, path }: SeenRequest) => method === 'GET' || path.endsWith('/query')
    return server.seen.filter((request) => !isRead(request)).map(({ path }) => path)
  }
  await view.get('input[type=checkbox]').setValue(true)
  // `toEqual` compares the order too: the employee goes out first, and the failure that follows
  // does not undo it.
  expect(await save()).toEqual(['tulan/employee', 'tulan/sensitive-info'])
  // This user may not see the blood type, and must not empty it.
  const sent = server.seen.find(({ method, path }) => method === 'PUT' && path === 'tulan/employee')
  expect(Object.keys(sent!.body as object)).toContain('uniqueName')
  expect(Object.keys(sent!.body as object)).not.toContain('bloodType')
  expect(sensitiveEmployeeData.properties).toBeUndefined()
  isDown = false
  // The employee was stored by the first click, so sending it again here would mean that the form
  // had lost track of what is saved.
  expect(await save()).toEqual(['tulan/sensitive-info'])
  await vi.waitFor(() => expect(sensitiveEmployeeData.properties).toEqual({ pregnant: true }))
})
