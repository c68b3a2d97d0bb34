/*
 * Mounts the info component shallowly against a test server and checks which records it shows for
 * a scope entity and what it asks the server.
 */
import { flushPromises, shallowMount } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import EntityInfoCard from '@/framework/related/EntityInfoCard.vue'
import CustomEmployeeGroupInfo from './CustomEmployeeGroupInfo.vue'

/**
 * 'own' is also the id of the scope entity, so of the three records only 'fall' and 'harness' may
 * appear.
 */
const server = testServer(() => ({
  body: { Risk: [{ _id: 'own' }, { _id: 'fall' }], Ppe: [{ _id: 'harness' }] },
}))
beforeEach(() => void (server.seen.length = 0))

const reference = { _id: 'g1', name: 'Roofers', type: 'group' }
const show = (groups: InstanceType<typeof CustomEmployeeGroupInfo>['groups']) =>
  shallowMount(CustomEmployeeGroupInfo, {
    props: { groups, scopeEntity: { _id: 'own' } },
    global: { renderStubDefaultSlot: true, mocks: { $t: String } },
  })

test.each([[{ dynamicGroupRefs: [reference] }], [[reference]], [['g1']]])(
  'shows the other records of the groups %j',
  async (groups) => {
    const view = show(groups)
    const cards = () => view.findAllComponents(EntityInfoCard).map((card) => card.props('entity')._id)
    await expect.poll(cards).toEqual(['fall', 'harness'])
    // References in a wrapper, bare references and bare ids all end as the one request body
    // ['g1'].
    expect(server.seen.map(({ body }) => body)).toEqual([['g1']])
  },
)

test('asks nothing without groups', async () => {
  show({})
  await flushPromises()
  expect(server.seen).toEqual([])
})
