import { entityService } from '@/core/records/entityService'
import { keptAnswers } from '@/core/records/keptAnswers'

export interface Drug {
  _id: string
  name: string
  /** `_id` and `name` again, as select lists read them. */
  id: string
  text: string
}

const keep = keptAnswers()

/** The drug reference list. */
export const loadDrugs = (): Promise<Drug[]> =>
  keep('', async () => {
    const drugs = await entityService.getReferenceList<Drug[]>('drugs')
    return drugs.map((drug) => ({ ...drug, id: drug._id, text: drug.name }))
  })

/** The same, but empty when it can't be read. */
export const drugs = (): Promise<Drug[]> => loadDrugs().catch(() => [])
