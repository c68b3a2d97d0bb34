/*
 * Mounts the company header against a fake server and checks which links it shows and which
 * records it reads, depending on the entity that the page is about. A department or a zone is read
 * by its id and linked before the company. For the company itself, or without an entity, nothing
 * is linked or read.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { modules } from '@/features'
import { registerModules } from '@/framework/declaration/registerModules'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import CompanyHeader from './CompanyHeader.vue'

registerModules(modules)
page.releaseVersion = '5.1'
sharedConstants.setConstants('tr', 'tr-TR')
const server = testServer(({ path }) => ({
  body: { 'tulan/department/d': { _id: 'd', name: 'Pipes' }, 'tulan/zone/z': { _id: 'z', name: 'Dock' } }[
    path
  ],
}))

const classOf = (name: string) => `com.halvestor.tulan.model.company.${name}`
it.each([
  [{ type: classOf('Department'), _id: 'd' }, ['Pipes', 'Mill'], ['tulan/department/d']],
  [{ type: classOf('Zone'), _id: 'z' }, ['Dock', 'Mill'], ['tulan/zone/z']],
  [{ type: classOf('HseCompany'), _id: 'c' }, [], []],
  [null, [], []],
])('a page about %j links %j', async (jobOwningEntity, links, reads) => {
  clearCache()
  // The cases share one server: without this the zone's case would also find the department's read
  // in the list.
  server.seen.length = 0
  const header = mount(CompanyHeader, {
    props: { company: { _id: 'c', name: 'Mill' }, jobOwningEntity },
    global: { plugins: [vuetify, texts] },
  })
  // The linked names come from the server's answer, so the pending requests have to settle first.
  await flushPromises()
  expect(header.findAll('a').map((link) => link.text())).toEqual(links)
  expect(header.text()).toContain('Mill')
  expect(server.seen.map(({ path }) => path)).toEqual(reads)
})
