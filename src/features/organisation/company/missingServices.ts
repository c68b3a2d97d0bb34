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
  button: 'company-main.49bazfhmq4jv5qka6p',
  permission: { allOf: ['UI_GENERAL_CREATE', 'JOB_CREATE'] },
}
const forConcept: typeof forScope = { button: 'company-main.49bazfhmq4jv5qka6s', permission: 'JOB_CREATE' }

const services: (ServiceNotice & { module: ModuleId; isGiven(company: Company): boolean })[] = [
  {
    ...forScope,
    module: 'HEALTHCARE',
    message: 'company-main.49bazfhmq4jv5qka6o',
    isGiven: (company) => company.hasContractScope('OCCUPATIONALHEALTH'),
  },
  {
    ...forScope,
    module: 'SAFETY',
    message: 'company-main.49bazfhmq4jv5qka6q',
    isGiven: (company) => company.hasContractScope('OCCUPATIONALSAFETY'),
  },
  {
    ...forConcept,
    module: 'PHARMACOVIGILANCE',
    message: 'company-main.49bazfhmq4jv5qka6r',
    isGiven: (company) => company.hasConceptContracted('ADVERSEREACTION'),
  },
  {
    ...forConcept,
    module: 'LITERATURE_SCAN',
    message: 'company-main.49bazfhmq4jv5qka6u',
    isGiven: (company) => company.hasConceptContracted('LITERATURE'),
  },
]

export const noJobsNotice: ServiceNotice = {
  message: 'company-main.49bazfhmq4jv5qka7z',
  button: 'company-main.49bazfhmq4jv5qka6m',
  permission: 'JOB_CREATE',
}

/** Nothing is said of a company whose jobs the user can't read. */
export function missingServices(company: Company, user: SessionUser): ServiceNotice[] {
  if (!company.jobs) return []
  if (!company.hasJobs()) return [noJobsNotice]
  return services.filter(({ module, isGiven }) => user.isModuleEnabled(module) && !isGiven(company))
}
