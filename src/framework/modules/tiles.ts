/*
 * Turns a module's short tile definition into complete tiles, one for each context. Values come
 * from the definition first, then from the server's statistic if there is one, then from the
 * module and its entity.
 */
import type { StatContext, StatDef } from '../tiles/statDefs'
import type { EnrichedEntity, TileDefinition } from './definition'
import { iconClasses } from './names'
import type { RegistryStat } from '@/catalog/recordTypes/recordType'

export interface TileModule {
  moduleName: string
  entity: EnrichedEntity
  icon?: string
  /** Stem of its texts. */
  baseKey: string
}

/**
 * `DRILL.MULTIPLE_NAME` becomes `drill-multiple-name`.
 */
const slugOf = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')

function countPathOf(
  entity: EnrichedEntity,
  context: StatContext,
  given: TileDefinition['countPath'],
  stat: RegistryStat | undefined,
): StatDef['countPath'] {
  // Used only when neither the definition nor the statistic gives an address: a company's tile
  // counts all, a dashboard's what the user may see.
  const scope = context === 'COMPANY' ? 'ALL' : 'AUTHORIZED'
  const address = given?.address ?? stat?.countPath ?? `${entity.entityName}/${scope}`
  // An address such as `DRILL/AUTHORIZED` needs the user and the duration scope added. An
  // `addRelatedUser` that is given, even false, switches this off.
  const isUsers = given?.addRelatedUser === undefined && /\/(AUTHORIZED|USERRELATED)/.test(address)
  return { ...given, address, ...(isUsers && { addRelatedUser: true, includeDurationScope: true }) }
}

/** One tile for each page that shows it. */
export function tilesOf(definition: TileDefinition, module: TileModule, stat?: RegistryStat): StatDef[] {
  const { moduleName, entity, baseKey } = module
  const {
    statKey,
    name = `${baseKey}.MULTIPLE_NAME`,
    icon = module.icon ?? 'fa-chart-bar',
    context: only,
    state,
    countPath,
    permissions = [],
    ...rest
  } = definition
  const contexts = only ? [only] : (stat?.displayContexts ?? ['DASHBOARD'])
  // `rest` is spread last, so a definition can override the derived type, module or test id. The
  // statistic's own right guards the tile only if the definition names no permissions.
  return contexts.map((context) => ({
    statKey,
    name,
    icon: iconClasses(icon),
    context,
    state: state ?? { name: context === 'COMPANY' ? `company.list.${entity.sref}` : entity.listState },
    countPath: countPathOf(entity, context, countPath, stat),
    permissions: permissions.length || !stat ? permissions : [{ name: stat.rightId, condition: true }],
    module: entity.tulanModuleId,
    type: stat?.type ?? 'count',
    testId: `stat-def-${moduleName}-${slugOf(statKey ?? name)}-${context.toLowerCase()}`,
    ...rest,
  }))
}
