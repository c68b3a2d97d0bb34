/*
 * Mounts the viewer on a renderer that fails at every call, and checks that the button in its
 * alert leads to a second attempt.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import PdfViewer from './PdfViewer.vue'

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory needs this. Each call makes
 * a rejected promise of its own.
 */
const openPdf = vi.hoisted(() =>
  vi.fn<(url: string) => unknown>(() => ({
    promise: Promise.reject(new Error('Failed to fetch')),
    destroy() {},
  })),
)
vi.mock('./renderer', () => ({ openPdf }))
vi.stubGlobal(
  'IntersectionObserver',
  class {
    disconnect() {}
  },
)

test('a document that could not be read is asked for again', async () => {
  const view = mount(PdfViewer, {
    props: { source: '/report', title: 'Report' },
    global: { plugins: [vuetify, texts] },
  })
  await vi.waitFor(() => expect(view.find('.v-alert button').exists()).toBe(true))
  await view.get('.v-alert button').trigger('click')
  await vi.waitFor(() => expect(openPdf).toHaveBeenCalledTimes(2))
})
