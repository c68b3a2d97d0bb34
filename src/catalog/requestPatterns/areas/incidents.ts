import type { RequestPatterns } from '../requestPattern'

export const incidents: RequestPatterns = {
  completeNcr: { request: 'GET:/tulan/non-conformity/<any>/complete', toast: true },
  createEvidence: { request: 'POST:/tulan/evidence', toast: true, analytics: true },
  createNonConformity: { request: 'POST:/tulan/non-conformity', toast: true },
  deleteEvidence: { request: 'DELETE:/tulan/evidence/<any>', toast: true, overlay: true, analytics: true },
  deleteIncident: { request: 'DELETE:/tulan/incident/<any>', toast: true, overlay: true, analytics: true },
  deleteNearMiss: { request: 'DELETE:/tulan/near-miss/<any>', toast: true, overlay: true, analytics: true },
  deleteNonConformity: {
    request: 'DELETE:/tulan/non-conformity/<any>',
    except: '<any>?byPassApproval',
    overlay: true,
  },
  deleteNonConformitySet: { request: 'DELETE:/tulan/non-conformity-set/<any>', overlay: true },
  deleteTimelineItem: {
    request: 'DELETE:/tulan/timeline-item/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  listIncidents: { request: 'GET|POST:/tulan/incident/query/report', overlay: true },
  listNonConformities: { request: 'GET|POST:/tulan/non-conformity/query/report', overlay: true },
  nonconformityImport: {
    request: 'POST:/tulan/preventive/<id>/nonconformity-import',
    toast: true,
    analytics: true,
  },
  nonconformityImportComplete: {
    request: 'POST:/tulan/nonconformity/import/bulk',
    toast: true,
    analytics: true,
  },
  saveIncident: { request: 'POST|PUT:/tulan/incident', toast: true, analytics: true },
  saveNearMiss: { request: 'POST|PUT:/tulan/near-miss', toast: true, analytics: true },
  saveNonConformitySet: { request: 'POST|PUT:/tulan/non-conformity-set', toast: true, analytics: true },
}
