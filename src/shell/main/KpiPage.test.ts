/*
 * Mounts the KPI page with a stubbed report host and signing key, and checks the address of the
 * chart image or its absence. The page is imported after the stubs are set, and modules are reset
 * after each test, so what a module reads while loading belongs to the current test.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'

afterEach(() => {
  page.user = undefined
  vi.unstubAllEnvs()
  vi.resetModules()
})

async function open(host: string, key: string) {
  vi.stubEnv('VITE_KPI_REPORT_HOST', host)
  vi.stubEnv('VITE_KPI_SIGNING_KEY', key)
  const { default: KpiPage } = await import('./KpiPage.vue')
  const wrapper = mount(KpiPage, { global: { plugins: [vuetify, texts] } })
  await flushPromises()
  // The page ends with either a chart or an alert, and may need longer than the flushed promises.
  await vi.waitFor(() => expect(wrapper.find('img, .v-alert').exists()).toBe(true))
  return wrapper
}

test('the chart is that of the first company, with a token that its server can check', async () => {
  page.user = new SessionUser({ _id: 'u1', companyRefs: [{ _id: 'c1' }, { _id: 'c2' }] } as never)
  const wrapper = await open('reports.example', '0f8fad5b-d9cb-469f-a165-70867728950e')
  const address = new URL(wrapper.get('img').attributes('src')!)
  expect(address.origin + address.pathname).toBe('https://reports.example/getchart')
  expect(address.searchParams.get('companyId')).toBe('c1')
  // Three base64url parts joined by dots, the shape of a JWT; the signature itself is not verified
  // here.
  expect(address.searchParams.get('token')).toMatch(/^[\w-]+\.[\w-]+\.[\w-]+$/)
})

test('without a report server the page says so', async () => {
  expect((await open('', '')).find('img').exists()).toBe(false)
})
