/*
 * Tests the dialogs of new and stored records from their openers down to a fake server. The mocked
 * `openDialog` mounts the dialog that it is given and resolves with what that closes with. The
 * screen of the modules is a stub that publishes its detail, its dialog layer and its props in
 * `screen`, `layer` and `given`, which the screen mounted last overwrites. A test typically opens
 * a dialog, waits for `shown()` and then acts through these variables. Modules are registered
 * once, while the cache, the mocks' calls and the user are renewed before each test.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, inject } from 'vue'
import type { RecordClass } from '@/catalog'
import type { Company } from '@/core/companies/company'
import { pageContext } from '@/core/context'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { SessionUser } from '@/core/session/sessionUser'
import { ManagingEntity } from '@/core/tenants/managingEntity'
import { sharedConstants } from '@/core/sharedConstants'
import { type DialogLayer, dialogLayerKey } from '@/ui/dialogs/dialogLayer'
import { openDialog } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { defineModule } from '../declaration/defineModule'
import { registerModules } from '../declaration/registerModules'
import { openRecordDialog, openStoredRecordDialog } from '../fields/picker/recordForms'
import type { EntityDetail } from '../records/entityDetail'
import '../records/RecordDialog.vue'
import { useEntityDetail } from '../records/useEntityDetail'

// Vitest hoists these mocks above the imports, so the code under test gets them from the start.
vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))
// With `spy` the real function still runs, and its calls are recorded.
vi.mock('@/ui/messages/myalert', { spy: true })
// `confirm` agrees at once, so that no test has to answer a question put through it.
vi.mock('@/ui/dialogs/dialogs', () => ({ openDialog: vi.fn(), confirm: async () => true, openDialogs: [] }))
vi.mock('@/ui/dialogs/ModalDialog.vue', () => ({ default: { template: '<div><slot /></div>' } }))
vi.mock('./OwnerQuestion.vue', () => ({ default: {} }))
vi.spyOn(console, 'error').mockImplementation(() => {})

sharedConstants.setConstants('tr', 'tr-TR')

let screen: EntityDetail
let layer: DialogLayer | null
let given: Record<string, unknown>

const vital = 'com.halvestor.tulan.model.health.medicalinfo.HealthVital'
const course = 'com.halvestor.tulan.model.lms.spec.LmsCourse'
const maintenance = 'com.halvestor.tulan.model.machinery.EquipmentMaintenance'

function moduleUnder(stateParent: string, name: string, type: RecordClass) {
  // A dialog hands over resolved values only for declared props, so the names of the record and of
  // its parent have to be among these. `hint` has no resolve and comes from the caller alone.
  const record = defineComponent({
    props: [name, stateParent, 'isNew', 'beingEdited', 'hint'],
    setup(props) {
      given = props
      layer = inject(dialogLayerKey, null)
      // `module` is assigned further down, which works because setup runs when the screen is
      // mounted. The record is read through a function, as its prop has a name known only at run
      // time.
      screen = useEntityDetail({ module, props, record: () => Reflect.get(props, name) })
      return () => h('p')
    },
  })
  const module: object = defineModule({
    definition: {
      moduleName: name,
      primaryEntity: { class: type, stateParent },
      ui: { overrides: { isCompanyRelated: type !== course, isSingleCompanyRelated: type !== course } },
    },
    pages: { record },
  })
  return module
}
// The maintenance module refers to the parent `machinery`, which the entry after it declares. The
// parent `employee` needs no declaration here, being registered beforehand.
registerModules({
  maintenance: moduleUnder('machinery', 'equipmentMaintenance', maintenance),
  machinery: { parents: { machinery: { address: 'machinery', field: 'machineryRef', type: 'MACHINERY' } } },
  vital: moduleUnder('employee', 'healthVital', vital),
  course: moduleUnder('managing-entity', 'lmsCourse', course),
})

const companyRef = { _id: 'c1', name: 'Mill' }
const records: Record<string, object> = {
  'company/c1': { ...companyRef, ownerId: 't1' },
  'employee/e1': { _id: 'e1', name: 'Ayşe', companyRef },
  'machinery/m1': { _id: 'm1', name: 'Press', companyRef },
  'health-vital/v1': { _id: 'v1', name: 'Pulse 70', createdByRef: { _id: 'me' } },
}
testServer(({ method, path, body }) => {
  if (method === 'DELETE') return { body: { removed: true } }
  // A known path gives its record, such as `tulan/company/c1` the entry `company/c1`. Another path
  // that ends in `vital` echoes the body, so a save answers with what was sent. Anything else gets
  // an empty list.
  return { body: records[path.replace('tulan/', '')] ?? (path.endsWith('vital') ? body : []) }
})

beforeEach(() => {
  // Records from an earlier test would otherwise still be served from the cache, with the changes
  // made to them there.
  clearCache()
  vi.clearAllMocks()
  const permissionsMap = { UI_GENERAL_MODIFY: true }
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap } })
  const provide = { [dialogLayerKey as symbol]: { open: true } }
  // The promise is settled by the dialog's `close` event, whose argument becomes the result, as
  // `onClose` is the resolve function itself.
  vi.mocked(openDialog).mockImplementation(
    (dialog, props) =>
      new Promise((onClose) => mount(dialog, { props: { ...props, onClose } as never, global: { provide } })),
  )
})

/**
 * Works for the first dialog of a test, as calls are cleared before each one. For a second dialog
 * the first wait would pass at once, so such a test has to wait for something else.
 */
