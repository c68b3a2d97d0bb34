/*
 * Mounts `SectionPlace` over sections registered for two sample places, and checks filtering,
 * order, loading on demand and retrying. Registered sections stay in a map shared by the whole
 * module, so each test has a place of its own. The calls at the end matter to the type checker
 * only.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { everybody } from '@/catalog/conditions'
import { page } from '@/core/page'
import type { SessionUser } from '@/core/session/sessionUser'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import SectionPlace from './SectionPlace.vue'
import { registerSection, section } from './sections'

declare module './sections' {
  interface SectionPlaces {
    sample: { name: string; size: number }
    'sample.failing': { name: string }
  }
}

/**
 * A spy as loader shows whether a component was ever asked for. The component declares `name` but
 * not `size`, which the place hands over too.
 */
const guest = (text: string) =>
  vi.fn(async () => ({
    default: defineComponent({
      props: { name: { type: String, required: true } },
      setup: (props) => () => h('p', `${text} ${props.name}`),
    }),
  }))
const global = { plugins: [vuetify, texts] }

test('a place shows the sections whose conditions hold, in their order, and loads no others', async () => {
  page.user = {
    isModuleEnabled: (module: string) => module === 'SAFETY',
    hasPermissions: (right: string) => right === 'ZONE_LIST',
  } as unknown as SessionUser
  const hidden = guest('hidden')
  // "last" is registered first but has order 1. The others default to 0 and keep the order of
  // registration, because sorting is stable.
  const sections = [
    section('sample', guest('last'), { order: 1, module: 'SAFETY', permission: 'ZONE_LIST' }),
    section('sample', guest('large'), { permission: everybody, when: ({ size }) => size > 1 }),
    section('sample', guest('always'), { permission: everybody }),
    section('sample', hidden, { module: 'PHARMA', permission: everybody }),
    section('sample', hidden, { permission: 'ZONE_CREATE' }),
  ]
  sections.forEach(registerSection)
  const place = mount(SectionPlace, { props: { name: 'sample', props: { name: 'A', size: 1 } }, global })
  const shown = async () => (await flushPromises(), place.findAll('p').map((one) => one.html()))

  // With size 1, `size > 1` fails and "large" is left out. The bare `<p>` also shows that the
  // undeclared `size` didn't end up as an attribute.
  expect(await shown()).toEqual(['<p>always A</p>', '<p>last A</p>'])
  await place.setProps({ props: { name: 'B', size: 2 } })
  expect(await shown()).toEqual(['<p>large B</p>', '<p>always B</p>', '<p>last B</p>'])
  // One fails by its module although everybody has the right, the other by its right alone.
  expect(hidden).not.toHaveBeenCalled()
})

test('a section that could not be loaded can be tried again', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const load = guest('here')
  // The first four loads fail and the fifth gives the component, so showing it right after the
  // click requires that the failures were used up before.
  for (let tries = 0; tries < 4; tries++) load.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  registerSection(section('sample.failing', () => load(), { permission: everybody }))
  const place = mount(SectionPlace, { props: { name: 'sample.failing', props: { name: 'A' } }, global })
  await vi.advanceTimersByTimeAsync(3600)
  await place.get('[role=alert] button').trigger('click')
  await vi.advanceTimersByTimeAsync(0)
  expect(place.text()).toBe('here A')
  vi.useRealTimers()
})

const needsCount = defineComponent({ props: { count: { type: Number, required: true } } })
// @ts-expect-error The place hands over no `count`.
section('sample', async () => ({ default: needsCount }), { permission: everybody })
// @ts-expect-error It doesn't say who may see it.
section('sample', guest('open'), { order: 1 })
