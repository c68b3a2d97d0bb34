/*
 * Supplies the parameters for three proxy states; the two that lead to an incident take their ids
 * from a stored analysis listed under ISHIKAWA.
 */
import { defineWalkHints, type Samples } from '../walk/hints.ts'

interface Analysis {
  _id: string
  content: { items: { _id: string }[] }
}

const ofAnIncident = ({ first }: Samples) =>
  first<Analysis>('root-cause', { rootCauseCategoryListIds: ['ISHIKAWA'] })

export default defineWalkHints({
  'root-cause-proxy-state': {
    leadsTo: 'incident',
    params: async (samples) => ({ rootCauseId: (await ofAnIncident(samples))?._id }),
  },
  'root-cause-leaf-proxy-state': {
    leadsTo: 'incident',
    // An empty items list gives undefined, as does a missing analysis.
    params: async (samples) => ({ rootCauseLeafId: (await ofAnIncident(samples))?.content.items[0]?._id }),
  },
  'root-cause-category-item': { params: { rootCauseCategoryListId: 'GENERAL', itemId: 'JOB' } },
})
