import { entityService } from '@/core/records/entityService'
import { post } from '@/core/records/requests'
import type { EntityQuery, EntityReference, QueryAnswer, TulanRecord } from '@/core/records/types'
import { t } from '@/ui/translate'

/** Full class names of the server, aliases with a leading dot, or type codes such as "EMPLOYEE". */
export interface NameSearch {
  classes?: readonly string[]
  excludedClasses?: readonly string[]
}

interface FoundGroup {
  /** Key of its text. */
  name: string
  entities?: EntityReference[]
}

/** A record found by its name, under the name of its group when there are several. */
export type FoundRecord = EntityReference & { groupName?: string }

export async function findByName(text: string, search: NameSearch = {}): Promise<FoundRecord[]> {
  const { classes = [], excludedClasses = [] } = search
  const groups = await entityService.customPostRequest<FoundGroup[]>('name-like', 'with-implementor-info', {
    nameLike: text,
    includedClassesOrInterfaces: classes,
    excludedClassesOrInterfaces: excludedClasses,
  })
  if (groups.length < 2) return groups[0]?.entities ?? []
  return groups.flatMap(({ name, entities = [] }) =>
    entities.map((entity) => ({ ...entity, groupName: t(name) })),
  )
}

/**
 * The records that a query such as "machinery/query" finds; a typed text has to be in their names. Whoever may
 * not see them stays on the page.
 */
export async function queryByName<Kind = TulanRecord>(
  path: string,
  text: string,
  query: EntityQuery = {},
): Promise<Kind[]> {
  const data = text ? { ...query, nameLike: text } : query
  const answer = await post<QueryAnswer<Kind> | Kind[] | null>(path, { data, showError: false })
  return Array.isArray(answer) ? answer : (answer?.list ?? [])
}
