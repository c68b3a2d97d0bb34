import { isSameContent } from '@/core/records/mergeRecord'
import type { EntityReference } from '@/core/records/types'
import type { AreaRecord } from '@/features/organisation'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { labelService } from '@/framework/modules/labels'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { uniqueRefs } from '../preventive/stemming'
import { isScored, type RiskScoring } from '../scoring/riskScoring'
import { type AffectedScope, affectedClasses, scopeOf } from './riskClass'

export const groupStrategyClass = '.CustomEmployeeGroupBasedRequirementStrategy'

/** The records that can be a control measure or an additional action. */
export const riskResolvingClasses = ['com.halvestor.tulan.model.risk.RiskResolvingEntity']

interface GroupStrategy {
  _class?: string
  dynamicGroupRefs?: EntityReference[]
}

export interface RiskAffected {
  _class?: string
  description?: string
  requirementStrategy?: GroupStrategy
}

/** An entry of the risk register; its `name` is the hazard. */
export interface Risk extends AreaRecord {
  potentialHarm?: string
  definition?: string
  findingDate?: number
  state?: string
  domainContext?: string | null
  machineryTypeRefs?: EntityReference[]
  tags?: NamedEntry[]
  riskAffected?: RiskAffected
  /** The server's copy of the affected groups. */
  requirementStrategy?: GroupStrategy
  controlMeasures?: string
  currentControlMeasureRefs?: EntityReference[]
  /** Before any additional action. */
  riskScoring?: RiskScoring
  /** The additional actions. */
  riskResolverRefs?: EntityReference[]
  riskScoringAfterActions?: { riskScoring?: RiskScoring; relatedEntity: EntityReference }[]
  riskResolverScorings?: Record<string, RiskScoring | undefined>
  /** These two are worked out by the server. */
  currentRiskScoring?: RiskScoring
  activeScore?: RiskScoring
}

export const riskState = (state?: string): string => labelService.label('riskState', state)

/** Only employee groups survive choosing their scope again. */
export function affectedFor(
  scope: AffectedScope | undefined,
  before?: RiskAffected,
): RiskAffected | undefined {
  if (scope !== 'EMPLOYEE_SET') return scope && { _class: affectedClasses[scope] }
  if (scopeOf(before?._class) === scope) return before
  return {
    _class: affectedClasses[scope],
    requirementStrategy: { _class: groupStrategyClass, dynamicGroupRefs: [] },
  }
}

export const operationsOf = ({ operationReferences = [] }: Risk): EntityReference[] =>
  uniqueRefs(operationReferences.map(({ operationRef }) => operationRef))

/** Keeps one score for each additional action; a new one begins as the risk's own. */
export function updateAfterActionScores(risk: Risk): void {
  const actions = uniqueRefs(risk.riskResolverRefs ?? [])
  const kept = (risk.riskScoringAfterActions ?? []).filter(({ relatedEntity }) =>
    actions.some(({ _id }) => _id === relatedEntity?._id),
  )
  const added = (isScored(risk.riskScoring) ? actions : [])
    .filter(({ _id }) => !kept.some(({ relatedEntity }) => relatedEntity._id === _id))
    .map((relatedEntity) => ({ riskScoring: copyOf(risk.riskScoring), relatedEntity }))
  risk.riskScoringAfterActions = [...kept, ...added]
}

/** Scores after actions that somebody has entered. The risk's own may pass through the same values. */
const entered = new WeakSet<object>()

/** The user gives the risk another score. One after an action that nobody has entered is still the risk's own. */
export function changeScore(risk: Risk, riskScoring: Risk['riskScoring']): void {
  for (const entry of risk.riskScoringAfterActions ?? []) {
    if (!isSameContent(entry.riskScoring, risk.riskScoring)) entered.add(entry)
    if (!entered.has(entry)) entry.riskScoring = copyOf(riskScoring)
  }
  risk.riskScoring = riskScoring
}

export function addPreventiveToRiskResolverRefs(risk: Risk, action: EntityReference): void {
  risk.riskResolverScorings ??= { [action._id]: copyOf(risk.riskScoring) }
  risk.riskResolverRefs = [...(risk.riskResolverRefs ?? []), action]
  risk.state = 'RESOLUTION_DEFINED'
  updateAfterActionScores(risk)
}

/** A method without a score is not stored with a new risk. */
export const newRiskToSend = (risk: Risk): Risk =>
  isScored(risk.riskScoring) ? risk : { ...risk, riskScoring: undefined, riskScoringAfterActions: undefined }

/** Where a risk arises, for the list: its company, unless it names something narrower. */
export function contextOf(risk: Risk): EntityReference[] {
  const { zoneRefs, locationRef, requirementStrategy, machineryTypeRefs } = risk
  const isNarrowed = zoneRefs || locationRef || requirementStrategy || machineryTypeRefs?.length
  if (!isNarrowed) return uniqueRefs([risk.companyRef])
  return [
    zoneRefs,
    locationRef,
    risk.departmentRef,
    requirementStrategy?.dynamicGroupRefs,
    risk.relatedMachineryRefs,
    risk.chemicalProductRefs,
    operationsOf(risk),
  ].flatMap((references) => references ?? [])
}

export const scoringClassesOf = (risks: readonly Risk[]): string[] => [
  ...new Set(risks.flatMap(({ riskScoring }) => riskScoring?._class || [])),
]

/** The key of the reason why these risks can't be printed together, if there is one. */
export function printRefusal(risks: readonly Risk[]): string | undefined {
  const classes = scoringClassesOf(risks)
  if (classes.length > 1) return 'RISK.MULTIPLE_METHODS_DENY'
  if (risks.some(({ riskScoring }) => !riskScoring?._class)) return 'RISK.METHOD_NOT_SET_DENY'
  return classes[0]?.endsWith('.SimpleRiskScoring') ? 'RISK.SIMPLIFIED_DENY' : undefined
}
