/*
 * Builds the resolves that give the screen of a new record its values: the record, its company or
 * tenant, and what can be chosen from. The record starts with generated fields, gets the module's
 * own fields on top, and is then completed under the name of its type, where the
 * `entityReferences` of the link win over both. The `stateParent` of the entity decides which
 * resolves supply the company. Since they read each other as promises, their order in the object
 * matters for overriding and not for timing.
 */
import { companyService } from '@/core/companies/companyService'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { knownUser } from '@/core/page'
import type { PendingValues } from '@/framework/router/stateDef'
import type { EnrichedEntity } from '../modules/definition'
import { recordName } from '../modules/names'
import { parentOf } from './recordParents'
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

/** Fields that a new record starts with; they override the generated ones. */
export type NewRecordFields = (values: PendingValues) => object | Promise<object>

/**
 * The name is known only at run time, hence the cast. The `!` checks nothing: if there is no such
 * value, reading a field of the awaited result throws.
 */
const valueNamed = (values: PendingValues, name: string) =>
  (values as unknown as Record<string, Promise<TulanRecord>>)[name]!

async function ownerOf(entity: EnrichedEntity, values: PendingValues): Promise<string> {
  const parent = parentOf(entity)
  // A record of a tenant belongs to that tenant itself. Otherwise the owner of the company comes
  // first, and the parent is waited for here only if that gives none.
  const ownerId =
    entity.stateParent === 'managing-entity'
      ? (await values.managingEntity)?._id
      : ((await values.company)?.ownerId ?? (parent && (await valueNamed(values, parent.name)).ownerId))
  // This makes the generated `record` reject, so that its screen is not handed a record without an
  // owner.
  if (!ownerId) throw new Error('A new record needs a tenant')
  return ownerId
}

/** References to the company and the parent that the record is made for. */
async function referencesOf(entity: EnrichedEntity, values: PendingValues): Promise<object> {
  if (entity.stateParent === 'managing-entity') return {}
  const parent = parentOf(entity)
  // For an entity without a company this is false, and spreading a falsy value below adds no
  // field. The two flags are looked at separately, so the same reference can go into
  // `companyRefs`, `companyRef` or both.
  const companyRef = entity.isCompanyRelated && createReference(await values.company, 'COMPANY')
  return {
    ...(companyRef && entity.isMultipleCompanyRelated && { companyRefs: [companyRef] }),
    ...(companyRef && entity.isSingleCompanyRelated && { companyRef }),
    ...(parent && { [parent.field]: createReference(await valueNamed(values, parent.name), parent.type) }),
  }
}

async function strategyFor({ preSelectedGroup }: PendingValues): Promise<object> {
  const group = createReference(await preSelectedGroup)
  // Without a group the strategy is still made, with an empty list.
  return {
    _class: '.CustomEmployeeGroupBasedRequirementStrategy',
    dynamicGroupRefs: group ? [group] : [],
  }
}

async function generatedFields(entity: EnrichedEntity, values: PendingValues): Promise<object> {
  const user = await knownUser()
  // Later entries replace earlier ones. The conditional spreads leave a field out entirely where
  // it doesn't apply, instead of setting it to undefined.
  return {
    _class: entity.class,
    type: entity.class,
    createdByRef: user.createRef(),
    ownerId: await ownerOf(entity, values),
    ...(await referencesOf(entity, values)),
    ...(entity.interfaces.includes('TaskStateOwner') && { state: 'Open' }),
    ...(entity.interfaces.includes('AssignableToActor') && { assigneeRefs: [] }),
    ...(entity.hasRequirementStrategy && { requirementStrategy: await strategyFor(values) }),
  }
}

const ofTenant: Resolves = {
  companies: async ({ managingEntity }) =>
    companyService.getAuthorizedCompaniesByQuery(
      { ownerIds: [(await managingEntity)?._id] },
      { onlyNameAndId: true },
    ),
}

function ofParent(entity: EnrichedEntity): Resolves | undefined {
  const parent = parentOf(entity)
  return (
    parent && {
      // The key and the parameter both come from the parent's name: for `machinery`, the value
      // `machinery` is queried by `params.machineryId`. The parent's own `resolve` is spread last,
      // so it can replace this as well as `company`.
      [parent.name]: ({ params }) => entityService.queryById(parent.address, params[parent.idParam]),
      async company(values) {
        const { companyRef, companyRefs } = await valueNamed(values, parent.name)
        // A single reference goes before the first of several; a parent with neither leaves the
        // new record without a company.
        const companyId = (companyRef ?? companyRefs?.[0])?._id
        return companyId ? companyService.getCompany(companyId) : undefined
      },
      ...parent.resolve,
    }
  )
}

const ofCompany: Resolves = {
  companyRef: async ({ company }) => createReference(await company, 'COMPANY'),
}

/** Adds the company and the link's `entityReferences`, also to a record that the module resolves itself. */
async function complete(values: PendingValues, hasCompany: boolean): Promise<object> {
  const record = await values.record
  if (hasCompany) {
    const companyRef = createReference(await values.company, 'COMPANY')
    // A company that the module filled in itself is kept. The list below is also filled when it is
    // there but empty, so `[]` becomes `[companyRef]`.
    record.companyRef ??= companyRef
    if (!record.companyRefs?.length) record.companyRefs = [companyRef]
  }
  // Changes the record in place, so `record` and the value under the type's name are one object.
  // Without `entityReferences` nothing is added.
  return Object.assign(record, values.params.entityReferences)
}

/** What the page of a new record hands to its screen. */
export function newRecordValues(entity: EnrichedEntity, ownFields: NewRecordFields = () => ({})): Resolves {
  const { stateParent, hasRequirementStrategy, isMultipleCompanyRelated } = entity
  // Undefined when the entity has neither a tenant nor a registered parent above it; then
  // `ofCompany` is used, and `complete` adds the company.
  const parentValues = stateParent === 'managing-entity' ? ofTenant : ofParent(entity)
  return {
    ...(stateParent !== 'managing-entity' &&
      isMultipleCompanyRelated && {
        companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }),
      }),
    ...(parentValues ?? ofCompany),
    ...(hasRequirementStrategy && {
      preSelectedGroup: ({ params }: PendingValues) =>
        params.preSelectGroup && entityService.queryById('custom-employee-group', params.preSelectGroup),
    }),
    // The generated fields are finished before the module's own are asked for, and the latter win
    // where both set a field.
    record: async (values) => ({ ...(await generatedFields(entity, values)), ...(await ownFields(values)) }),
    [recordName(entity)]: (values) => complete(values, !parentValues),
    isNew: () => true,
    beingEdited: () => true,
  }
}
