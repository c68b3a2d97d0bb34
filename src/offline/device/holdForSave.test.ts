/*
 * Follows two writes from `holdForSave` to `getQueuedRequests`: they stay out of the queue while
 * the fake page has its lock, and show up once `close` drops it. The third argument is the save's
 * promise, whose end lets go of what was not queued.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { holdForSave } from './enqueue'
import { getQueuedRequests } from './queue'
import { id, queue, tulan, useDevice } from './testDevice'

useDevice()

/** The locks of one page, which `close` gives up. */
function openPage() {
  // `close` only empties this set: work that is running goes on, but `query` no longer reports its
  // name.
  const held = new Set<string>()
  vi.stubGlobal('navigator', {
    locks: {
      query: async () => ({ held: [...held].map((name) => ({ name })) }),
      async request(name: string, work: () => Promise<unknown>) {
        held.add(name)
        await work().finally(() => held.delete(name))
      },
    },
  })
  return { close: () => held.clear() }
}

let page: ReturnType<typeof openPage>
beforeEach(() => void (page = openPage()))

const record = { _id: id('n'), name: 'Near miss' }
const write = (path: string, data: object) => ({ method: 'POST', url: `${tulan}/${path}`, headers: {}, data })
const photo = { _id: id('p'), name: 'Photo' }
const writes = [write('near-miss', record), write('resource/managed-resource', photo)]
const names = async () => (await getQueuedRequests()).map(({ data }) => (data as { name: string }).name)

test('what a save still has to send is queued once its page is closed', async () => {
  await holdForSave(writes, 'ayse', new Promise(() => {}))
  expect(await names()).toEqual([])
  page.close()
  expect(await names()).toEqual(['Near miss', 'Photo'])
})

test('what the save queues itself keeps its place, and the rest goes when the save ends', async () => {
  let end = () => {}
  await holdForSave(writes, 'ayse', new Promise<void>((resolve) => (end = resolve)))
  await queue('POST', 'zone', { _id: id('z'), name: 'Zone' })
  await queue('POST', 'near-miss', record)
  expect(await names()).toEqual(['Near miss', 'Zone'])
  end()
  // Letting go takes steps that `end` does not wait for, so this is tried again. Closing the page
  // would bring up Photo as a third name if it were still held.
  await vi.waitFor(async () => {
    page.close()
    expect(await names()).toEqual(['Near miss', 'Zone'])
  })
})
