import type { RequestPatterns } from '../requestPattern'

export const people: RequestPatterns = {
  createWorkplacePolicy: { request: 'POST:/tulan/workplace-policy', toast: true, analytics: true },
  deleteCustomEmployeeGroup: {
    request: 'DELETE:/tulan/custom-employee-group/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteEmployee: {
    request: 'DELETE:/tulan/employee/<any>',
    except: 'DELETE:/tulan/employee/<any>ppe<any>',
    toast: true,
    analytics: true,
  },
  deleteWorkplacePolicy: {
    request: 'DELETE:/tulan/workplace-policy/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  entityCapacityPlan: {
    request: 'POST:/tulan/capacity-plan/managing-entity',
    overlay: true,
    analytics: true,
  },
  exterpolateVisits: { request: 'GET:/tulan/exterpolate-visit/job/<any>', toast: true, analytics: true },
  getPandemyIntersection: {
    request: 'GET|POST:/tulan/employee/pandemic-entity-employees/query-by-entity/query-intersected',
    overlay: true,
  },
  getSchedule: { request: 'GET:/tulan/scheduleable/<any>/<any>', overlay: true },
  listEmployees: { request: 'GET|POST:/tulan/employee', toast: true, overlay: true },
  queryEmployees: { request: 'GET|POST:/tulan/employee/query', toast: true, overlay: true },
  readEmployee: { request: 'GET:/tulan/employee/<id>', toast: true },
  roleCapacityPlan: { request: 'POST:/tulan/capacity-plan/role/<any>', overlay: true, analytics: true },
  saveCompanyStdGroup: { request: 'POST|PUT:/tulan/company/<id>/stdgroup', toast: true, analytics: true },
  saveCustomEmployeeGroup: {
    request: 'POST|PUT:/tulan/custom-employee-group',
    toast: true,
    overlay: true,
    analytics: true,
  },
  saveDepartmentEmployees: { request: 'POST:/tulan/employee/department', toast: true, analytics: true },
  saveEmployee: { request: 'PUT:/tulan/employee', toast: true, analytics: true },
  saveEmployeeBulk: {
    request: 'POST:/tulan/company/<id>/employees',
    toast: true,
    overlay: true,
    analytics: true,
  },
  saveEmployeesTransfer: {
    request: 'POST|PUT:/tulan/employee/companyref',
    toast: true,
    overlay: true,
    analytics: true,
  },
  saveStdGroupEmployees: { request: 'POST:/tulan/employee/stdgroup', toast: true, analytics: true },
  unschedule: { request: 'PUT:/tulan/scheduleable/unschedule', toast: true },
  updateSchedulable: { request: 'POST:/tulan/scheduleable', toast: true },
  uploadEmployeesFromExcel: {
    request: 'POST:/tulan/company/<id>/employees/upload',
    toast: true,
    overlay: true,
  },
}
