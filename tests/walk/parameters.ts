import type { APIRequestContext } from '@playwright/test'
import type { PageState } from '../../scripts/names/client.ts'
import type { Params, Samples, WalkHint } from './hints.ts'

interface Sample {
  _id: string
  companyRef?: { _id: string }
  companyRefs?: { _id: string }[]
}

/** This account can't open the state; another one may. */
export class NotForAccount extends Error {}

/**
 * Finds the sample records that an account may see.
 *
 * @example
 * const zone = await samplesOf(page.request, server.store).first('zone')
 */
export function samplesOf(request: APIRequestContext, store: Samples['store']): Samples {
  async function first<Kind>(address: string, query = {}): Promise<Kind | undefined> {
    const answer =
      address === 'managing-entity'
        ? await request.get('/rest/tulan/managing-entity/mine')
        : await request.post(`/rest/tulan/${address}/query`, { data: { pageSize: 1, ...query } })
    if (answer.status() === 403) throw new NotForAccount(`may not list "${address}"`)
    if (!answer.ok()) return undefined
    const body = await answer.json()
    return (body.list ?? body)[0]
  }
  return { first, store }
}

/** Values for the parameters in a state's path: those of its hint, and ids of sample records. */
export async function fillParams(state: PageState, hint: WalkHint, samples: Samples): Promise<Params> {
  const given = typeof hint.params === 'function' ? await hint.params(samples) : hint.params
  const params: Params = { ...given }
  // A company that has such records shows more of a page than an empty one.
  const record = state.recordAddress ? await samples.first<Sample>(state.recordAddress) : undefined
  const companyId = (record?.companyRef ?? record?.companyRefs?.[0])?._id

  for (const { name, address } of state.params) {
    if (params[name] !== undefined) continue
    const id = (name === 'companyId' && companyId) || (address && (await samples.first(address))?._id)
    if (!id)
      throw new NotForAccount(
        address ? `finds no sample record at "${address}" for ":${name}"` : `has no value for ":${name}"`,
      )
    params[name] = id ?? null
  }
  return params
}
