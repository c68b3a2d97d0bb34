import { get, post, put, remove, send } from '@/core/records/requests'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import type { SessionUser } from '@/core/session/sessionUser'

const strategies = 'managing-entity-config-strategy'
const strategyClasses = {
  CapaBehavior: 'CapaBehaviourManagingEntityConfigStrategy',
  TrainingPolicy: 'TrainingPolicyConfigStrategy',
  PrintoutForm: 'PrintoutFormConfigStrategy',
  CertificateForm: 'CertificateFormConfigStrategy',
  ScoreCard: 'ScoreCardConfigStrategy',
  RiskAssessment: 'RiskAssessmentConfigStrategy',
  RiskScoringMethodPolicy: 'RiskScoringMethodPolicyConfigStrategy',
}
export type StrategyId = keyof typeof strategyClasses

const classOf = (id: StrategyId) => `com.halvestor.tulan.model.managingentity.config.${strategyClasses[id]}`

/** How a tenant wants one part of the system to behave. */
export interface ConfigStrategy extends TulanRecord {
  _class: string
}

/** Which methods a tenant scores risks with. */
export interface RiskScoringMethodPolicy extends ConfigStrategy {
  /** Each class of records has methods of its own. */
  entityTypeRiskScoringMethodRestrictionEnabled?: boolean
  /** Such as "MATRIX". */
  applicableRiskScoringMethods?: string[]
  entityTypeApplicableRiskScoringMethods?: Record<string, string[]>
}

const readStrategy = <Strategy extends ConfigStrategy>(id: StrategyId, cacheable?: false) =>
  get<Strategy | null>(`${strategies}/present-or-default/class/${classOf(id)}`, { cacheable })

/** Null when the tenant has none. */
async function getConfigStrategyByClass<Strategy extends ConfigStrategy = ConfigStrategy>(
  id: StrategyId,
): Promise<Strategy | null> {
  if (!Object.hasOwn(strategyClasses, id)) throw new Error(`Unknown strategy ID: ${id}`)
  return readStrategy<Strategy>(id)
}

/** Keeps what was read last, but no failure. However many ask meanwhile, one request answers them all. */
function kept<Value>(read: (last: Value | null) => Promise<Value | null>) {
  let value: Value | null = null
  let running: Promise<Value | null> | undefined
  function start(): Promise<Value | null> {
    const own = read(value).then(
      (answer) => {
        // What was set in the meantime is newer.
        if (running === own) set(answer)
        return answer
      },
      (failure: unknown) => {
        if (running === own) running = undefined
        throw failure
      },
    )
    return (running = own)
  }
  function set(given: Value | null): void {
    value = given
    running = undefined
  }
  return {
    set,
    get: async (forceRefresh = false): Promise<Value | null> =>
      (!forceRefresh && (value ?? running)) || start(),
  }
}

const policy = kept(() => getConfigStrategyByClass<RiskScoringMethodPolicy>('RiskScoringMethodPolicy'))
const available = kept<string[]>(async (last) => {
  const methods = await get<string[] | null>('reference/risk-scoring-methods/available').catch(() => null)
  // A device without connection says "none" for what it doesn't hold.
  return methods?.length ? methods : last
})
/** Set by a screen, in place of what the policy says for the whole tenant. */
let tenantMethods: string[] = []

function holdPolicy(saved: RiskScoringMethodPolicy | null): void {
  tenantMethods = []
  policy.set(saved)
}

function methodsFor(from: RiskScoringMethodPolicy | null, recordClass = ''): string[] {
  const methods = from?.entityTypeRiskScoringMethodRestrictionEnabled
    ? from.entityTypeApplicableRiskScoringMethods?.[recordClass]
    : from?.applicableRiskScoringMethods
  return [...(methods ?? [])]
}

/** The request layer has told the user; the text is for whoever looks for the reason. */
const failWith = (text: string) => (cause: unknown) => {
  throw Object.assign(new Error(text, { cause }), { _ignorable: true })
}

async function saved<Strategy extends ConfigStrategy>(request: Promise<Strategy>): Promise<Strategy> {
  const strategy = await request
  if (strategy._class === classOf('RiskScoringMethodPolicy')) holdPolicy(strategy)
  return strategy
}

/** What the screens of every area ask about tenants. Each list belongs to whoever asked for it. */
export const managingEntityService = {
  getConfigStrategyByClass,
  /** For a form: a blank one where the server has none. Rejects when it can't be read. */
  getConfigStrategyToEdit: async (id: StrategyId): Promise<ConfigStrategy> =>
    (await readStrategy(id, false)) || { _class: classOf(id) },
  insertConfigStrategy: <Strategy extends ConfigStrategy>(data: Strategy): Promise<Strategy> =>
    saved(post<Strategy>(strategies, { data }).catch(failWith('Failed to insert config strategy'))),
  updateConfigStrategy: <Strategy extends ConfigStrategy>(data: Strategy): Promise<Strategy> =>
    saved(put<Strategy>(strategies, { data }).catch(failWith('Failed to update config strategy'))),
  async deleteConfigStrategyById(id: string): Promise<void> {
    await remove([strategies, id]).catch(failWith('Failed to delete config strategy'))
  },

  /** Ids of the methods that the tenant allows for records of this class, or in general. */
  async getApplicableRiskScoringMethods(
    record?: { _class?: string } | null,
    forceRefresh = false,
  ): Promise<string[]> {
    const isGeneral = !record?._class
    if (isGeneral && forceRefresh) tenantMethods = []
    if (isGeneral && tenantMethods.length) return [...tenantMethods]
    return methodsFor(await policy.get(forceRefresh), record?._class)
  },
  setApplicableRiskScoringMethods(methods: string[]): void {
    tenantMethods = [...methods]
  },
  invalidateApplicableRiskScoringMethods: (): void => holdPolicy(null),

  /** Ids of all methods that the server offers. */
  getAvailableRiskScoringMethods: async (forceRefresh = false): Promise<string[]> => [
    ...((await available.get(forceRefresh)) ?? []),
  ],
  setAvailableRiskScoringMethods: (methods: string[] = []): void => available.set([...methods]),
  invalidateAvailableRiskScoringMethods: (): void => available.set(null),

  /** The user's tenants that are active; none are looked up for a user of a single tenant. */
  async queryOnlyActiveManagingEntityNames({ ownerIds = [] }: SessionUser): Promise<ReferenceItem[]> {
    if (ownerIds.length < 2) return []
    const segments = ['managing-entity', 'query-only-active-entity-names']
    const names = await send<Record<string, string> | null>({ method: 'GET', root: 'admin', segments })
    return ownerIds.flatMap((_id) => (names?.[_id] ? { _id, name: names[_id] } : []))
  },

  /** The tenants that a contractor contract may name. */
  async queryAllActiveManagingEntityNamesForContractorContract({ showError = true } = {}): Promise<
    EntityReference[]
  > {
    const path = 'contractor-contract/query-active-managing-entity-names'
    const names = await get<Record<string, string> | null>(path, { showError })
    return Object.entries(names ?? {}).flatMap(([_id, name]) =>
      name ? { _id, name, type: 'MANAGING_ENTITY' } : [],
    )
  },
  /** The companies of such a tenant that it may name. */
  async retrieveCompaniesOfOtherEntity(
    { _id }: Pick<EntityReference, '_id'>,
    { showError = true } = {},
  ): Promise<TulanRecord[]> {
    const path = 'contractor-contract/query-companies-for-other-entity'
    const companies = await get<TulanRecord[] | null>([path, _id], { showError })
    return Array.isArray(companies) ? companies : []
  },
}
