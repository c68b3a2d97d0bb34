import type { RequestPatterns } from '../requestPattern'

export const risks: RequestPatterns = {
  completePreventive: { request: 'GET:/tulan/preventive/<any>/complete', toast: true },
  createActionItem: { request: 'POST|PUT:/tulan/action-item', toast: true, overlay: true, analytics: true },
  createNewTemplate: {
    request: 'POST:/tulan/form-templates/import-from-filled',
    toast: true,
    overlay: true,
    analytics: true,
  },
  createPreventive: { request: 'POST:/tulan/preventive', toast: true, analytics: true },
  deleteActionItem: {
    request: 'DELETE:/tulan/action-item/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteForm: { request: 'DELETE:/tulan/form/<id>', toast: true },
  deletePreventiveAction: {
    request: 'DELETE:/tulan/preventive/<any>',
    except: '<any>?byPassApproval',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteRisk: { request: 'DELETE:/tulan/risk/<any>', toast: true, overlay: true, analytics: true },
  getAiSuggestions: {
    request: 'POST:/tulan/ai-new-ownable-entity-suggestion/suggest-preventives-from-llm',
    overlay: true,
  },
  listPreventives: { request: 'GET|POST:/tulan/preventive/query/report', overlay: true },
  preventiveImport: {
    request: 'POST:/tulan/preventive/<id>/preventive-import',
    toast: true,
    analytics: true,
  },
  preventiveImportComplete: { request: 'POST:/tulan/preventive/import/bulk', toast: true, analytics: true },
  readForm: { request: 'GET:/tulan/form/<id>', toast: true },
  reviseForm: { request: 'PUT:/tulan/form/revise', toast: true, overlay: true, analytics: true },
  riskEvalImport: { request: 'POST:/tulan/company/<id>/riskeval-import', toast: true, analytics: true },
  riskImport: { request: 'POST:/tulan/risk/<id>/risk-import', toast: true, analytics: true },
  riskImportComplete: { request: 'POST:/tulan/risk/import/bulk', toast: true, analytics: true },
  saveForm: { request: 'PUT:/tulan/form', toast: true, overlay: true, analytics: true },
  saveRisk: { request: 'POST|PUT:/tulan/risk', toast: true, analytics: true },
  setPreventiveDueDate: { request: 'PUT:/tulan/preventive/<any>/setDueDate', toast: true, analytics: true },
  updatePreventive: { request: 'PUT:/tulan/preventive', toast: true, analytics: true },
}
