/*
 * Draws a bar chart of twelve companies on a fake chart library and compares the rows on the
 * screen with those in a picture of it. The fake notes the row names of each drawing, in order.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { init } from '@/ui/charts/library'
import { rowHeight } from '@/ui/charts/options'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import ChartFrame from './ChartFrame.vue'
import SeriesChart from './SeriesChart.vue'

vi.mock('@/ui/charts/library', () => ({ init: vi.fn(), registerMap: vi.fn() }))

test('a picture has the rows that the screen shows only when asked, and room for them', async () => {
  const drawn: string[][] = []
  const drawing = {
    getZr: () => ({ on: vi.fn() }),
    on: vi.fn(),
    resize: vi.fn(),
    dispose: vi.fn(),
    setOption: ({ yAxis }: { yAxis?: { data: string[] }[] }) => yAxis && drawn.push(yAxis[0]!.data),
    getDataURL: () => 'data:',
  }
  // Each `init` returns this same object, so the screen and the picture write to one `drawn` list.
  vi.mocked(init).mockReturnValue(drawing as never)
  const companies = Array.from({ length: 12 }, (_, index) => `Company ${index}`)
  const chart = mount(SeriesChart, {
    props: { kind: 'rows', categories: companies, series: [{ name: '', values: companies.map(() => 1) }] },
    global: { plugins: [vuetify, texts] },
  })
  // The screen shows the first 8 of the 12 rows.
  await vi.waitFor(() => expect(drawn).toEqual([companies.slice(0, 8)]))
  await chart.findComponent(ChartFrame).props('picture')('Companies')
  expect(drawn).toEqual([companies.slice(0, 8), companies])
  // The third argument of the latest `init` holds the picture's size; it must be higher than 12
  // rows alone.
  expect(vi.mocked(init).mock.lastCall![2]!.height).toBeGreaterThan(companies.length * rowHeight)
})
