/*
 * Settles overlapping calls by hand, out of order, to check that a superseded call gives undefined
 * whether it succeeds or fails.
 */
import { expect, test } from 'vitest'
import { latest } from './latest'

test('of running calls only the newest one answers or fails', async () => {
  const settle: { [name: string]: { resolve(answer: string): void; reject(failure: Error): void } } = {}
  const load = latest(
    (name: string) => new Promise<string>((resolve, reject) => (settle[name] = { resolve, reject })),
  )
  const answers = [load('one'), load('two'), load('three')]
  settle.three!.resolve('arrives first')
  settle.one!.resolve('arrives late')
  settle.two!.reject(new Error('fails late'))
  expect(await Promise.all(answers)).toEqual([undefined, undefined, 'arrives first'])

  // No newer call has been made this time, so the failure reaches the caller.
  const failing = load('four')
  settle.four!.reject(new Error('fails'))
  await expect(failing).rejects.toThrow('fails')
})
