import type { RequestPatterns } from '../requestPattern'

export const inspections: RequestPatterns = {
  createChecklistSpec: {
    request: 'POST|PUT:/tulan/checklist-spec',
    toast: true,
    overlay: true,
    analytics: true,
  },
  createChemical: { request: 'POST:/tulan/chemical-product', toast: true, analytics: true },
  createEquipmentMaintenance: { request: 'POST:/tulan/equipmentMaintenance', toast: true, analytics: true },
  createMachinery: { request: 'POST:/tulan/machinery', toast: true, analytics: true },
  createPpeItem: { request: 'POST:/tulan/ppe-item', toast: true, analytics: true },
  createPpeSpec: { request: 'POST:/tulan/ppe-spec', toast: true, analytics: true },
  deleteChecklistSpec: {
    request: 'DELETE:/tulan/checklist-spec/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteChemical: {
    request: 'DELETE:/tulan/chemical-product/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteEquipmentMaintenance: {
    request: 'DELETE:/tulan/equipmentMaintenance/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteInspection: { request: 'DELETE:/tulan/inspection/<id>', toast: true, overlay: true, analytics: true },
  deleteMachinery: { request: 'DELETE:/tulan/machinery/<any>', toast: true, analytics: true },
  deleteMeasurement: {
    request: 'DELETE:/tulan/measurements/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deletePpeItem: { request: 'DELETE:/tulan/ppe-item/<any>', toast: true, overlay: true, analytics: true },
  deletePpeSpec: { request: 'DELETE:/tulan/ppe-spec/<any>', toast: true, overlay: true, analytics: true },
  saveInspection: { request: 'POST|PUT:/tulan/inspection', toast: true, analytics: true },
  saveInspectionChecklistItem: {
    request: 'POST|PUT:/tulan/inspection-checklist-item',
    toast: true,
    analytics: true,
  },
  saveMeasurements: { request: 'POST:/tulan/measurements', toast: true, analytics: true },
  savePpe: { request: 'POST:/tulan/company/<any>/ppes', toast: true, analytics: true },
}
