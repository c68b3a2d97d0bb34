/*
 * Gives route parameters for a walk through the inspection pages; one route waits for a lookup of
 * the first checklist item and takes its `_id`.
 */
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  inspection: { params: { inspectionChecklistIdToFocus: null } },
  'company.newInspection': { params: { inspectionTemplate: null } },
  'company.inspection-new': { leadsTo: 'company.newInspection', params: { inspectionTemplate: null } },
  'inspection-proxy-state': {
    leadsTo: 'inspection',
    params: async ({ first }) => ({
      inspectionChecklistItemId: (await first('inspection-checklist-item'))?._id,
    }),
  },
})
