/*
 * Follows files through the upload queue: their turns, retries and cancelling, and the event that
 * says a record has its files. The queue is module state that outlives a test, so what is left in
 * it is cancelled before the next one. Requests land in `sent` in the order they were made, and
 * the tests answer them by index.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { events } from '@/ui/events'
import { fakeUploads, type SentFile } from './fakeUploads'
import { type FileToSend, uploads } from './uploads'

const onStored = vi.fn<(answer: unknown) => void>()
const photo = (name: string, ownerId = 'incident'): FileToSend => ({
  name,
  ownerIds: [ownerId],
  segments: ['resource', 'binary-resource'],
  file: new File(['x'], name),
  fieldName: 'resource',
  onStored,
})
const listed = () => uploads.list.map(({ file, state }) => `${file.name} ${state}`)
/**
 * A timer fires after the pending promise steps, so by then the queue has handed on its free
 * turns.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

const completed: string[] = []
events.on('UploadFileCompleted', ({ ownerId }) => completed.push(ownerId))

let sent: SentFile[]
beforeEach(() => {
  sent = fakeUploads()
  completed.splice(0)
  onStored.mockClear()
  // Cancelling removes from the list, so the loop walks a copy; otherwise it would skip entries.
  for (const upload of [...uploads.list]) uploads.cancel(upload)
})

it('sends a few files at a time, and says once that the record has them', async () => {
  const done = uploads.start(['a', 'b', 'c', 'd'].map((name) => photo(name)))
  const settled = vi.fn<() => void>()
  void uploads.settled('incident').then(settled)
  await settle()
  expect(sent).toHaveLength(3)
  for (const index of [0, 1, 2]) sent[index]!.answer(200, { _id: index })
  await settle()
  // Three files are stored, but `d` still runs for the same record, which holds the event back.
  expect([listed(), completed]).toEqual([['d running'], []])
  expect(settled).not.toHaveBeenCalled()

  sent[3]!.answer(200, { _id: 3 })
  await done
  expect(onStored.mock.calls).toEqual([0, 1, 2, 3].map((_id) => [{ _id }]))
  await settle()
  expect([listed(), completed]).toEqual([[], ['incident']])
  expect(settled).toHaveBeenCalledOnce()
})

it('keeps a file that failed until it is stored or given up', async () => {
  const done = uploads.start([photo('a'), photo('b')])
  await settle()
  sent[0]!.answer(500)
  sent[1]!.answer(500)
  const [first, second] = await done
  expect([listed(), completed]).toEqual([['a failed', 'b failed'], []])
  // A failed file is no longer on its way, so this settles although both are still listed.
  await uploads.settled('incident')

  const leaving = new Event('beforeunload', { cancelable: true })
  window.dispatchEvent(leaving)
  expect(leaving.defaultPrevented).toBe(true)

  uploads.cancel(second!)
  const again = uploads.retry(first!)
  await settle()
  expect((sent[2]!.form.get('resource') as File).name).toBe('a')
  sent[2]!.answer(200)
  await again
  expect([listed(), completed]).toEqual([[], ['incident']])
})

it('has the lists read again where the server may have a file that was stopped', async () => {
  void uploads.start([photo('a')])
  await settle()
  // 9 of 9 is 100 percent, and only at that point does a cancelled file count as possibly stored.
  sent[0]!.progress(9, 9)
  uploads.cancel(uploads.list[0]!)
  await settle()
  expect([sent[0]!.aborted, listed(), completed]).toEqual([true, [], ['incident']])
})

it('sends again what failed for a record, and says whether the server has it', async () => {
  const done = uploads.start([photo('a')])
  await settle()
  sent[0]!.answer(500)
  await done
  // Request 0 was the first try, so each round answers the next one; a file that fails again stays
  // listed for the following round.
  for (const [index, status, isComplete] of [
    [1, 500, false],
    [2, 200, true],
  ] as const) {
    const finished = uploads.finish('incident')
    await settle()
    sent[index]!.answer(status)
    expect(await finished).toBe(isComplete)
  }
})

it('stops a file on its way, and one that waits for its turn', async () => {
  const done = uploads.start(['a', 'b', 'c', 'd', 'e'].map((name) => photo(name, 'other')))
  await settle()
  // The later index goes first, because removing `a` would shift `d` to 2. When `a` frees its
  // turn, `d` takes it without sending and passes it to `e`, so `sent` holds `a`, `b`, `c` and
  // `e`.
  uploads.cancel(uploads.list[3]!)
  uploads.cancel(uploads.list[0]!)
  await settle()
  expect([sent[0]!.aborted, listed()]).toEqual([true, ['b running', 'c running', 'e running']])
  for (const file of sent.slice(1)) file.answer(200)
  expect((await done).map(({ state }) => state)).toEqual([
    'cancelled',
    'stored',
    'stored',
    'cancelled',
    'stored',
  ])
})
