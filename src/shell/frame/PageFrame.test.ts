import { mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { go, registerStates } from '@/framework/router/router'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import PageFrame from './PageFrame.vue'

const view = (template: string) => ({ template })
const subtitle = 'b'.repeat(80)
registerStates([
  {
    name: 'root',
    abstract: true,
    views: {
      sidebar: view('<nav>menu</nav>'),
      breadcrumb: view('<p>trail</p>'),
      content: view('<p>page</p>'),
    },
  },
  { name: 'short', parent: 'root', data: { pageHeader: { title: 'Olaylar', titleSmall: subtitle } } },
  { name: 'long', parent: 'root', data: { pageHeader: { title: 'Olaylar', titleSmall: `${subtitle}b` } } },
  { name: 'twice', parent: 'root', data: { pageHeader: { title: 'Olaylar', titleSmall: 'Olaylar' } } },
  { name: 'record', parent: 'root', data: { pageHeader: { title: 'Olay', isOnPage: true } } },
  { name: 'bare', parent: 'root', data: { pageHeader: { title: 'Olaylar' }, pageHeaderDisabled: true } },
])

afterEach(() => {
  page.user = undefined
})

test.each([
  ['a manager', 'MANAGER', 'short', ['menu', 'trail', 'Olaylar', subtitle, 'page']],
  ['a manager with much to read', 'MANAGER', 'long', ['menu', 'trail', 'Olaylar', `${subtitle}...`, 'page']],
  ['a manager whose page says the same twice', 'MANAGER', 'twice', ['menu', 'trail', 'Olaylar', 'page']],
  ['a manager on a page with a title of its own', 'MANAGER', 'record', ['menu', 'trail', 'page']],
  ['a manager on a page without a header', 'MANAGER', 'bare', ['menu', 'page']],
  ['an employee', 'VELSHARE_USER', 'short', ['Olaylar', 'page']],
])('the page of %s', async (_, role, state, shown) => {
  page.user = new SessionUser({ _id: 'u1', account: { _id: 'a1', roleRefs: [{ _id: role }] } })
  const frame = mount(PageFrame, { global: { plugins: [vuetify, texts] } })
  await go(state)
  await frame.vm.$nextTick()
  const parts = frame.findAll('nav, h1, p').map((element) => element.text())
  expect(parts).toEqual(shown)
  expect(frame.find('[title="FRAME.REFRESH"]').exists()).toBe(role === 'VELSHARE_USER')
  frame.unmount()
})
