import type { Session } from '../session.ts'

/** A running server, and a browser for it. */
export type Measured = Omit<Session, 'close'>

/**
 * What a `scripts/bench/<name>.bench.ts` exports by default: it answers with a table, row by row.
 *
 * @example
 * export default (async (session) => ({ agenda: await firstVisit(session, agendaPage) })) satisfies Measurement
 */
export type Measurement = (session: Measured) => Promise<Record<string, Record<string, number | string>>>

/** Among the tests, which only see whether every measurement still works. */
export const isOnce = process.env.BENCH_ONCE === 'true'

/** How often to measure. */
export const repeat = (count: number): number => (isOnce ? 1 : count)

export const median = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** A figure beside the most that it should be. */
export const withGoal = (value: number, goal?: number): number | string =>
  goal === undefined ? value : `${value} (goal ${goal}${value > goal ? ', MISSED' : ''})`
