/*
 * Mounts the chart over a fake drawing library and checks which pair of series and category a
 * click emits as `pick`, with `categories` set and without.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import DrawnChart from './DrawnChart.vue'
import { init } from './library'

vi.mock('./library', () => ({ init: vi.fn(), registerMap: vi.fn() }))

test('a click picks the nearest category, and one of several series once they are compared', async () => {
  const onSpace = vi.fn()
  const onValue = vi.fn()
  // Takes the place of what `init` returns; its two `on` mocks keep the handlers that the chart
  // registers.
  const drawing = {
    getZr: () => ({ on: onSpace }),
    on: onValue,
    containPixel: () => true,
    // The 2 is the category expected from the first click.
    convertFromPixel: () => [2, 40],
    setOption: vi.fn(),
    resize: vi.fn(),
    dispose: vi.fn(),
  }
  vi.mocked(init).mockReturnValue(drawing as never)
  const chart = mount(DrawnChart, { props: { option: {}, height: '200px', categories: 'x' } })
  await vi.waitFor(() => expect(drawing.setOption).toHaveBeenCalled())
  // Fires both handlers each time, so the expected list also shows that just one of them picks per
  // click.
  const click = () => {
    onSpace.mock.lastCall![1]({ offsetX: 5, offsetY: 5 })
    onValue.mock.lastCall![1]({ seriesIndex: 1, dataIndex: 3 })
  }
  click()
  await chart.setProps({ categories: undefined })
  await flushPromises()
  click()
  expect(chart.emitted('pick')).toEqual([
    [0, 2],
    [1, 3],
  ])
})
