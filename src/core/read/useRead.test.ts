/*
 * Checks which answers `useRead` takes, when it reads again and what it logs. `start` keeps the
 * `resolve` and `reject` of each read in `calls`, so a test can answer in whatever order it likes;
 * `calls[0]` is the first read the source allowed.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useRead } from './useRead'

/** A read of an id, whose answers the test gives. */
function start(first?: string) {
  const id = ref(first)
  const unrelated = ref(0)
  const calls: { resolve(answer: string): void; reject(failure: unknown): void }[] = []
  const scope = effectScope()
  const read = scope.run(() =>
    useRead(
      () => unrelated.value >= 0 && id.value !== undefined && { id: id.value },
      () => new Promise<string>((resolve, reject) => calls.push({ resolve, reject })),
    ),
  )!
  return { id, unrelated, calls, read, scope }
}
/**
 * A failure with this mark has already been reported, so `useRead` doesn't log it.
 */
const told = { _ignorable: true }

it('waits for its source, and reads again only when that has other contents', async () => {
  const { id, unrelated, calls, read } = start()
  expect(read.isLoading).toBe(false)
  id.value = 'a'
  await nextTick()
  calls[0]!.resolve('A')
  // The source runs again and gives a new object, but its JSON is still {"id":"a"}, so nothing is
  // read.
  unrelated.value++
  await nextTick()
  expect([calls.length, read.data]).toEqual([1, 'A'])
  id.value = 'b'
  await nextTick()
  expect(read).toMatchObject({ data: undefined, isLoading: true })
})

it('takes neither a late answer nor a late failure, nor anything once the screen is gone', async () => {
  const { calls, read, scope } = start('a')
  void read.reload()
  void read.reload()
  // The read at the start and two reloads make three calls; only the third is the newest, whatever
  // the order of the answers.
  calls[2]!.resolve('new')
  calls[0]!.resolve('old')
  calls[1]!.reject(told)
  await nextTick()
  expect(read).toMatchObject({ data: 'new', hasFailed: false, isLoading: false })
  const last = read.reload()
  // Stopping the scope raises the counter, which makes the running read an old one.
  scope.stop()
  calls[3]!.resolve('too late')
  await last
  expect(read.data).toBe('new')
})

it('has no data after a failure until it is tried again, and logs only faults of the code', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { calls, read } = start('a')
  calls[0]!.resolve('A')
  await nextTick()
  for (const failure of [told, new TypeError('typo')]) {
    const again = read.reload()
    calls.at(-1)!.reject(failure)
    await again
    expect(read).toMatchObject({ data: undefined, hasFailed: true, isLoading: false })
  }
  // Two failures, one log: only the `TypeError` lacks the mark.
  expect(logged).toHaveBeenCalledOnce()
  const refused = read.reload()
  calls.at(-1)!.reject({ ...told, status: 403 })
  await refused
  expect(read).toMatchObject({ hasFailed: true, isRefused: true })
  const again = read.reload()
  calls.at(-1)!.resolve('B')
  await again
  expect(read).toMatchObject({ data: 'B', hasFailed: false, isRefused: false })
})
