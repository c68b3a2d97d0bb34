import { isRecord } from '@/core/http/calls'
import type { EntityQuery } from '@/core/records/types'
import type { StateDef } from '@/framework/router/stateDef'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** Which companies the page is about; empty for all of the user's. */
    companyQuery: EntityQuery
  }
}

export function readCompanyQuery(text = '{}'): EntityQuery {
  try {
    const query: unknown = JSON.parse(text)
    return isRecord(query) ? query : {}
  } catch {
    return {}
  }
}

/** For states whose address may hold a query as JSON. */
export const companyQuery: StateDef['resolve'] = {
  companyQuery: ({ params }) => readCompanyQuery(params.companyQuery),
}
