/*
 * Adds three query words for metric and one for report-spec.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    metric: ['specIds', 'validOnDateFrom', 'validOnDateTo'],
    'report-spec': ['reportPathIds'],
  },
})
