import type { Session } from '../session.ts'

/**
 * What a `scripts/bench/<name>.bench.ts` exports by default: it answers with a table, row by row.
 *
 * @example
 * export default (async (session) => ({ agenda: await firstVisit(session, agendaPage) })) satisfies Measurement
 */
export type Measurement = (session: Session) => Promise<Record<string, Record<string, number | string>>>

export const median = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** A figure beside the most that it should be. */
export const withGoal = (value: number, goal?: number): number | string =>
  goal === undefined ? value : `${value} (goal ${goal}${value > goal ? ', MISSED' : ''})`
