import type { RequestPatterns } from '../requestPattern'

export const subcontractors: RequestPatterns = {
  createSubcontractor: { request: 'POST:/tulan/subcontractor', toast: true, analytics: true },
  createSubcontractorEmployee: {
    request: 'POST:/tulan/subcontractor-employee',
    toast: true,
    analytics: true,
  },
  createSubcontractorJob: { request: 'POST:/tulan/subcontractor-job', toast: true, analytics: true },
  createSubcontractorJobTrainingSpec: {
    request: 'POST:/tulan/subcontractor-job-training-spec',
    toast: true,
    analytics: true,
  },
  createSubcontractorMachinery: {
    request: 'POST:/tulan/subcontractor-machinery',
    toast: true,
    analytics: true,
  },
  deleteSubcontractor: {
    request: 'DELETE:/tulan/subcontractor/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteSubcontractorEmployee: {
    request: 'DELETE:/tulan/subcontractor-employee/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteSubcontractorJob: {
    request: 'DELETE:/tulan/subcontractor-job/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteSubcontractorJobTrainingSpec: {
    request: 'DELETE:/tulan/subcontractor-job-training-spec/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteSubcontractorMachinery: {
    request: 'DELETE:/tulan/subcontractor-machinery/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteUserSubcontractor: {
    request: 'DELETE:/tulan/user/subcontractor-user<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  saveSubcontractorEmployeesTransfer: {
    request: 'POST|PUT:/tulan/subcontractor-employee/transfer-employees',
    overlay: true,
    analytics: true,
  },
}
