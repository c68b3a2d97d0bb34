import { page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import type { EntityQuery, EntityReference, TulanRecord } from '@/core/records/types'
import type { KindName } from '@/framework/renderers/rendererService'
import { t } from '@/ui/translate'

export type Unit = Partial<EntityReference> & { _class?: string }

/** Units of one kind, which a menu lists. */
export interface UnitGroup {
  name: string
  units: Unit[]
}

interface Container extends TulanRecord {
  containedEntityIds?: string[]
}

/** Groups of whole tenants are shown to those who belong to one of them. */
const isOwn = ({ _class, containedEntityIds = [] }: Container): boolean =>
  !_class?.includes('ManagingEntityCompaniesCompanyContainer') ||
  containedEntityIds.some((id) => page.user!.ownerIds?.includes(id))

/** The parts of the organisation whose own figures the user may look at. */
export async function readUnits(companyQuery: EntityQuery, seesSummaries: boolean): Promise<UnitGroup[]> {
  const [byName, containers] = await Promise.all([
    entityService.customQuery<Record<string, Unit[]>>('company', 'authorized/org-units', companyQuery),
    entityService.queryList<Container>('company-container', {}),
  ])
  const tenants = page.user!.managingEntities
  const own = containers.filter(isOwn)
  return [
    ...(seesSummaries && own.length > 1 ? [{ name: t('COMPANY.CONTAINERS'), units: own }] : []),
    ...(tenants.length > 1 ? [{ name: t('MANAGING_ENTITY.MULTIPLE_NAME'), units: tenants }] : []),
    ...(seesSummaries ? Object.entries(byName).map(([name, units]) => ({ name, units })) : []),
  ]
}

/** How a unit is linked to its figures; nothing when the user may not look at them. */
export function kindOf({ type = '', _class = type }: Unit): KindName | undefined {
  if (_class.includes('Container')) return 'COMPANYCONTAINER'
  if (/\.Managing(Entity|SelfOrganization|Organization)$/.test(_class)) return 'MANAGINGENTITY'
  return page.user!.hasPermission('UI_VIEW_SUMMARY') ? 'ORGUNIT' : undefined
}
