/*
 * Works out which services a company lacks, as notices with a message, a button and a permission.
 * The result is empty when the jobs can't be read, one general notice when there are no jobs, and
 * otherwise a notice for each enabled module whose service the company isn't given.
 */
import type { ModuleId, RightCondition } from '@/catalog'
import type { Company } from '@/core/companies/company'
import type { SessionUser } from '@/core/session/sessionUser'

/** Says that a company lacks a service, and who may set it up. */
export interface ServiceNotice {
  message: string
  button: string
  permission: RightCondition
}

const forScope: Omit<ServiceNotice, 'message'> = {
  button: 'company-main.DEFINE_SCOPE_OF_WORK',
  permission: { allOf: ['UI_GENERAL_CREATE', 'JOB_CREATE'] },
}
const forConcept: typeof forScope = { button: 'company-main.DEFINE_CONTRACT', permission: 'JOB_CREATE' }

/**
 * The notices appear in the order of this list, as the filter below keeps it.
 */
const services: (ServiceNotice & { module: ModuleId; isGiven(company: Company): boolean })[] = [
  {
    ...forScope,
    module: 'HEALTHCARE',
    message: 'company-main.NO_OCCUPATIONAL_HEALTH_SERVICE_SET',
    isGiven: (company) => company.hasContractScope('OCCUPATIONALHEALTH'),
  },
  {
    ...forScope,
    module: 'SAFETY',
    message: 'company-main.NO_OCCUPATIONAL_SAFETY_SERVICE_SET',
    isGiven: (company) => company.hasContractScope('OCCUPATIONALSAFETY'),
  },
  {
    ...forConcept,
    module: 'PHARMACOVIGILANCE',
    message: 'company-main.NO_SERVICE_FOR_ADVERSE_REACTIONS',
    isGiven: (company) => company.hasConceptContracted('ADVERSEREACTION'),
  },
  {
    ...forConcept,
    module: 'LITERATURE_SCAN',
    message: 'company-main.NO_LITERATURE_SCAN_SERVICE_SET',
    isGiven: (company) => company.hasConceptContracted('LITERATURE'),
  },
]

export const noJobsNotice: ServiceNotice = {
  message: 'company-main.NO_SERVICE_SET_UP_HERE',
  button: 'company-main.SET_UP_SERVICE',
  permission: 'JOB_CREATE',
}

/** Nothing is said of a company whose jobs the user can't read. */
export function missingServices(company: Company, user: SessionUser): ServiceNotice[] {
  if (!company.jobs) return []
  // Stands before the check of modules, so a company without jobs gets this notice even if none of
  // the modules above is enabled.
  if (!company.hasJobs()) return [noJobsNotice]
  // With HEALTHCARE and SAFETY enabled and a contract for safety alone, just the healthcare notice
  // is left.
  return services.filter(({ module, isGiven }) => user.isModuleEnabled(module) && !isGiven(company))
}
