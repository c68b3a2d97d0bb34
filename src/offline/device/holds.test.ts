/*
 * Runs the holds of one page against fake locks and the device's database, and looks at what
 * another page finds there. Writes are held with `keep`, ended with `endRequest` or `endSave`, and
 * whatever is left is listed by `left` after the page has closed. Holds change at once, but the
 * device follows in turn, so most checks first wait for `areKept` or for the lock.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Hold } from './holds'
import { newRecord } from './newRecord'
import { awaitLeft, getQueuedRequests, heldWrites, takeOverLeft } from './queue'
import { id, tulan, useDevice } from './testDevice'

useDevice()

/** The locks of one page, which `close` gives up. */
function openPage() {
  const held = new Map<string, () => void>()
  const whenFree = new Map<string, () => void>()
  const locks = {
    async request(name: string, ...rest: unknown[]) {
      // The options may be missing and stand before the callback, so the arguments are read from
      // the end.
      const [work, options] = rest.toReversed() as [(lock: unknown) => Promise<unknown>, LockOptions?]
      if (held.has(name) && options?.ifAvailable) return work(null)
      if (held.has(name)) await new Promise<void>((resolve) => whenFree.set(name, resolve))
      // The executor runs at once, so the name is taken before the work begins. `close` resolves
      // this promise, which ends the request even if its work never settles.
      const isClosed = new Promise<void>((resolve) => held.set(name, resolve))
      return Promise.race([work({}), isClosed]).finally(() => free(name))
    },
  }
  function free(name: string): void {
    held.delete(name)
    whenFree.get(name)?.()
  }
  vi.stubGlobal('navigator', { locks })
  return { close: () => held.forEach((release) => release()), hasLock: () => held.size > 0 }
}

let page: ReturnType<typeof openPage>
/**
 * The module keeps its holds, lock and turn in variables, so each test loads it afresh, with a
 * `queue` that works on the same holds. What is imported at the top stays as it was and acts for
 * another page.
 */
let { endRequest, endSave, hold, holdOf, replaceHold } = await import('./holds')
let { queue } = await import('./testDevice')
beforeEach(async () => {
  page = openPage()
  // Each test is another page.
  vi.resetModules()
  ;({ endRequest, endSave, hold, holdOf, replaceHold } = await import('./holds'))
  ;({ queue } = await import('./testDevice'))
})

const record = { _id: id('n'), name: 'Near miss' }
const photo = { _id: id('p'), name: 'Photo', ownerEntityRefs: [{ _id: id('n') }] }
const set = { _id: id('s'), name: 'Set', ncrRefs: [{ _id: id('n') }] }
const held = (method: string, path: string, data: object) =>
  newRecord({ method, url: `${tulan}/${path}`, headers: {}, data }, 'ayse')
const ofNearMiss = () => held('POST', 'near-miss', record)
const ofPhoto = () => held('POST', 'resource/managed-resource', photo)
const ofSet = (fields = {}) => held('PUT', 'non-conformity-set', { ...set, ...fields })

const save = {}
const keep = (...records: Parameters<typeof hold>[0]) => hold(records, [save], () => {})
/** Settles once the device has all of it. */
const areKept = () => replaceHold(held('POST', 'zone', {}), async () => {})
function begin(one: Hold | undefined): Hold {
  one!.isSent = true
  return one!
}
async function left(): Promise<unknown[]> {
  // This waits in the same turn as the stores, so nothing is still being written when the page
  // closes.
  await areKept()
  page.close()
  await takeOverLeft()
  return (await getQueuedRequests()).map(({ data }) => (data as { name: string }).name)
}

test('what a page has not sent yet is queued once it is closed, and others wait for that', async () => {
  keep(ofNearMiss(), ofPhoto())
  await areKept()
  expect(await takeOverLeft()).toBe(false)
  const isLeft = awaitLeft()
  page.close()
  expect(await isLeft).toBe(true)
  expect(await left()).toEqual(['Near miss', 'Photo'])
})

