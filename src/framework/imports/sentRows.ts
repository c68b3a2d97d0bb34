import { shallowReactive } from 'vue'
import { myrest } from '@/core/http/myrest'
import type { RestCall, RestResult } from '@/core/http/types'

/** Rows that the server has, or may have because its answer was lost: a correction would not reach it. */
export const sentRows = shallowReactive(new WeakSet<object>())

/**
 * Sends rows of an import, which can't be corrected from then on unless the server refuses them.
 *
 * @example const { ok } = await sendRows(employees, { method: 'POST', root: 'tulan', segments, data: employees })
 */
export async function sendRows<Answer>(rows: readonly object[], call: RestCall): Promise<RestResult<Answer>> {
  const answer = await myrest<Answer>(call)
  if (answer.ok || answer.mayBeDone) for (const row of rows) sentRows.add(row)
  else if (answer.status > 0) for (const row of rows) sentRows.delete(row)
  return answer
}
