import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { get } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Blueprint } from './blueprint'

/** The list that the user sees may be old, and a floor plan is only ever stored whole. */
async function changePlans(
  { _id }: Blueprint,
  change: (plans: EntityReference[]) => EntityReference[],
): Promise<Blueprint> {
  const stored = await get<Blueprint>(['blueprint', _id], { cacheable: false })
  const stemmingEntityRefs = change(stored.stemmingEntityRefs ?? [])
  return entityService.update('blueprint', { ...stored, stemmingEntityRefs })
}

const without = (plan: TulanRecord) => (plans: EntityReference[]) =>
  plans.filter(({ _id }) => _id !== plan._id)

/** Makes the floor plan one of an emergency plan's; answers with the stored floor plan. */
export const relateBlueprint = (blueprint: Blueprint, plan: TulanRecord): Promise<Blueprint> =>
  changePlans(blueprint, (plans) => [...without(plan)(plans), createReference(plan)])

export const unRelateBlueprint = (blueprint: Blueprint, plan: TulanRecord): Promise<Blueprint> =>
  changePlans(blueprint, without(plan))