test('nothing is left of a request that has ended, nor of what a save has not come to', async () => {
  const [nearMiss, , ownSet] = keep(ofNearMiss(), ofPhoto(), ofSet())
  await areKept()
  expect(page.hasLock()).toBe(true)
  endRequest(begin(nearMiss), true)
  endRequest(begin(ownSet), true)
  endSave(save)
  await vi.waitFor(() => expect(page.hasLock()).toBe(false))
  expect(await getQueuedRequests()).toEqual([])
})

test('nobody gets what a busy device is about to remove', async () => {
  const [nearMiss] = keep(ofNearMiss())
  await areKept()
  const isLeft = awaitLeft()
  // No hold belongs to this save, so none goes. `endRequest` below empties the holds at once, but
  // its removal waits behind the step of 100 ms, and the lock has to outlast both.
  endSave({})
  void replaceHold(ofPhoto(), () => new Promise((resolve) => setTimeout(resolve, 100)))
  endRequest(begin(nearMiss), true)
  expect(await isLeft).toBe(false)
})

test('nobody gets what the device fails to remove at first', async () => {
  const [nearMiss] = keep(ofNearMiss())
  await areKept()
  const isLeft = awaitLeft()
  vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    throw new DOMException('The connection is lost', 'UnknownError')
  })
  // A failed removal leaves the id in `ended`, so the lock stays until another try, after
  // `retryTime`, has succeeded.
  endRequest(begin(nearMiss), true)
  expect(await isLeft).toBe(false)
  expect(await getQueuedRequests()).toEqual([])
})

test('what the device fails to remove is gone before the rest of the save is sent', async () => {
  const [nearMiss] = keep(ofNearMiss(), ofPhoto())
  await areKept()
  vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    throw new DOMException('The connection is lost', 'UnknownError')
  })
  endRequest(begin(nearMiss), true)
  await areKept()
  await vi.waitFor(async () => expect(await heldWrites()).toHaveLength(1))
  expect(await left()).toEqual(['Photo'])
})

test.each(['begun', 'done'])(
  'what the device gives up once it has %s takes no other entry along',
  async (when) => {
    const add = IDBObjectStore.prototype.add
    vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementationOnce(function (this: IDBObjectStore, value) {
      const adding = add.call(this, value)
      // Both ways roll the entry back, after which Zone may get its id. In the second, `add` has
      // already given out that id: had the hold taken it, ending the near miss would delete Zone.
      if (when === 'begun') this.transaction.abort()
      else adding.addEventListener('success', () => this.transaction.abort())
      return adding
    })
    const [nearMiss] = keep(ofNearMiss())
    await areKept()
    await queue('POST', 'zone', { _id: id('z'), name: 'Zone' })
    endRequest(begin(nearMiss), true)
    expect(await left()).toEqual(['Zone'])
  },
)

test('a refused record takes along what names it', async () => {
  const [nearMiss] = keep(
    ofNearMiss(),
    ofPhoto(),
    ofSet(),
    held('PUT', 'zone', { _id: id('z'), name: 'Zone' }),
  )
  await areKept()
  // Photo names the refused record in `ownerEntityRefs` and the set in `ncrRefs`, so both go with
  // it.
  endRequest(begin(nearMiss), false)
  expect(await left()).toEqual(['Zone'])
})

test('what is queued stands where its newest hold was: an inspection comes after its last finding', async () => {
  const [first] = keep(ofSet({ name: 'Old set' }))
  // This runs before the first store step, which then finds its hold gone: the old set never
  // reaches the device. If Near miss gets id 1, the new set 2 and Zone 3, the queued set is put at
  // 2 and so comes before Zone.
  keep(ofNearMiss(), ofSet())
  expect(first!.saves.size).toBe(1)
  begin(holdOf(ofSet()))
  await queue('POST', 'zone', { _id: id('z'), name: 'Zone' })
  await queue('PUT', 'non-conformity-set', { ...set, name: 'Queued set' })
  expect(await left()).toEqual(['Near miss', 'Queued set', 'Zone'])
})

test('what two saves are going to send is kept until both have ended', async () => {
  keep(ofSet())
  const other = {}
  // The new hold takes over the save of the one it replaces and so has two: ending `other` leaves
  // one, ending `save` none.
  hold([ofSet()], [other], () => {})
  endSave(other)
  expect(holdOf(ofSet())).toBeDefined()
  endSave(save)
  expect(holdOf(ofSet())).toBeUndefined()
})
