/*
 * Mounts the risk score field with real English texts and a test server, and works it as a user
 * would. `open` sets which methods are offered and mounts the field, and the `choose` that it
 * returns clicks one option. The tests then compare the written value, the error and the status
 * text. Choices must be awaited, because methods and legends arrive asynchronously.
 */
import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { managingEntityService } from '@/core/tenants/managingEntityService'
import { registerFieldKind } from '@/framework/fields/fieldKinds'
import { testField } from '@/framework/fields/testField'
import { useRealTexts } from '@/ui/testTexts'
import scoringModule from './module'
import RiskScoreDisplay from './RiskScoreDisplay.vue'
import RiskScoreInput from './RiskScoreInput.vue'

// Replaces the module's lazy imports with components that are already loaded, so mounting need not
// wait for a dynamic import.
registerFieldKind('risk-score', {
  ...scoringModule.fieldKinds!['risk-score'],
  input: RiskScoreInput,
  display: RiskScoreDisplay,
} as never)
enableAutoUnmount(afterEach)

page.releaseVersion = '5.1'
sharedConstants.setConstants('en', 'en-GB')
const server = testServer()
/**
 * A legend replaces the usual steps of its input, so Severity offers only 4 here while Likelihood
 * keeps 1 to 5.
 */
const severities = { input: 'severity', rows: [{ value: 4, name: 'Severe injury' }] }
// The answer is set again each time because one test replaces it. Of the three matrix legends only
// number 1 exists; the 404 of the others is caught in `readLegends` and leaves the usual steps.
beforeEach(async () => {
  await useRealTexts('en')
  clearCache()
  server.answer = ({ path }) => (path.includes('/MATRIX/1') ? { body: severities } : { status: 404 })
})

/**
 * The inputs give 3 × 4 = 12, but `finalScore` takes precedence, so the band shown is that of 25.
 */
const stored = { _class: 'x.MatrixScoring', probability: 3, severity: 4, riskScore: 12, finalScore: 25 }

/**
 * Methods are offered for the class 'Finding' alone, so a field that asks for any other record
 * class gets none. The spy has to be in place before the field is mounted.
 */
async function open(methods: string[], value?: object, settings: object = {}) {
  vi.spyOn(managingEntityService, 'getApplicableRiskScoringMethods').mockImplementation(async (record) =>
    record?._class === 'Finding' ? methods : [],
  )
  const postSelectMethod = vi.fn()
  const field = testField('risk-score', value, { recordClass: 'Finding', postSelectMethod, ...settings })
  await flushPromises()
  async function choose(group: string, start: string) {
    // While a group or label is not there yet, the lookup throws and `waitFor` tries again, so a
    // choice can be made as soon as the legends have arrived.
    const input = await vi.waitFor(() => {
      const groups = field.view.findAll('.risk-score :is([role=radiogroup], [role=group])')
      const labels = groups.find((one) => one.text().startsWith(group))!.findAll('label')
      return labels.find((one) => one.text().startsWith(start))!.get('input')
    })
    await input.setValue(true)
    await flushPromises()
  }
  return { field, choose, postSelectMethod }
}

test('a preselected method is written and announced with the first value, and required until whole', async () => {
  const settings = { defaultMethod: 'MATRIX', required: true }
  const { field, choose, postSelectMethod } = await open(['SIMPLIFIED', 'MATRIX'], undefined, settings)
  // Preselecting a method writes nothing by itself; the class goes in with the first value.
  expect(field.written).toEqual([])
  await choose('Severity', '4 Severe injury')
  // Leaving the field is what brings up the error for a score that is still incomplete.
  await field.view.trigger('focusout')
  expect(field.view.get('[role=status]').text()).toBe('Still to choose: Likelihood')
  expect(field.view.find('.v-input--error').exists()).toBe(true)
  await choose('Likelihood', '5')
  // The score is 4 × 5 = 20, which lies in the High band from 15 up to 25.
  expect(field.value).toEqual({ _class: '.MatrixRiskScoring', severity: 4, probability: 5, riskScore: 20 })
  expect(field.view.get('[role=status]').text()).toMatch(/High.*4 × 5 = 20/s)
  expect(field.view.find('.v-input--error').exists()).toBe(false)
  // One call in all: the second value does not announce the method again.
  expect(postSelectMethod.mock.calls).toEqual([[{ method: 'MATRIX', className: '.MatrixRiskScoring' }]])
})

