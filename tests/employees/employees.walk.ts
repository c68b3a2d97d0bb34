/*
 * Exports walk hints under two keys, with null for every parameter they list.
 */
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'company.appointment': {
    params: { examTypeId: null, examTypeName: null, companyName: null, employeeId: null, employeeName: null },
  },
  'company.riskGroup': { params: { riskGroupId: null } },
})
