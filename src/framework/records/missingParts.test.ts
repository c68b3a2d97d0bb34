/*
 * Checks what a save does while a form still waits for a lazily loaded part, or cannot get one.
 * The first two tests open a new record's form around such a part and call the `checkFields` of
 * its screen at a chosen moment; the last one mounts a part alone and looks at its ref and its
 * mounted hook. Timers are fake, so loaders and repeated tries advance only when a test moves the
 * clock.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Component, defineComponent, h, ref } from 'vue'
import { lazyPart } from '@/core/lazyPart'
import { confirm } from '@/ui/dialogs/dialogs'
import { files } from '@/ui/loadFile'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { EntityDetail } from './entityDetail'
import { useEntityDetail } from './useEntityDetail'

vi.mock('@/ui/dialogs/dialogs', () => ({ confirm: vi.fn(async () => false), openDialogs: [] }))
vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

const global = { plugins: [vuetify, texts] }
const areGone = vi.spyOn(files, 'areGone')
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(confirm).mockClear()
})
afterEach(() => void vi.useRealTimers())

/** A new record's form with a part in it. */
function openForm(part: Component): EntityDetail<{ _id?: string }> {
  // `setup` fills this in, and mounting runs `setup` synchronously, so it is there when the
  // function returns.
  let screen!: EntityDetail<{ _id?: string }>
  const Form = defineComponent({
    setup() {
      screen = useEntityDetail({ address: 'zone', record: () => ({}), props: { isNew: true } })
      return () => h(part)
    },
  })
  mount(Form, { global })
  return screen
}

/**
 * The delay counts from the call of the loader, not from the creation of the part.
 */
const arrivesAfter = (delay: number, part: Component) =>
  lazyPart(() => new Promise<Component>((resolve) => setTimeout(() => resolve(part), delay)))

test.each([100, 1500])(
  'a save after %i ms waits for the parts of the form, and for those in them',
  async (pressed) => {
    const shown: string[] = []
    const inner = arrivesAfter(300, { setup: () => (shown.push('inner'), () => h('p')) })
    const outer = arrivesAfter(2000, { setup: () => (shown.push('outer'), () => h(inner)) })
    const screen = openForm(outer)
    await vi.advanceTimersByTimeAsync(pressed)
    // Copies the list at the moment the check ends. Inner cannot be set up before outer has
    // arrived at 2000 ms and rendered it; a copy made after the clock has run on would hold both
    // names even if the check had ended too early.
    const whenChecked = screen.checkFields().then(() => [...shown])
    await vi.advanceTimersByTimeAsync(5000)
    expect(await whenChecked).toEqual(['outer', 'inner'])
  },
)

test.each([
  ['is not saved', false],
  ['can be saved where a new release has replaced the part', true],
])('a form whose part does not load %s', async (_, isReplaced) => {
  areGone.mockReturnValue(isReplaced)
  const screen = openForm(lazyPart(() => Promise.reject(new TypeError('Failed to fetch'))))
  await vi.advanceTimersByTimeAsync(4000)
  // The catch is attached before the clock moves, so that a refusal in between is already handled.
  const outcome = screen.checkFields().catch(() => 'refused')
  await vi.advanceTimersByTimeAsync(5000)
  expect(await outcome).toBe(isReplaced || 'refused')
  expect(vi.mocked(confirm).mock.calls.length).toBe(isReplaced ? 0 : 1)
  areGone.mockReturnValue(false)
})

test('a part that has not loaded has no ref and is not mounted yet', async () => {
  const load = vi.fn(async () =>
    defineComponent({ setup: (_, { expose }) => (expose({ open: 1 }), () => h('p')) }),
  )
  // Four calls fail, which leaves the alert standing at 4000 ms; the fifth gets the component.
  for (let tries = 0; tries < 4; tries++) load.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const part = lazyPart(load)
  const found = ref<unknown>(null)
  const onVnodeMounted = vi.fn()
  const page = mount({ setup: () => () => h(part, { ref: found, onVnodeMounted }) }, { global })
  await vi.advanceTimersByTimeAsync(4000)
  expect([page.find('[role=alert]').exists(), found.value, onVnodeMounted.mock.calls]).toEqual([
    true,
    null,
    [],
  ])
  await vi.advanceTimersByTimeAsync(5000)
  expect(page.find('[role=alert]').exists()).toBe(false)
  expect(found.value).toMatchObject({ open: 1 })
  expect(onVnodeMounted).toHaveBeenCalledOnce()
})
