/*
 * Runs the form's life cycle inside an empty component and inspects what it would send. The test
 * server echoes each request body with an id, so a test can read the prefilled, prepared and
 * converted action from the last request. Signing in comes before opening, because a new action
 * takes its defaults from the current user during setup.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import { companyService } from '@/core/companies/companyService'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { registerModules } from '@/framework/declaration/registerModules'
import { openRecord } from '@/framework/records/recordDialog'
import preventive from './module'
import type { Preventive } from './preventive'
import { planPreventive } from './preventiveService'
import { type PreventiveFormProps, usePreventiveForm } from './usePreventiveForm'

// Only `openRecord` is replaced, so the props that a dialog would receive can be read from its
// call.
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
// `void` discards the result, since vitest would treat a function returned from `beforeAll` as its
// teardown.
beforeAll(() => void registerModules({ preventive }))
vi.spyOn(companyService, 'getCompany').mockResolvedValue(company as never)

/**
 * Overrides the module check so that at most EMPLOYEE is enabled; the process module is therefore
 * off in all these tests.
 */
function signIn(hasEmployees = true): void {
  page.user = new SessionUser({ _id: 'me', name: 'Emre', account: { _id: 'me' } })
  page.user.isModuleEnabled = (id) => id === 'EMPLOYEE' && hasEmployees
}

/**
 * The composable registers watchers, so it is called in a component's `setup`, and unmounting
 * after each test stops them.
 */
async function open(props: PreventiveFormProps) {
  let form!: ReturnType<typeof usePreventiveForm>
  const view = mount({
    setup() {
      form = usePreventiveForm(props, { onSaved() {}, onCancel() {} })
      return () => h('div')
    },
  })
  // Lets the company and the behaviours arrive before anything is sent.
  await flushPromises()
  async function send(): Promise<Record<string, unknown>> {
    // Calls the form's own save step directly, leaving out what the screen does around it.
    await form.screen.performActualSave(true)
    return server.seen.at(-1)!.body as Record<string, unknown>
  }
  return { view, send }
}

// Without employees the user becomes supervisor, and also assignee if none was given. With
// employees both are left as they were.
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
    // `Object` turns a missing supervisor into an empty object, so its id reads as undefined
    // instead of throwing.
    expect(Object(supervisingUserRef)._id).toBe(supervisor)
  },
)

test('an action planned in a dialog belongs to its company, and leaves its state to the server', async () => {
  signIn()
  await planPreventive({ name: 'Fit a guard', companyRef: { _id: company._id } })
  // The form gets exactly the props that planning handed to the dialog, which joins both halves of
  // the path.
  const { send } = await open(vi.mocked(openRecord).mock.lastCall![0].props as PreventiveFormProps)
  const sent = await send()
  expect(sent).toMatchObject({ name: 'Fit a guard', ownerId: 'tenant', createdByRef: { _id: 'me' } })
  // Looks at the keys, because the point is that the field isn't sent at all.
  expect(Object.keys(sent)).not.toContain('state')
  expect(Object.keys(sent)).not.toContain('includeInActivityReport')
})

test("the action follows the host's department until it gets one of its own", async () => {
  signIn()
  const action: Preventive = {}
  // Reactive, so that the later assignments trigger the form's watcher. The form writes through to
  // `action`, which is why the expectations can read it.
  const props: PreventiveFormProps = reactive({
    preventive: action,
    isNew: true,
    attachedDepartmentRef: { _id: 'd1' },
  })
  await open(props)
  expect(action.departmentRef).toEqual({ _id: 'd1' })
  props.attachedDepartmentRef = null
  await nextTick()
  expect(action.departmentRef).toBeUndefined()
  props.attachedDepartmentRef = { _id: 'd2' }
  await nextTick()
  expect(action.departmentRef).toEqual({ _id: 'd2' })
  // The department now differs from d2, the last one the host gave, so d3 must not replace it.
  props.preventive!.departmentRef = { _id: 'own' }
  props.attachedDepartmentRef = { _id: 'd3' }
  await nextTick()
  expect(action.departmentRef).toEqual({ _id: 'own' })
})
