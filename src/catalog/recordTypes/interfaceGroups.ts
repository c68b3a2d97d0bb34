/*
 * Bundles interface names that record types tend to declare together. A record type may mix these
 * arrays with single names; registryEntry flattens them and drops duplicates, so overlapping
 * groups do no harm. It flattens one level only, so a group must spread other groups, not nest
 * them.
 */
import type { InterfaceName } from './interfaceNames'

/** Belongs to a tenant, can be archived, and knows who created it and when. */
export const tenantOwned: InterfaceName[] = [
  'ArchivableEntity',
  'CreatedByActorEntity',
  'CreationDatedEntity',
  'MultipleOrSingleOwnerIdOwningEntity',
  'OwnableEntity',
]

export const named: InterfaceName[] = ['Nameable', 'NameableEntity']
export const withReferenceNumber: InterfaceName[] = ['GeneratedUniquelyNameable', 'UniquelyNameable']
/**
 * Nine names: five from tenantOwned and two from each of the others. A type that lists it needs
 * none of the three again.
 */
export const standardRecord: InterfaceName[] = [...tenantOwned, ...named, ...withReferenceNumber]

export const ofCompany: InterfaceName[] = ['CompanyRelatedEntity', 'SingleOrMultipleCompanyRelatedEntity']
/**
 * Shares its second name with ofCompany; a type that used both would still get that name once.
 */
export const ofCompanies: InterfaceName[] = [
  'MultipleCompanySpanningEntity',
  'SingleOrMultipleCompanyRelatedEntity',
]

/** Other users can be granted the right to change or delete it. */
export const withDelegatedRights: InterfaceName[] = [
  'AuthorizationDelegationOwningEntity',
  'DeleteAuthorizationRequiringEntity',
  'ModifyAndDeleteAuthorizationRequiringEntity',
]

export const inWorkArea: InterfaceName[] = [
  'DepartmentRelatedEntity',
  'LocationRelatedEntity',
  'ZoneRelatedEntity',
]
export const withMachines: InterfaceName[] = ['MachineryRelatedEntity', 'MultipleMachineryRelatedEntity']

export const withQrLabel: InterfaceName[] = ['QrCodeable', 'UniquenameQrCodeable']
export const withAttendees: InterfaceName[] = [
  'MultipleAttendeeHavingEntity',
  'SingleOrMultipleAttendeeHavingEntity',
]

/** Something that groups of employees must have or do to reduce a risk. */
export const requirement: InterfaceName[] = [
  'RequirementStrategyOwningEntity',
  'RiskMitigatingRequirementStrategyOwningEntity',
  'RiskResolvingEntity',
]

/**
 * Comes to 26 names, 13 of them from the three spread groups. The registry adds its four common
 * ones, which makes 30.
 */
export const examination: InterfaceName[] = [
  ...standardRecord,
  ...ofCompany,
  ...withQrLabel,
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
