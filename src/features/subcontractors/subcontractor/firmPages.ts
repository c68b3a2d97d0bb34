import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { Subcontractor } from './subcontractor'
import type { FirmAccounts } from './subcontractorUser'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** The firm of every page below the state `subcontractor`. */
    subcontractor: Subcontractor
  }
}

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /**
     * On a firm's page while it is viewed. Accounts have the order 10, jobs 20, employees 30, machines 40,
     * documents 50, incidents, findings and actions 60 to 80, fines 90.
     */
    'subcontractor.sections': { subcontractor: Subcontractor; accounts: FirmAccounts }
  }
}

/** The trail of a firm's page, and the beginning of that of every page below it. */
export const addFirm = (firm: Subcontractor) =>
  breadcrumbService
    .addRootItem('SUBCONTRACTOR.ALL', 'subcontractors')
    .addEntityName(firm, 'subcontractor.main', { subcontractorId: firm._id })
