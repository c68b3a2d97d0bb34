/*
 * Runs wizards whose steps are router states, with the frame as the parent state's view and the
 * steps' views inside it. One test saves a record form through the wizard against a fake server,
 * the other answers the question about unsaved work. Both click the save button and wait for
 * `BlockUi` to become inactive before they check where the wizard stands.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { t } from '@/ui/translate'
import { useUnsavedWork } from '../records/lifeCycle/unsavedWork'
import { useEntityDetail } from '../records/useEntityDetail'
import { go, registerStates, useState } from '../router/router'
import UiView from '../router/UiView.vue'
import WizardFrame from './WizardFrame.vue'

vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))
vi.mock('@/ui/dialogs/QuestionDialog.vue', () => ({ default: {} }))

const server = testServer()

test('a record form in a state with `disableActions` is saved by the wizard, which stays after a refusal', async () => {
  await useRealTexts('en')
  page.user = new SessionUser({ _id: 'me', _class: '.ManagingUser', account: { _id: 'me', name: 'Me' } })
  const zone = { _class: 'Zone', name: 'Roof' }
  const form = defineComponent(() => {
    useEntityDetail({ address: 'zone', record: () => zone })
    return () => h('p')
  })
  const steps = [
    { name: () => 'Form', stateName: 'setup.form' },
    { name: () => 'Done', stateName: 'setup.done', noop: true },
  ]
  const onStepCompleted = vi.fn()
  const frame = { render: () => h(WizardFrame, { wizard: { name: 'Set-up', steps }, onStepCompleted }) }
  // The names must equal the steps' `stateName`, as the wizard finds its current step by the
  // state's name. `disableActions` in the form's state makes `savesRecord` true, since the step
  // itself sets nothing.
  registerStates([
    { name: 'setup', url: '/setup', component: frame },
    { name: 'setup.form', url: '/form', component: form, data: { disableActions: true } },
    { name: 'setup.done', url: '/done' },
  ])
  const view = mount(UiView, { global: { plugins: [vuetify], mocks: { $t: t } } })
  await go('setup.form')
  async function pressNext(status: number): Promise<string> {
    // The answer repeats the sent record and adds an id, so the entity checked below shows both
    // that the form was sent and that the answer was used.
    server.answer = async ({ body }) => ({ status, body: { ...(body as object), _id: 'z1' } })
    await flushPromises()
    await view.get('[data-save-button]').trigger('click')
    await vi.waitUntil(() => !view.getComponent({ name: 'BlockUi' }).props('active'))
    return useState().name
  }

  expect(await pressNext(409)).toBe('setup.form')
  expect(onStepCompleted).not.toHaveBeenCalled()
  expect(await pressNext(200)).toBe('setup.done')
  // The host gets the copy that `prepareSteps` made, so the step is compared by its fields, not by
  // identity.
  expect(onStepCompleted).toHaveBeenCalledExactlyOnceWith(steps[0], {
    entity: expect.objectContaining({ _id: 'z1', name: 'Roof' }),
  })
})

test('nothing is completed while the user stays for something unsaved on the last step', async () => {
  const note = defineComponent(() => {
    useUnsavedWork(() => true)
    return () => h('p')
  })
  // With 'bypass' nothing is submitted, so the question about unsaved work is all that can hold
  // the move up.
  const steps = [
    { name: () => 'Notes', stateName: 'work.notes', submit: 'bypass' as const },
    { name: () => 'Done', stateName: 'work.done', noop: true },
  ]
  const onCompleted = vi.fn()
  const frame = { render: () => h(WizardFrame, { wizard: { name: 'Work', steps }, onCompleted }) }
  registerStates([
    { name: 'work', url: '/work', component: frame },
    { name: 'work.notes', url: '/notes', component: note },
    { name: 'work.done', url: '/done' },
  ])
  const view = mount(UiView, { global: { plugins: [vuetify], mocks: { $t: t } } })
  await go('work.notes')
  // The refusal has to come first: it leaves the wizard on Notes with its button, while leaving
  // completes it. The counts are totals over both rounds.
  for (const [leaves, times] of [
    [false, 0],
    [true, 1],
  ] as const) {
    await flushPromises()
    await view.get('[data-save-button]').trigger('click')
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    openDialogs[0]!.close(leaves)
    await vi.waitUntil(() => !view.getComponent({ name: 'BlockUi' }).props('active'))
    expect(onCompleted).toHaveBeenCalledTimes(times)
  }
})