test('nothing can be chosen before the meanings are there that lay the steps out', async () => {
  // The promise executor runs at once, so `arrive` is already the real resolver when the test
  // calls it.
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  server.answer = async () => {
    await arrived
    return { body: severities }
  }
  const { field, choose } = await open(['MATRIX'])
  // The methods are known by now but the legend is still held back, so no option may show.
  expect(field.view.find('input[type=radio]').exists()).toBe(false)
  arrive()
  await choose('Severity', '4 Severe injury')
})

test('another method starts empty, and the stored one comes back whole though it is no longer allowed', async () => {
  // The stored class is recognised by the word "Matrix" in it, which keeps that method on offer
  // although only the PEAR one is allowed.
  const { field, choose } = await open(['PEAR_MATRIX_COMBINED'], stored)
  await choose('Scoring method', 'PEAR')
  await choose('Consequence', 'Assets')
  expect(field.value).toEqual({ _class: '.PearMatrixCombinedRiskScoring', consequenceTaxonomies: ['ASSETS'] })
  await choose('Scoring method', 'Matrix')
  // Equality covers the whole record, so the final score and the original class name must survive
  // the detour through another method.
  expect(field.value).toEqual(stored)
  await field.view.get('button').trigger('click')
  // Clearing removes the inputs and both scores but keeps the class, and with it the method.
  expect(field.value).toEqual({ _class: stored._class })
})

test('half a score is finished or cleared, unless an older record has it', async () => {
  const half = { _class: stored._class, probability: 3 }
  const { field, choose } = await open(['MATRIX'], half)
  await field.view.trigger('focusout')
  // Leaving an untouched record raises no error; the first change to it does, as severity is still
  // missing.
  expect(field.error).toBe('')
  await choose('Likelihood', '4')
  expect(field.error).not.toBe('')
  await field.view.get('button').trigger('click')
  expect(field.error).toBe('')
  // After clearing, the half score is the user's own, so it counts as an error straight away.
  await choose('Likelihood', '2')
  expect(field.error).not.toBe('')
  await choose('Severity', '4')
  expect(field.error).toBe('')
})

test('a final score goes with the inputs that it was made of', async () => {
  const { field, choose } = await open(['MATRIX'], stored)
  expect(field.view.get('[role=status]').text()).toContain('Intolerable')
  await choose('Likelihood', '1')
  // A changed input drops `finalScore` and computes the score anew: 4 × 1 = 4, which is in the Low
  // band.
  expect(field.value).toEqual({ _class: stored._class, probability: 1, severity: 4, riskScore: 4 })
  expect(field.view.get('[role=status]').text()).not.toContain('Intolerable')
})

test('the only method needs no choosing, and having none is said', async () => {
  const { field, choose } = await open(['SIMPLIFIED'])
  await choose('Score', '2')
  expect(field.value).toEqual({ _class: '.SimpleRiskScoring', riskScore: 2 })
  // A default method does not help when the record class has no methods at all.
  const without = await open([], undefined, { defaultMethod: 'MATRIX' })
  expect(without.field.view.text()).toMatch(/^No scoring method/)
})

test('a reader sees the final score and the meaning of the inputs, or only the band', async () => {
  const { field } = await open([], stored, { beingEdited: false })
  // The wait is for the severity legend, which supplies the words after the 4. The 25 is the final
  // score, not the product 12.
  await vi.waitFor(() => expect(field.view.text()).toMatch(/^Intolerable\s*25.*4 · Severe injury/s))
  await field.view.setProps({ showOnlyRiskDefinition: true })
  expect(field.view.text()).toBe('Intolerable')
})
