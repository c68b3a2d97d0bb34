/*
 * Mounts the wizard frame with one working step and a closing page, and drives it through its save
 * button. `open` wraps the options of a test in a step that also registers one form condition. Its
 * `pressNext` returns the heading shown after the click, so 'Form' means that the wizard stayed
 * and 'Done' that it moved.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { defineComponent, h, reactive, ref } from 'vue'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { t } from '@/ui/translate'
import { useFormCondition } from '../fields/formCondition'
import { type StepOptions, useWizardStep } from './useWizardStep'
import WizardFrame from './WizardFrame.vue'

beforeAll(() => useRealTexts('en'))

function open(options: StepOptions, problem = ref<string>()) {
  const step = defineComponent(() => {
    useWizardStep(options)
    useFormCondition({ name: 'name', label: 'Name', problem: () => problem.value })
    return () => h('p')
  })
  // Neither step has a `stateName`, so moving on changes only the index and needs no router.
  const steps = [
    { name: () => 'Form', view: step },
    { name: () => 'Done', view: { render: () => h('p') }, noop: true },
  ]
  const host = { onStepCompleted: vi.fn(), onCompleted: vi.fn() }
  const frame = mount(WizardFrame, {
    props: { wizard: { name: 'Set-up', steps }, ...host },
    global: { plugins: [vuetify], mocks: { $t: t } },
  })
  // The first flush renders what the test changed just before; the second lets the submit and the
  // move end before the heading is read.
  async function pressNext(): Promise<string> {
    await flushPromises()
    await frame.get('[data-save-button]').trigger('click')
    await flushPromises()
    return frame.get('h2').text()
  }
  return { frame, host, pressNext }
}

test('a failed submit keeps the step; the next one hands its payload over and ends the wizard', async () => {
  const entity = { _id: 'c1' }
  // The first call rejects, which ends `completeStep` before it reaches the host or the next step.
  const submit = vi.fn().mockRejectedValueOnce({ _ignorable: true }).mockResolvedValue({ entity })
  const { frame, host, pressNext } = open({ submit })
  expect(await pressNext()).toBe('Form')
  expect(host.onStepCompleted).not.toHaveBeenCalled()
  expect(await pressNext()).toBe('Done')
  expect(host.onStepCompleted).toHaveBeenCalledExactlyOnceWith(expect.anything(), { entity })
  expect(host.onCompleted).toHaveBeenCalledOnce()
  expect(frame.findAll('button')).toEqual([])
})

test('nothing is submitted while data loads, after its failure, or while a field is unfinished', async () => {
  const read = reactive({ isLoading: true, hasFailed: false })
  const problem = ref<string>()
  const { frame, pressNext } = open({ read }, problem)
  expect(await pressNext()).toBe('Form')
  // Loading made the wizard wait; from here the failed read blocks it, although nothing loads any
  // more.
  Object.assign(read, { isLoading: false, hasFailed: true })
  expect(await pressNext()).toBe('Form')
  read.hasFailed = false
  problem.value = 'Required'
  expect(await pressNext()).toBe('Form')
  expect(frame.text()).toMatch(/Still needed:\s*Name/)
  problem.value = undefined
  expect(await pressNext()).toBe('Done')
})
