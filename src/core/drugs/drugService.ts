import { rest } from '@/core/http/myrest'
import { once } from '@/core/once'

export interface Drug {
  _id: string
  name: string
  /** `_id` and `name` again, as select lists read them. */
  id: string
  text: string
}

/** The drug reference list. */
export const loadDrugs = once(async (): Promise<Drug[]> => {
  const drugs = await rest<Drug[]>({ method: 'GET', root: 'tulan', segments: ['reference', 'drugs'] })
  return drugs.map((drug) => ({ ...drug, id: drug._id, text: drug.name }))
})

/** The same, but empty when it can't be read. */
export const drugs = (): Promise<Drug[]> => loadDrugs().catch(() => [])
