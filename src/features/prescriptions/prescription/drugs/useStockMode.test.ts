/*
 * Runs the save part of useStockMode against a small stock kept in memory, whose server never
 * confirms a removal. The first removal doesn't reach the stock, the second does, and the boxes
 * must leave it exactly once.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { computed, h } from 'vue'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import type { SavePart } from '@/framework/records/entityDetail'
import type { Prescription } from '../prescription'
import type { HostPrescription } from '../useHostPrescription'
import { useStockMode } from './useStockMode'

test('boxes that are added after a lost answer are found to be taken when the next one is lost too', async () => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap: {} } })
  const stock: Record<string, number> = { a: 5, b: 5 }
  // Tells whether a removal changes the stock before its answer is lost.
  let arrives = false
  testServer(({ path, body }) => {
    const { ids = [] } = body as { ids?: string[] }
    if (path.endsWith('/query')) return { body: ids.map((_id) => ({ _id, boxAmount: stock[_id] })) }
    const taken = Object.entries(arrives ? (body as Record<string, number>) : {})
    for (const [id, boxes] of taken) stock[id] = stock[id]! - boxes
    return null
  })

  const record: Prescription = {}
  let part!: SavePart<Prescription>
  // Catches the save part, so that the test can call save itself, and returns a function because
  // useStockMode hands the result to onScopeDispose.
  const register = (own: SavePart<Prescription>) => {
    part = own
    return () => {}
  }
  // The stored record is the same object as the edited one, so save finds lines that are set
  // later.
  const screen = { isNew: true, stored: record, register } as unknown as HostPrescription['screen']
  mount({
    setup() {
      useStockMode({ record, screen, isEdited: computed(() => true) })
      return () => h('p')
    },
  })

  record.items = [{ _class: '.PrescriptionItem', stockId: 'a', amount: 1 }]
  await expect(part.save(record)).rejects.toMatchObject({ status: 0 })
  arrives = true
  record.items = [...record.items, { _class: '.PrescriptionItem', stockId: 'b', amount: 2 }]
  await part.save(record)
  // Entry a goes from 5 to 4 and b from 5 to 3, although a was asked for in both tries.
  expect(stock).toEqual({ a: 4, b: 3 })
})
