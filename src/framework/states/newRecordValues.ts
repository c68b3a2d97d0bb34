import { companyService } from '@/core/companies/companyService'
import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import { knownUser } from '@/core/page'
import type { PendingValues } from '@/framework/router/stateDef'
import type { EnrichedEntity } from '../modules/definition'
import { recordName } from '../modules/names'
import type { Resolves } from './recordValues'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** The employee group that a new record is for; missing unless the address names one. */
    preSelectedGroup: TulanRecord | undefined
  }
  interface RichParams {
    /** Fields for a new record, such as references to what it is made from. */
    entityReferences?: object
  }
}

/** Fields for new records beside the usual ones, which they replace. */
export type NewRecordFields = (values: PendingValues) => object | Promise<object>

const { createReference } = entityService

async function ownerOf({ stateParent }: EnrichedEntity, values: PendingValues): Promise<string> {
  const ownerId =
    stateParent === 'managing-entity' ? (await values.managingEntity)?._id : (await values.company).ownerId
  if (!ownerId) throw new Error('A new record needs a tenant')
  return ownerId
}

/** The company and the employee that it is made for. */
async function placeOf(entity: EnrichedEntity, values: PendingValues): Promise<object> {
  if (entity.stateParent === 'managing-entity') return {}
  const companyRef = createReference(await values.company, 'COMPANY')
  return {
    ...(entity.isCompanyRelated && entity.isMultipleCompanyRelated && { companyRefs: [companyRef] }),
    ...(entity.isCompanyRelated && entity.isSingleCompanyRelated && { companyRef }),
    ...(entity.stateParent === 'employee' && {
      employeeRef: createReference(await values.employee, 'EMPLOYEE'),
    }),
  }
}

async function strategyFor({ preSelectedGroup }: PendingValues): Promise<object> {
  const group = createReference(await preSelectedGroup)
  return {
    _class: '.CustomEmployeeGroupBasedRequirementStrategy',
    dynamicGroupRefs: group ? [group] : [],
  }
}

async function usualRecord(entity: EnrichedEntity, values: PendingValues): Promise<object> {
  const user = await knownUser()
  return {
    _class: entity.class,
    type: entity.class,
    createdByRef: user.createRef(),
    ownerId: await ownerOf(entity, values),
    ...(await placeOf(entity, values)),
    ...(entity.interfaces.includes('TaskStateOwner') && { state: 'Open' }),
    ...(entity.interfaces.includes('AssignableToActor') && { assigneeRefs: [] }),
    ...(entity.hasRequirementStrategy && { requirementStrategy: await strategyFor(values) }),
  }
}

const parents: Partial<Record<string, Resolves>> = {
  'managing-entity': {
    companies: async ({ managingEntity }) =>
      companyService.getAuthorizedCompaniesByQuery(
        { ownerIds: [(await managingEntity)?._id] },
        { onlyNameAndId: true },
      ),
  },
  employee: {
    employee: ({ params }) => entityService.queryById('employee', params.employeeId),
    company: async ({ employee }) => companyService.getCompany((await employee).companyRef?._id),
  },
}

const ofCompany: Resolves = {
  companyRef: async ({ company }) => createReference(await company, 'COMPANY'),
}

/** The company and what the link says count also for a record that the module makes itself. */
async function complete(values: PendingValues, hasCompany: boolean): Promise<object> {
  const record = await values.record
  if (hasCompany) {
    const companyRef = createReference(await values.company, 'COMPANY')
    record.companyRef ??= companyRef
    if (!record.companyRefs?.length) record.companyRefs = [companyRef]
  }
  return Object.assign(record, values.params.entityReferences)
}

/** What the page of a new record hands to its screen. */
export function newRecordValues(entity: EnrichedEntity, ownFields: NewRecordFields = () => ({})): Resolves {
  const { stateParent, hasRequirementStrategy, isMultipleCompanyRelated } = entity
  const around = parents[stateParent ?? '']
  return {
    ...(stateParent !== 'managing-entity' &&
      isMultipleCompanyRelated && {
        companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }),
      }),
    ...(around ?? ofCompany),
    ...(hasRequirementStrategy && {
      preSelectedGroup: ({ params }: PendingValues) =>
        params.preSelectGroup && entityService.queryById('custom-employee-group', params.preSelectGroup),
    }),
    record: async (values) => ({ ...(await usualRecord(entity, values)), ...(await ownFields(values)) }),
    [recordName(entity)]: (values) => complete(values, !around),
    isNew: () => true,
    beingEdited: () => true,
  }
}
