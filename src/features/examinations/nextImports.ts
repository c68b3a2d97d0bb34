import type { NextStep } from '@/framework/importScreen'

/** What a company that brings its examinations along usually imports next. */
export const nextImports: NextStep[] = [
  { name: 'ACTIONS.BATCH.TRAINING', sref: 'company.training-import', module: 'TRAINING' },
  { name: 'RISK_ASSESSMENT.ACTIONS.BATCH', sref: 'company.riskassessment-import', module: 'RISK_ASSESSMENT' },
  { name: 'MACHINERY.TITLE_UPLOAD_WORK_EQ', sref: 'company.machinery-import', module: 'MACHINERY' },
  { name: 'PREVENTIVE.ACTIONS.BATCH_IMPORT', sref: 'company.preventive-import', module: 'PREVENTIVE' },
  { name: 'CALL_TO_ACTION.ASSIGN_EMPLOYEE_SETS', sref: 'company.stdGroup', module: 'COMMITEE' },
]
