import { i18nService } from '@/core/i18n/i18nService'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { byCompanyScale, byGroups, type RequirementStrategy, strategyKind } from '@/features/employees'
import { clock } from '@/ui/clock'

/** Says that some employees have to be immune against a disease. */
export interface ImmunizationProgram extends TulanRecord {
  immunizationRef?: EntityReference | null
  requirementStrategy?: RequirementStrategy
  expirationDate?: number
}

export const inAYear = (): number => i18nService.getMoment(clock.now())!.add(12, 'month').valueOf()

/** The kinds of strategies that a programme can have; a stored one keeps its own, whatever that is. */
export function strategyKinds(
  { _id, requirementStrategy }: ImmunizationProgram,
  { hasModule, maySeeGroups }: { hasModule: boolean; maySeeGroups: boolean },
): string[] {
  const own = _id ? strategyKind(requirementStrategy) : undefined
  if (own === byGroups) return [byGroups]
  const kinds = [...(hasModule && maySeeGroups ? [byGroups] : []), byCompanyScale]
  if (!_id && hasModule && !maySeeGroups) return []
  return own && !kinds.includes(own) ? [...kinds, own] : kinds
}

/** A programme of one company is about that company's employees. */
export const newStrategy = (kind: string, { companyRef }: ImmunizationProgram): RequirementStrategy =>
  kind === byGroups
    ? { _class: kind, dynamicGroupRefs: [] }
    : { _class: kind, companyIds: companyRef?._id ? [companyRef._id] : [], companies: [] }
