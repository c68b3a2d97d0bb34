import type { ModuleCondition } from './conditions'

interface NextImport {
  name: string
  sref: string
  module: ModuleCondition
}

/** What a company that brings its records along usually imports next. An import's page offers some of them. */
export const nextImports = {
  riskAssessment: {
    name: 'RISK_ASSESSMENT.ACTIONS.BATCH',
    sref: 'company.riskassessment-import',
    module: 'RISK_ASSESSMENT',
  },
  machinery: {
    name: 'MACHINERY.TITLE_UPLOAD_WORK_EQ',
    sref: 'company.machinery-import',
    module: 'MACHINERY',
  },
  training: { name: 'ACTIONS.BATCH.TRAINING', sref: 'company.training-import', module: 'TRAINING' },
  preventive: {
    name: 'PREVENTIVE.ACTIONS.BATCH_IMPORT',
    sref: 'company.preventive-import',
    module: 'PREVENTIVE',
  },
  examination: {
    name: 'ACTIONS.BATCH.EXAMINATION',
    sref: 'company.mandatory-examination-import',
    module: 'MANDATORY_EXAM',
  },
  /** No import, but set up with them. */
  teams: { name: 'CALL_TO_ACTION.ASSIGN_EMPLOYEE_SETS', sref: 'company.stdGroup', module: 'COMMITEE' },
} satisfies Record<string, NextImport>

/**
 * The same import once more; the page asks for the company.
 *
 * @example { ...forAnotherCompany, sref: 'company.risk-import' }
 */
export const forAnotherCompany = {
  name: 'COMPANY.UPLOAD_FOR_ANOTHER',
  srefOpts: { companyId: null },
  module: 'MULTICOMPANY',
} as const
