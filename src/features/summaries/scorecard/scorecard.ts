import type { EntityReference } from '@/core/records/types'
import { type ConfigStrategy, managingEntityService } from '@/core/tenants/managingEntityService'
import type { AlertSummary, SummaryGroup } from '../summary'

export interface CompanyScorecardRow {
  _id?: string
  company: {
    _id: string
    name: string
    uniqueName?: string
    sgkNo?: string
    totalEmployeeCount?: number
    warningClassification?: string
  }
  score?: number
  safetySpecialist?: EntityReference
  doctor?: EntityReference
  healthSupport?: EntityReference
  /** By group id; only the first of each list counts. */
  summaries?: Record<string, AlertSummary[] | undefined>
}

export interface ScoreCardConfig {
  scoreCardItems?: { summaryGroupRef?: { _id: string } }[]
}

interface ScoreCardStrategy extends ConfigStrategy {
  scoreCardConfig?: ScoreCardConfig | null
}

/** Undefined when the tenant has none, or it can't be read. */
export async function readScoreCardConfig(): Promise<ScoreCardConfig | undefined> {
  const strategy = await managingEntityService
    .getConfigStrategyByClass<ScoreCardStrategy>('ScoreCard')
    .catch(() => null)
  return strategy?.scoreCardConfig ?? undefined
}

/** The groups that the tenant has chosen, those of one category side by side. */
export function includedGroups(groups: readonly SummaryGroup[], config?: ScoreCardConfig): SummaryGroup[] {
  const chosen = new Set(config?.scoreCardItems?.map(({ summaryGroupRef }) => summaryGroupRef?._id))
  const included = groups.filter(({ _id }) => chosen.has(_id))
  const categories = [...new Set(included.map(({ category }) => category))]
  return categories.flatMap((category) => included.filter((group) => group.category === category))
}

/** How much of what was checked is in order, in percent with two decimals. */
export function completion({ count, totalItems }: Partial<AlertSummary> = {}): number {
  if (!count) return 100
  return totalItems ? Number((((totalItems - count) / totalItems) * 100).toFixed(2)) : 0
}

export function scoreTone(score: number): 'success' | 'info' | 'error' {
  if (score > 79) return 'success'
  return score < 50 ? 'error' : 'info'
}
