/*
 * Gives defineWalkHints the parameters of the form and template routes, using the third metal
 * revision and null for formId or action elsewhere.
 */
import { sectorAssessmentId } from '../../demo-server/areas/risk/sectorAssessments.ts'
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  'form-detail': { params: { templateId: 'RSKDEG', formId: sectorAssessmentId('metal', 3) } },
  'company.form-detail': { params: { templateId: 'RSKDEG', formId: null } },
  'form-consolidate': { params: { templateId: 'RSKDEG', subTemplateId: 'metal' } },
  templates: { params: { action: null } },
})
