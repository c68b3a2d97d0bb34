import type { InterfaceName } from './interfaceNames'

/** Archivable, of a tenant, with its maker and the time. */
export const kept: InterfaceName[] = [
  'ArchivableEntity',
  'CreatedByActorEntity',
  'CreationDatedEntity',
  'MultipleOrSingleOwnerIdOwningEntity',
  'OwnableEntity',
]

export const named: InterfaceName[] = ['Nameable', 'NameableEntity']
/** With a reference number of the server. */
export const numbered: InterfaceName[] = ['GeneratedUniquelyNameable', 'UniquelyNameable']
export const usual: InterfaceName[] = [...kept, ...named, ...numbered]

export const ofCompany: InterfaceName[] = ['CompanyRelatedEntity', 'SingleOrMultipleCompanyRelatedEntity']
export const ofCompanies: InterfaceName[] = [
  'MultipleCompanySpanningEntity',
  'SingleOrMultipleCompanyRelatedEntity',
]

/** Others may be allowed, one by one, to change and delete it. */
export const approved: InterfaceName[] = [
  'AuthorizationDelegationOwningEntity',
  'DeleteAuthorizationRequiringEntity',
  'ModifyAndDeleteAuthorizationRequiringEntity',
]

export const inArea: InterfaceName[] = [
  'DepartmentRelatedEntity',
  'LocationRelatedEntity',
  'ZoneRelatedEntity',
]
export const withMachines: InterfaceName[] = ['MachineryRelatedEntity', 'MultipleMachineryRelatedEntity']

/** Printed on a label. */
export const labelled: InterfaceName[] = ['QrCodeable', 'UniquenameQrCodeable']
export const withAttendees: InterfaceName[] = [
  'MultipleAttendeeHavingEntity',
  'SingleOrMultipleAttendeeHavingEntity',
]

/** Required of groups of employees, against a risk. */
export const requirement: InterfaceName[] = [
  'RequirementStrategyOwningEntity',
  'RiskMitigatingRequirementStrategyOwningEntity',
  'RiskResolvingEntity',
]

export const examination: InterfaceName[] = [
  ...usual,
  ...ofCompany,
  ...labelled,
  'AdmissionRegisterItem',
  'AssignableToActor',
  'DescriptionOwningEntity',
  'EmployeeRelatedEntity',
  'HealthcareAssessedEntity',
  'HealthStateOwner',
  'IbysExaminationRelatedEntity',
  'IbysRelatedEntity',
  'ManagedResourceOwner',
  'RestrictionsHavingEntity',
  'SensitiveEmployeeRelatedEntity',
  'StartAndEndTimedEntity',
  'StemmableEntity',
]
