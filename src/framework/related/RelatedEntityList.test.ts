/*
 * Mounts the list with a server answer that holds two records of one type, and checks which of
 * them is left.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import RelatedEntityList from './RelatedEntityList.vue'

test('what a record came from is listed, also when its type has a table for what was made later', async () => {
  const finding = 'com.halvestor.tulan.model.ncr.NonConformity'
  const [origin, later] = ['Origin', 'Later'].map((name) => ({ _id: name, name }))
  testServer(() => ({ body: { [finding]: [origin, later] } }))
  const entity = { _id: 'm1', _class: 'Meeting', stemmingEntityRefs: [{ _id: 'Origin', type: finding }] }
  // The type is declared as listed elsewhere, which leaves out `Later`; `Origin` stays because the
  // entity names it in `stemmingEntityRefs`.
  const view = mount(RelatedEntityList, {
    props: { entity, listedElsewhere: [finding] },
    global: { plugins: [vuetify, texts] },
  })
  await flushPromises()
  expect(view.findAll('li').map((item) => item.text())).toEqual([expect.stringContaining('Origin')])
})
