import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { t } from '@/ui/translate'
import { useEntityDetail } from '../records/useEntityDetail'
import { go, registerStates, useState } from '../router/router'
import UiView from '../router/UiView.vue'
import WizardFrame from './WizardFrame.vue'

vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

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
  registerStates([
    { name: 'setup', url: '/setup', component: frame },
    { name: 'setup.form', url: '/form', component: form, data: { disableActions: true } },
    { name: 'setup.done', url: '/done' },
  ])
  const view = mount(UiView, { global: { plugins: [vuetify], mocks: { $t: t } } })
  await go('setup.form')
  async function pressNext(status: number): Promise<string> {
    server.answer = async ({ body }) => ({ status, body: { ...(body as object), _id: 'z1' } })
    await flushPromises()
    await view.get('[data-save-button]').trigger('click')
    await vi.waitUntil(() => !view.getComponent({ name: 'BlockUi' }).props('active'))
    return useState().name
  }

  expect(await pressNext(409)).toBe('setup.form')
  expect(onStepCompleted).not.toHaveBeenCalled()
  expect(await pressNext(200)).toBe('setup.done')
  expect(onStepCompleted).toHaveBeenCalledExactlyOnceWith(steps[0], {
    entity: expect.objectContaining({ _id: 'z1', name: 'Roof' }),
  })
})