async function shown(): Promise<void> {
  await vi.waitFor(() => expect(openDialog).toHaveBeenCalled())
  await flushPromises()
}

test.each([
  ['employee', vital, { employeeRef: { _id: 'e1' } }],
  ['machinery', maintenance, { machineryRef: { _id: 'm1' } }],
])(
  'a new record gets its %s, the company of that, and the props of the caller',
  async (parent, type, defaults) => {
    // Not awaited, because the promise stays pending while the dialog is open.
    void openRecordDialog(type, defaults, { props: { hint: 'Before work' } })
    await shown()
    // The caller names just the parent. Its `companyRef` leads to company `c1`, and the `ownerId`
    // of that company is `t1`.
    expect(screen.record).toMatchObject({ ...defaults, companyRef, ownerId: 't1' })
    expect(given).toMatchObject({ hint: 'Before work', [parent]: { companyRef } })
  },
)

test('a record of a whole tenant is made for that of the page, or for the one that the user names', async () => {
  // With a single tenant the user would not be asked, so there have to be several.
  const tenants = ['t1', 't2', 't3'].map((_id) => new ManagingEntity({ _id }))
  page.user!.managingEntities = tenants
  pageContext.company = { _id: 'c2', ownerId: 't2' } as Company
  void openRecordDialog(course)
  await shown()
  expect(screen.record.ownerId).toBe('t2')

  delete pageContext.company
  // Answers the question for the tenant once; the next call, for the record itself, mounts the
  // dialog again.
  vi.mocked(openDialog).mockResolvedValueOnce(tenants[2])
  void openRecordDialog(course)
  await vi.waitFor(() => expect(screen.record.ownerId).toBe('t3'))
})

test.each([
  ['without its employee', () => openRecordDialog(vital)],
  ['of an unknown type', () => openStoredRecordDialog('nothing', 'v1')],
])('a dialog %s says that it can not be opened', async (_case, open) => {
  // The opener resolves with undefined instead of rejecting, and the user is told exactly once.
  expect(await open()).toBeUndefined()
  expect(myalert).toHaveBeenCalledExactlyOnceWith('pop-error', 'RECORD.DIALOG_NOT_OPENED')
})

test('a stored record is viewed, edited as a copy, and returned once it is saved', async () => {
  // Reads the record before the dialog does, as a page behind it would, to show below that editing
  // leaves this object alone.
  const behindDialog = await entityService.findById('health-vital', 'v1')
  const saved = openStoredRecordDialog(vital, 'v1')
  await shown()
  expect(screen.isViewed).toBe(true)
  // Cancelling and editing again checks that a draft can be given up and a new one started in the
  // same dialog.
  await screen.edit()
  await screen.cancel()
  await screen.edit()
  screen.record.name = 'Pulse 80'
  expect(behindDialog?.name).toBe('Pulse 70')
  await screen.save()
  expect(await saved).toMatchObject({ _id: 'v1', name: 'Pulse 80' })
})

test('a dialog that is closed after half a save gives what the server has', async () => {
  const saved = openStoredRecordDialog(vital, 'v1')
  await shown()
  await screen.edit()
  screen.record.name = 'Pulse 80'
  // The record is stored before this part fails, so the save as a whole rejects although the
  // server has the new name.
  screen.register({ order: 1, name: 'Photo', save: () => Promise.reject(new Error('Refused')) })
  await expect(screen.save()).rejects.toThrow('Refused')
  // This change is not saved, so the result has to hold `Pulse 80` and not `Pulse 90`.
  screen.record.name = 'Pulse 90'
  layer!.dismiss()
  expect(await saved).toMatchObject({ _id: 'v1', name: 'Pulse 80' })
})

test('the caller learns that the record was deleted in the dialog', async () => {
  const onDeleted = vi.fn()
  const saved = openStoredRecordDialog(vital, 'v1', { onDeleted })
  await shown()
  await screen.deleteEntity()
  // A deleted record leaves nothing to return, so the result is undefined and the callback tells
  // the caller why.
  expect([await saved, onDeleted.mock.calls.length]).toEqual([undefined, 1])
})
