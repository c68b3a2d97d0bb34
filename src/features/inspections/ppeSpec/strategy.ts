import type { TulanRecord } from '@/core/records/types'
import type { PersonalProtectiveEquipmentSpec, PpeStrategy } from './ppeSpec'

/** Companies that the strategy names and the user can't see. */
export const unseenCompanyIds = (strategy: PpeStrategy, companies: readonly TulanRecord[]): string[] =>
  (strategy.companyIds ?? []).filter((id) => !companies.some(({ _id }) => _id === id))

/** Turns what the form chose into ids, and drops a strategy that is of no kind. */
export function normaliseStrategy(
  spec: PersonalProtectiveEquipmentSpec,
  offered: readonly TulanRecord[],
): void {
  const strategy = spec.requirementStrategy
  if (!strategy?._class) delete spec.requirementStrategy
  else if (strategy.department?._id) strategy.departmentIds = [strategy.department._id]
  else if (strategy.companies)
    strategy.companyIds = [
      ...strategy.companies.map(({ _id }) => _id),
      ...unseenCompanyIds(strategy, offered),
    ]
}
