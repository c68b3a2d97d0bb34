import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { companyService } from '@/core/companies/companyService'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { registerModules } from '@/framework/declaration/registerModules'
import { openRecord } from '@/framework/records/recordDialog'
import { events } from '@/ui/events'
import preventive from './module'
import { planPreventive } from './preventiveService'
import { type PreventiveFormProps, usePreventiveForm } from './usePreventiveForm'

vi.mock('@/framework/records/recordDialog', async (original) => ({
  ...(await original()),
  openRecord: vi.fn(),
}))
vi.mock('./PreventivePage.vue', () => ({
  default: { props: ['preventive', 'isNew', 'company', 'companyRef'] },
}))
enableAutoUnmount(afterEach)

const company = { _id: 'c'.repeat(24), name: 'Foundry', ownerId: 'tenant' }
const server = testServer(({ body }) => ({ body: { ...(body as object), _id: 'saved' } }))
beforeAll(() => void registerModules({ preventive }))
vi.spyOn(companyService, 'getCompany').mockResolvedValue(company as never)

function signIn(hasEmployees = true): void {
  page.user = new SessionUser({ _id: 'me', name: 'Emre', account: { _id: 'me' } })
  page.user.isModuleEnabled = (id) => id === 'EMPLOYEE' && hasEmployees
}

async function open(props: PreventiveFormProps) {
  let form!: ReturnType<typeof usePreventiveForm>
  const view = mount({
    setup() {
      form = usePreventiveForm(props, { onSaved() {}, onCancel() {} })
      return () => h('div')
    },
  })
  await flushPromises()
  async function send(): Promise<Record<string, unknown>> {
    await form.screen.performActualSave(true)
    return server.seen.at(-1)!.body as Record<string, unknown>
  }
  return { view, send }
}

test.each([
  [true, ['given'], ['given'], undefined],
  [true, [], [], undefined],
  [false, ['given'], ['given'], 'me'],
  [false, [], ['me'], 'me'],
])(
  'with employees: %s, prefilled assignees %j are sent as %j',
  async (hasEmployees, given, sent, supervisor) => {
    signIn(hasEmployees)
    const { send } = await open({ isNew: true, preventive: { assigneeRefs: given.map((_id) => ({ _id })) } })
    const { assigneeRefs, supervisingUserRef } = await send()
    expect(assigneeRefs).toMatchObject(sent.map((_id) => ({ _id })))
    expect(Object(supervisingUserRef)._id).toBe(supervisor)
  },
)

test('an action planned in a dialog belongs to its company, and leaves its state to the server', async () => {
  signIn()
  await planPreventive({ name: 'Fit a guard', companyRef: { _id: company._id } })
  const { send } = await open(vi.mocked(openRecord).mock.lastCall![0].props as PreventiveFormProps)
  const sent = await send()
  expect(sent).toMatchObject({ name: 'Fit a guard', ownerId: 'tenant', createdByRef: { _id: 'me' } })
  expect(Object.keys(sent)).not.toContain('state')
  expect(Object.keys(sent)).not.toContain('includeInActivityReport')
})

test("the action follows the page's department only while its form is open", async () => {
  signIn()
  const action = {}
  const { view } = await open({ preventive: action, attachedDepartmentRef: { _id: 'd1' } })
  expect(action).toMatchObject({ departmentRef: { _id: 'd1' } })
  events.emit('DEPARTMENT_CHANGED', { departmentRef: { _id: 'd2' } })
  view.unmount()
  events.emit('DEPARTMENT_CHANGED', { departmentRef: { _id: 'd3' } })
  expect(action).toMatchObject({ departmentRef: { _id: 'd2' } })
})
