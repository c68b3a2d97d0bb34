/*
 * Tests the rules behind the measurement form: when a value exceeds its limits, what a change of
 * parameter does to them, which job a monitoring plan entry belongs to, and how parameters are
 * found. One test mounts `MonitoringOption` with a small form registered in its section, to follow
 * the entry from the rules to the form and on to the notice after saving.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { everybody } from '@/catalog/conditions'
import type { Job } from '@/core/companies/job'
import { registerSection, type SectionPlaces } from '@/framework/sections/sections'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { Measurement } from './measurement'
import { findParameters, isExceeded, planEntryFor, subjectTypesOf, takeLimits } from './measurementRules'
import MonitoringOption from './MonitoringOption.vue'

beforeAll(() => useRealTexts('en'))

// A value equal to a limit is still within it. A measured 0 and a limit of 0 both count, whereas
// null and undefined mean that there is no value or no limit.
test.each([
  [10, 20, 20, false],
  [10, 20, 20.1, true],
  [10, 20, 9.99, true],
  [10, 20, 10, false],
  [10, 20, 0, true],
  [10, 20, null, false],
  [null, 85, 90, true],
  [null, 85, -5, false],
  [0, undefined, -5, true],
  [undefined, null, 90, false],
])('between %s and %s, %s is outside: %s', (lowerLimit, upperLimit, measuredValue, exceeded) => {
  expect(isExceeded({ lowerLimit, upperLimit, measuredValue })).toBe(exceeded)
})

const noise = { _id: '1', name: 'Noise', limits: [{ upperLimit: 85, unit: 'dB(A)' }] }
const light = { _id: '2', name: 'Light', limits: [{ lowerLimit: 300, unit: 'lux' }] }
/**
 * Has no limits at all, unlike the two above.
 */
const mould = { _id: '3', name: 'Mould' }

// Light replaces everything, and 90 is below its 300. Mould clears the unit and the 85 that noise
// had filled in, but an 80 that was typed differs from noise's limit, stays, and is exceeded by
// 90.
test.each([
  ['has its own', light, 85, { lowerLimit: 300, measurementUnit: 'lux', exceeded: true }],
  ['has none', mould, 85, { exceeded: false }],
  ['has none, and one was typed', mould, 80, { upperLimit: 80, exceeded: true }],
])("noise's limits don't stay for a parameter that %s", (_, parameter, upperLimit, left) => {
  const measurement = { measuredValue: 90, upperLimit, measurementUnit: 'dB(A)', exceeded: true }
  takeLimits(measurement, parameter, noise)
  // `toEqual` ignores keys that are undefined, so a cleared limit may remain as an empty key.
  expect(measurement).toEqual({ measuredValue: 90, ...left })
})

const job = (_id: string, scope: string, durationScope?: Job['durationScope']): Job => ({
  _id,
  jobContract: { contractScopeRef: { _id: scope as never } },
  jobAssignments: [{ userRef: { _id: 'u', type: 'MANAGING_USER', name: 'Deniz' } }],
  durationScope,
})
/**
 * Months count from 0, so 2 is March, at local midnight.
 */
const march = (year: number) => new Date(year, 2, 1).getTime()

// An open-ended job gets one year from its start, a limited one keeps its own end. In the third
// row the start stays as stored, an hour before midnight, while the end is counted from the local
// day. A job without a duration gives no dates.
test.each<[Job['durationScope'], number?, number?]>([
  [{ _class: '.NonTimeFramed', startDate: march(2023) }, march(2023), march(2024)],
  [{ _class: '.TimeFramed', startDate: march(2025), endDate: march(2028) }, march(2025), march(2028)],
  // Typed in Baku.
  [{ _class: '.NonTimeFramed', startDate: march(2023) - 3_600_000 }, march(2023) - 3_600_000, march(2024)],
  [undefined, undefined, undefined],
])('the plan entry follows the first safety job, which lasts %j', (duration, from, until) => {
  // Job 1 has another scope and job 3 comes later, so job 2 has to be chosen.
  const jobs = [job('1', 'HEALTH'), job('2', 'OCCUPATIONALSAFETY', duration), job('3', 'OCCUPATIONALSAFETY')]
  const entry = planEntryFor({ _id: 'c', jobs })
  expect([entry?.jobId, entry?.fromDate, entry?.untilDate]).toEqual(['2', from, until])
})

test("the plan's form gets the entry, and makes way for a notice once it has saved", async () => {
  let given: SectionPlaces['measurement.planEntry'] | undefined
  const form = defineComponent({
    props: ['monitorable', 'name', 'jobAssignedUsers', 'postSaveMethod'],
    // Keeps the props the form receives on each render, so the test can read them and call
    // `postSaveMethod` itself.
    setup: (props) => () => ((given = props as typeof given), h('p', 'the form')),
  })
  registerSection({
    place: 'measurement.planEntry',
    // Arrives asynchronously, which is why the test waits for the form's text after ticking.
    component: async () => ({ default: form }),
    permission: everybody,
  })
  const measurement = reactive<Measurement>({})
  const show = (jobs: Job[]) =>
    mount(MonitoringOption, {
      props: { measurement, company: { _id: 'c', jobs } },
      global: { plugins: [vuetify, texts] },
    })

  const option = show([job('1', 'HEALTH'), job('2', 'OCCUPATIONALSAFETY')])
  // Filled in after mounting, so the entry's name has to follow the record's current state.
  Object.assign(measurement, { location: 'Hall 2', qualitativeSubjectRef: { name: 'Noise' } })
  await option.get('input').setValue(true)
  await vi.waitFor(() => expect(option.text()).toContain('the form'))
  expect(given).toMatchObject({
    name: 'Workplace measurement - Hall 2 - Noise',
    monitorable: { jobId: '2', relatedConcept: 'MEASUREMENT' },
    jobAssignedUsers: [{ _id: 'u' }],
  })
  // Plays the part of a form that has just saved. The notice must then be the last text, with no
  // form after it.
  given!.postSaveMethod()
  await flushPromises()
  expect(option.text()).toMatch(/Added to the monitoring plan$/)

  // With only a health job there is no plan entry, so ticking explains what is needed.
  const withoutJob = show([job('1', 'HEALTH')])
  await withoutJob.get('input').setValue(true)
  expect(withoutJob.text()).toContain('needs an occupational safety service')
})

test('groups of one type come together, and parameters are found by number or name', () => {
  const groups = [
    { subjectType: 'PHYSICAL', name: 'Sound', children: [{ _id: '17', name: 'Noise' }] },
    { subjectType: 'CHEMICAL', name: 'Dusts', children: [{ _id: '170', name: 'Silica' }] },
    { subjectType: 'PHYSICAL', name: 'Light', children: [{ _id: '2', name: 'Glare' }] },
  ]
  // Flattens the groups to parameter names; a group without a match stays in the result with no
  // children and so adds nothing here.
  const found = (text: string) =>
    findParameters(groups, 'PHYSICAL', text).flatMap(({ children }) => children.map(({ name }) => name))
  // Silica's id 170 also contains "17", but it belongs to another type. An empty text finds every
  // parameter of the type, and "GLA" finds Glare because case is ignored.
  expect(subjectTypesOf(groups)).toEqual(['PHYSICAL', 'CHEMICAL'])
  expect(['', '17', 'GLA'].map(found)).toEqual([['Noise', 'Glare'], ['Noise'], ['Glare']])
})
