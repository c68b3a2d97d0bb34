/*
 * Mounts the signer chooser against canned server answers and compares the address it hands to
 * `window.open`, then checks `withParams` by itself. The first test is one session on a single
 * mounted component: the signers picked in one step are still expected in the next, so its steps
 * can't be reordered.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import { withParams } from './reportFile'
import SignatureFields from './SignatureFields.vue'

const report = 'https://x.example/rest/tulan/risk/1/pdf'
/**
 * `&` and `#` would cut the query short if the name weren't encoded. `SALES` is not among the
 * titled roles and no certificate number is set up, so this signer is expected without a title.
 */
const assignment = { userRef: { _id: 'u1', name: 'Smith & Sons #1' }, managingRole: 'SALES' }
const employeeGroup = { name: 'Employer' }
/**
 * One member for each way to a title: a role equal to the group's name is told once, another is
 * joined to it as "Employer - Deputy", and no role gives an empty title.
 */
const members = [
  { groupableRef: { _id: 'e1', name: 'Ada' }, employeeGroup, role: 'Employer' },
  { groupableRef: { _id: 'e2', name: 'Can' }, employeeGroup, role: 'Deputy' },
  { groupableRef: { _id: 'e3', name: 'Eda' }, employeeGroup },
]
/**
 * Keyed by request path; others are answered with `{}`. The assignment is there twice because
 * signers are kept once per id.
 */
const answers: Record<string, unknown> = {
  'tulan/job/query': { list: [{ jobAssignments: [assignment, assignment] }] },
  'tulan/reference/stdgroupspecs': [
    { _id: 'ISV', name: 'Employer' },
    { _id: 'ISG', name: 'Committee' },
  ],
  'tulan/predefined-employee-group-membership/query': { list: members },
}

page.releaseVersion = '5.1'
sharedConstants.setConstants('en', 'en-GB')
const openWindow = vi.fn()
beforeEach(() => {
  testServer(({ path }) => ({ body: answers[path] ?? {} }))
  vi.stubGlobal('open', openWindow)
  page.user = { _id: 'me', isModuleEnabled: () => false, getUser: () => undefined } as never
})

/**
 * Renders both slots in place while it is open, so that `chooser` can find what is in them.
 */
const ModalDialog = {
  props: ['modelValue'],
  template: '<div v-if="modelValue"><slot /><slot name="actions" /></div>',
}

test('a report is opened with its signers, unless they were left out again', async () => {
  const chooser = mount(SignatureFields, {
    props: { report, companies: [{ _id: 'c1' }], hideButton: true },
    slots: { default: '<em @click="params.download({ printTemplateId: `t1` })" />' },
    global: { plugins: [vuetify, texts], stubs: { ModalDialog } },
  })
  const openChooser = async () => {
    await chooser.vm.open()
    await flushPromises()
  }
  const press = async (...names: string[]) => {
    for (const name of names) {
      await chooser
        .findAll('button, .v-chip')
        .find((one) => one.text().includes(name))!
        .trigger('click')
      await flushPromises()
    }
  }
  const opened = () => openWindow.mock.lastCall![0] as string

  expect(chooser.find('button').exists()).toBe(false)
  await openChooser()
  await chooser.get('input').setValue(true)
  await press('Smith', 'Smith', 'Employer', 'ACTIONS.DOWNLOAD')
  const signatures = [
    { name: 'Smith & Sons #1' },
    { name: 'Ada', title: 'Employer', signerType: 'approval' },
    { name: 'Can', title: 'Employer - Deputy', signerType: 'approval' },
    { name: 'Eda', title: '', signerType: 'approval' },
  ]
  // Compared as text, so the order of the keys counts: `name`, `title`, `signerType`.
  const signatureFieldsInfo = JSON.stringify({ signatures })
  expect(Object.fromEntries(new URL(opened()).searchParams)).toEqual({ signatureFieldsInfo })

  // Nothing is picked again here: the signers come from the first round, and the slot's own
  // parameter joins them.
  await openChooser()
  await chooser.get('em').trigger('click')
  const { searchParams } = new URL(opened())
  expect(Object.fromEntries(searchParams)).toEqual({ signatureFieldsInfo, printTemplateId: 't1' })

  await openChooser()
  await chooser.get('input').setValue(false)
  await press('ACTIONS.DOWNLOAD')
  expect(opened()).toBe(report)

  // The box is ticked, but nobody was picked for the new company. Without signers `signatureInfo`
  // gives undefined, which `withParams` leaves out.
  await chooser.setProps({ companies: [{ _id: 'c2' }] })
  await openChooser()
  await chooser.get('input').setValue(true)
  await press('ACTIONS.DOWNLOAD')
  expect(opened(), 'signers of another company').toBe(report)
})

// Empty values are dropped, and a query that is there already is continued with `&`. "ş" becomes
// two UTF-8 bytes, `%C5%9F`.
test.each([
  [report, {}, report],
  [report, { a: undefined, b: '' }, report],
  [report, { a: '1&2+3#4' }, `${report}?a=1%262%2B3%234`],
  [`${report}?x=1`, { a: 'ş', b: '2' }, `${report}?x=1&a=%C5%9F&b=2`],
])('%s with %j is %s', (address, params, expected) => {
  expect(withParams(address, params)).toBe(expected)
})
