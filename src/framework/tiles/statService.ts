import { baseStats } from '@/catalog/tiles'
import { page } from '@/core/page'
import type { SessionUser } from '@/core/session/sessionUser'
import { t } from '@/ui/translate'
import { type CompanyCondition, type StatContext, type StatDef, statDefs } from './statDefs'

export interface ShownCompany {
  hasContractScope(id: string): boolean
  hasConceptContracted(id: string): boolean
}

export interface StatsOptions {
  context: StatContext
  /** Limits the figures that follow the date filter, for example to "CURRENT_YEAR". */
  durationScope?: string
  /** State parameters for the link of every tile; a tile's own override them. */
  stateParams?: Record<string, unknown>
  /** Query parameters for the request of every figure. */
  queryParams?: Record<string, unknown>
  /** The company whose page it is. */
  company?: ShownCompany
}

/** A tile with its texts, and all that is needed to read its figure and to open the list behind it. */
export interface Stat extends Omit<StatDef, 'countPath'> {
  /** Address of its figure; missing when the page works it out itself. */
  countPath?: string
  countParams?: Record<string, unknown>
}

const identityOf = ({ statKey, name, context }: StatDef): string => `${statKey ?? name}_${context}`

/** Puts each tile right behind the one that it names in `beforeStat`; of tiles with the same identity the first stays. */
export function orderStats(defs: readonly StatDef[]): StatDef[] {
  const placed = new Set<string>()
  const ordered: StatDef[] = []

  function place(def: StatDef): void {
    const identity = identityOf(def)
    if (placed.has(identity)) return
    placed.add(identity)
    const anchor =
      def.beforeStat &&
      defs.find(
        ({ name, statKey, context }) =>
          context === def.context && (name === def.beforeStat || statKey === def.beforeStat),
      )
    if (anchor) place(anchor)
    const at = anchor ? ordered.findIndex((other) => identityOf(other) === identityOf(anchor)) : -1
    ordered.splice(at < 0 ? ordered.length : at + 1, 0, def)
  }

  defs.forEach(place)
  return ordered
}

/** Without a company every condition on it holds. */
function meets({ contractedConcept, contractScope }: CompanyCondition, company?: ShownCompany): boolean {
  if (!company) return true
  if (contractedConcept) return company.hasConceptContracted(contractedConcept)
  return !contractScope || company.hasContractScope(contractScope)
}

function isVisible(def: StatDef, user: SessionUser, company?: ShownCompany): boolean {
  const { module, visible = true, permissions = [] } = def
  return (
    (!module || user.isModuleEnabled(module)) &&
    (typeof visible === 'boolean' ? visible : meets(visible, company)) &&
    permissions.every(({ name, condition }) => user.hasPermission(name) === condition)
  )
}

function finish(def: StatDef, user: SessionUser, options: StatsOptions): Stat {
  const { countPath, state, name, description, linkname = 'CLICK_FOR_DETAILS', hideLinkName } = def
  const { durationScope, stateParams, queryParams } = options
  const period = countPath?.includeDurationScope && durationScope !== 'ALL' ? durationScope : undefined
  const counted = countPath && {
    durationScope: period ?? 'ALL',
    createdByUser: countPath.address.endsWith('/CREATED_BY_USER') || undefined,
  }
  return {
    ...def,
    name: t(name),
    description: description && t(description),
    linkname: hideLinkName ? undefined : t(linkname),
    state: state && { ...state, params: { ...stateParams, ...counted, ...state.params } },
    countPath: countPath && [countPath.address, period].filter(Boolean).join('/'),
    countParams: { relatedUserId: countPath?.addRelatedUser ? user.account._id : undefined, ...queryParams },
  }
}

/**
 * Chooses, orders and translates the tiles of a page.
 * @example
 * statService.getStats({ context: 'COMPANY', company, stateParams: { companyId } })
 */
export const statService = {
  /** The tiles that the user sees on a page, in order; none until the user is known. */
  getStats(options: StatsOptions): Stat[] {
    const { user } = page
    if (!user) return []
    return orderStats([...baseStats, ...statDefs])
      .filter((def) => def.context === options.context && isVisible(def, user, options.company))
      .map((def) => finish(def, user, options))
  },
}
