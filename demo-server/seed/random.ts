/** The same numbers from 0 to 1 for the same seed, so that sample data never changes by itself. */
export function randomNumbers(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let value = Math.imul(state ^ (state >>> 15), 1 | state)
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value
    return ((value ^ (value >>> 14)) >>> 0) / 4294967296
  }
}

export interface Random {
  number(from: number, to: number): number
  pick<Kind>(list: readonly Kind[]): Kind
  chance(share: number): boolean
}

export function random(seed: number): Random {
  const next = randomNumbers(seed)
  const number = (from: number, to: number) => from + Math.floor(next() * (to - from + 1))
  return {
    number,
    pick: (list) => list[number(0, list.length - 1)]!,
    chance: (share) => next() < share,
  }
}

export const day = 86_400_000
export const minute = 60_000
export const daysAgo = (days: number): number => Date.now() - days * day
export const yearsAgo = (years: number): number => Date.now() - Math.round(years * 365.25 * day)

/** An hour of a day so many days ago, or still to come; nothing happens on Sundays. */
export function at(days: number, hour = 9, minutes = 0): number {
  const date = new Date()
  date.setHours(hour, minutes, 0, 0)
  date.setDate(date.getDate() - days)
  if (date.getDay() === 0) date.setDate(date.getDate() - 1)
  return date.getTime()
}
