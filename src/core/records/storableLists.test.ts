/*
 * Checks how `refreshList` fills the reactive lists and the device's copy, and how a district's
 * name is added. The cache and the device's storage are emptied before each test, but `lists` is
 * not, so the tests depend on their order.
 */
import { beforeEach, expect, it } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { sharedConstants } from '@/core/sharedConstants'
import { referenceService } from './referenceService'
import { getListElem, lists, refreshList } from './storableLists'

const provinces = { name: 'provinces', key: '_id' }
/**
 * Shares its id with the next record, so a keyed list holds only the later one, İstanbul.
 */
const old = { _id: '34', name: 'Old' }
const istanbul = { _id: '34', name: 'İstanbul', children: [{ _id: '1', name: 'Kadıköy' }] }

let server: ReturnType<typeof testServer>
beforeEach(() => {
  clearCache()
  localStorage.clear()
  sharedConstants.setConstants('tr', 'tr-TR')
  server = testServer(() => ({ body: [old, istanbul] }))
})

it('keys a list, keeps it on the device, and leaves it alone when the next answer is none', async () => {
  // Holds only while no earlier test has loaded the provinces.
  expect(getListElem('provinces', '34')).toBeUndefined()
  await refreshList(provinces)
  expect(lists.provinces).toEqual({ 34: istanbul })
  expect(JSON.parse(localStorage.getItem('provinces')!)).toEqual({ 34: istanbul })

  // One answer isn't a list, the other fails although its body is one; neither may replace what is
  // there.
  for (const answer of [{ body: { error: 'no list' } }, { status: 500, body: [old] }]) {
    clearCache()
    server.answer = () => answer
    await refreshList(provinces)
    expect(getListElem('provinces', '34')).toEqual(istanbul)
  }
})

it('shows the copy on the device when a list has never arrived', async () => {
  localStorage.setItem('stdgroupspecs', JSON.stringify([old]))
  server.answer = () => null
  await refreshList({ name: 'stdgroupspecs' })
  expect(lists.stdgroupspecs).toEqual([old])
})

it('names the district without changing the province for everyone else', async () => {
  await refreshList(provinces)
  expect(await referenceService.getListElem('provinces', '34', '1')).toMatchObject({
    districtName: 'Kadıköy',
  })
  // No district has the id "2", so the province comes back as it was, which also shows that the
  // call before left no `districtName` on it.
  expect(await referenceService.getListElem('provinces', '34', '2')).toEqual(istanbul)
})
