/*
 * Builds the columns of a sheet from which companies are imported. `applicableContracts` resolves
 * the tenant's references into contracts joined with their scopes. `companyFields` takes such
 * contracts, puts the company's own columns first and appends those that `contractFields` makes
 * for each contract. Order matters throughout, as a column's usual letter follows from its
 * position.
 */
import type { JobContract } from '@/core/companies/job'
import type { SessionUser } from '@/core/session/sessionUser'
import type { JobContractScope } from '@/core/records/types'
import type { ManagingEntity, TenantRecord } from '@/core/tenants/managingEntity'
import { tenantWord } from '@/core/tenants/tenantWords'
import { type ExcelImportField, t } from '@/framework/importScreen'
import { lettersOf } from '@/framework/imports/workbook/cells'
import { labelService } from '@/framework/modules/labels'
import type { JobContractLists } from '../job/jobContracts'

/**
 * A contract with its scope joined in and its name filled, so the column titles need no further
 * lookup of either.
 */
export interface ApplicableContract extends JobContract {
  _id: string
  name: string
  scope: JobContractScope
}

/** The contracts under which the tenant's companies can get their professionals, in the tenant's order. */
export function applicableContracts(
  { contracts, scopes }: JobContractLists,
  { applicableEventContractRefs: refs }: Pick<TenantRecord, 'applicableEventContractRefs'>,
): ApplicableContract[] {
  // `JOB` is read only when `Job` is missing: an empty `Job` list already means no contracts.
  return (refs?.Job ?? refs?.JOB ?? []).flatMap(({ _id }) => {
    const contract = contracts.find((one) => one._id === _id && !one.obsolete)
    const scope = scopes.find((one) => one._id === contract?.contractScopeRef?._id)
    // `flatMap` drops the empty array, so an unresolved reference leaves no gap in the list. A
    // contract without a name goes by its id.
    return contract && scope ? { ...contract, _id, name: contract.name ?? _id, scope } : []
  })
}

/**
 * The contract's id leads each field name and keeps the columns of several contracts apart, as in
 * A_uniqueId and B_uniqueId.
 */
function contractFields(
  { _id, name, primary, scope }: ApplicableContract,
  withDates: boolean,
): ExcelImportField[] {
  // The first role that the scope supports names the professional in the titles. A scope without
  // roles lends its own name.
  const [firstRole] = scope.supportedManagingRoles ?? []
  const role = firstRole ? labelService.label('role', firstRole) : scope.name
  const bracket = ` (${name} ${t('COMPANY.ASSIGNMENT')})`
  // The start date is disabled for every contract, the end date for those that aren't primary.
  const dates: ExcelImportField[] = [
    {
      fieldName: `${_id}_contractStartDate`,
      name: `${role} ${t('COMPANY.CONTRACT_START_DATE')}${bracket}`,
      disabled: true,
    },
    {
      fieldName: `${_id}_contractEndDate`,
      name: `${role} ${t('COMPANY.CONTRACT_END_DATE')}${bracket}`,
      disabled: !primary,
    },
  ]
  return [
    {
      fieldName: `${_id}_uniqueId`,
      name: `${role}${t('COMPANY.UNIQUENAME_OR_FULLNAME')}${bracket}`,
      disabled: false,
    },
    ...(withDates ? dates : []),
  ]
}

/** The columns of a sheet of companies, with those of the professionals under each chosen contract. */
export function companyFields(
  tenant: Pick<ManagingEntity, 'isTurkey' | 'osgb'>,
  user: Pick<SessionUser, 'isModuleEnabled'>,
  contracts: readonly ApplicableContract[],
): ExcelImportField[] {
  const isTurkish = tenant.isTurkey()
  const fields: (ExcelImportField | false)[] = [
    { fieldName: 'name', name: t('COMPANY.NAME_OF', { company: tenantWord('COMPANY') }) },
    ...(isTurkish && user.isModuleEnabled('SAFETY')
      ? [
          { fieldName: 'sgkNo', name: 'COMPANY.SSI_ID' },
          { fieldName: 'naceCode', name: 'COMPANY.NACE_ID' },
        ]
      : []),
    user.isModuleEnabled('INTEGRATION_HR') && {
      fieldName: 'uniqueName',
      name: 'COMPANY.UNIQUE_NAME',
      disabled: false,
    },
    ...(isTurkish
      ? [
          { fieldName: 'provinceId', name: 'COMPANY.PROVINCE' },
          { fieldName: 'districtId', name: 'COMPANY.DISTRICT' },
        ]
      : []),
    { fieldName: 'address', name: 'COMPANY.ADDRESS' },
    { fieldName: 'totalNumberOfEmployees', name: 'COMPANY.EMPLOYEE_COUNT' },
    ...contracts.flatMap((contract) => contractFields(contract, tenant.osgb)),
  ]
  // The letters are given after the filter, so a column left out uses none up. Abroad, without
  // INTEGRATION_HR and contracts, the name, the address and the number of employees get A, B and
  // C.
  return fields
    .filter((field) => field !== false)
    .map((field, position) => ({ ...field, usualIndex: lettersOf(position) }))
}
