import { rest } from '@/core/http/myrest'
import { once } from '@/core/once'

export interface AtcCode {
  _id: string
  name?: string
  /** `_id` again, as select lists read it. */
  id: string
}

const load = once(async (): Promise<AtcCode[]> => {
  const codes = await rest<AtcCode[]>({
    method: 'POST',
    root: 'tulan',
    segments: ['pharma', 'atc', 'query'],
    data: {},
  })
  return codes.map((code) => ({ ...code, id: code._id }))
})

/** The ATC codes; empty when they can't be read. */
export const atcCodes = (): Promise<AtcCode[]> => load().catch(() => [])
