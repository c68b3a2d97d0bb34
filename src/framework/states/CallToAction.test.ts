/*
 * Mounts the panel with lists of next steps and checks which become buttons, what pressing them
 * does, and how the panel treats messages already on screen. A fresh user is set before each test,
 * since steps can depend on enabled modules. Sending reports is mocked, and the registered states
 * let a step really navigate.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { sendReport } from '@/framework/documents/print/reportMail'
import { go, registerStates, useState } from '@/framework/router/router'
import { myalert, toasts } from '@/ui/messages/myalert'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import CallToAction from './CallToAction.vue'
import type { NextStep } from './callToAction'

vi.mock('@/framework/documents/print/reportMail', () => ({ sendReport: vi.fn() }))

registerStates([
  { name: 'company', url: '/company/:companyId', abstract: true },
  { name: 'company.newDrill', url: '/drill-new' },
  { name: 'drills', url: '/drills' },
])
const isModuleEnabled = vi.fn((module: unknown) => module !== 'MULTICOMPANY')
beforeEach(() => {
  const user = { _id: 'u1', isModuleEnabled, createRef: () => ({ _id: 'u1', type: 'MANAGING_USER' }) }
  page.user = Object.assign(user, { mayList: () => true })
})

const panel = (actions: NextStep[]) =>
  mount(CallToAction, {
    props: { header: 'Saved', actions },
    global: { plugins: [vuetify, texts] },
  })
const buttons = (view: ReturnType<typeof panel>) => view.findAll('.v-btn').map((button) => button.text())

test('offers what the user may do with the record as it is', async () => {
  const all = { name: 'All companies', sref: 'drills', module: 'MULTICOMPANY' as const }
  const print = { name: 'Print', href: '/rest/report.pdf', hidden: true }
  const view = panel([all, print])
  // Both steps are missing, each for its own reason: one needs a module that the user lacks, the
  // other is hidden.
  expect(view.text()).toBe('Saved')

  await view.setProps({ actions: [all, { ...print, hidden: false }] })
  expect(buttons(view)).toEqual(['Print'])
  expect(view.get('a').attributes()).toMatchObject({ href: '/rest/report.pdf', target: '_blank' })

  const writeUrl = vi.fn()
  // The bridge appears only after the link was rendered, so the component has to look for it when
  // clicked.
  vi.stubGlobal('deviceBridge', { writeUrl })
  await view.get('a').trigger('click')
  expect(writeUrl).toHaveBeenCalledExactlyOnceWith('/rest/report.pdf')
  vi.unstubAllGlobals()
})

test('it takes the place of the message that says the same, and of no failure', () => {
  myalert('pop-error', 'Photo refused')
  myalert('pop-success', 'The drill has been saved')
  // Mounting alone removes the success message, even without any steps; the error that came before
  // it stays.
  panel([])
  expect(toasts.map(({ message }) => message)).toEqual(['Photo refused'])
})

test('a button is pressed once, however slow the server is', async () => {
  // Holds the resolver of the latest call, so the action stays pending until the test ends it.
  let finish = () => {}
  const complete = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const view = panel([{ name: 'Complete', click: complete }])
  const button = view.get('.v-btn')
  await button.trigger('click')
  // This press falls while the first is still pending and must not reach `complete`.
  await button.trigger('click')
  expect([complete.mock.calls.length, button.attributes('aria-busy')]).toEqual([1, 'true'])
  finish()
  await vi.waitFor(() => expect(button.attributes('aria-busy')).toBeUndefined())
  // Once the first call has settled, the button works again, which brings the count to two.
  await button.trigger('click')
  expect(complete).toHaveBeenCalledTimes(2)
})

test('a button opens a page, runs a function or starts a message', async () => {
  const click = vi.fn()
  const view = panel([
    { name: 'Another', sref: 'company.newDrill', srefOpts: { companyId: undefined } },
    { name: 'Again', click },
    { name: 'Send', sendMail: '/rest/report.pdf' },
  ])
  const [another, again, send] = view.findAll('.v-btn')
  await again!.trigger('click')
  // Expects no arguments at all, so the click event must not be passed on.
  expect(click).toHaveBeenCalledExactlyOnceWith()
  await send!.trigger('click')
  expect(sendReport).toHaveBeenCalledExactlyOnceWith({ report: '/rest/report.pdf' })

  // Both pages stand below `company`, so the link would take `companyId` along. The explicit
  // undefined in `srefOpts` drops it.
  await go('company.newDrill', { companyId: 'c1' })
  await another!.trigger('click')
  // The state's name is the same before and after, so only the emptied parameters show that the
  // navigation is done.
  await vi.waitFor(() => expect(useState().params).toEqual({}))
  expect(useState().name).toBe('company.newDrill')
})
