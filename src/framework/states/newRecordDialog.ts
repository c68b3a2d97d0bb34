/*
 * Turns a module's definition and pages into a function that makes a new record in a dialog. It
 * gathers resolves from three sources, where a later one replaces an earlier one of the same name,
 * and wraps them in a proxy through which they can ask for each other. The screen gets the props
 * that it declares and that have a resolve, and the promise of `openRecord` is the caller's
 * answer.
 */
import { companyService } from '@/core/companies/companyService'
import { pageContext } from '@/core/context'
import { knownUser } from '@/core/page'
import type { TulanRecord } from '@/core/records/types'
import type { PendingValues } from '@/framework/router/stateDef'
import { loadComponent, propNames } from '@/framework/router/views'
import { t } from '@/ui/translate'
import type { EnrichedModule } from '../modules/definition'
import { openRecord } from '../records/recordDialog'
import type { ModulePages } from './moduleStates'
import { newRecordValues } from './newRecordValues'
import type { Resolves } from './recordValues'

type Defaults = Partial<TulanRecord>

/** What the states above the page of a new record find out. */
const surroundings = ({ companyRef, companyRefs, ownerId }: Defaults): Resolves => ({
  company: () =>
    companyService.getCompany(companyRef?._id ?? companyRefs?.[0]?._id ?? pageContext.company?._id),
  async managingEntity() {
    const user = await knownUser()
    return user.getManagingEntity(ownerId ?? '') ?? user.managingEntities[0]
  },
})

/** Each is found out once, when it is first asked for. */
function pendingValues(resolves: Resolves, params: object): PendingValues {
  const started = new Map<string, Promise<unknown>>()
  // Being async, this turns a plain value or a thrown error into a promise as well; a name without
  // a resolve gives a promise of undefined.
  const start = async (name: string) => resolves[name]?.(values)
  const values = new Proxy({} as PendingValues, {
    get(_, name: string) {
      if (name === 'params') return params
      // What is stored is the promise and not its result, so two resolves that both need `company`
      // share one call. Resolves must not wait for each other in a circle.
      if (!started.has(name)) started.set(name, start(name))
      return started.get(name)
    },
  })
  return values
}

/** Makes a new record in a dialog, on the screen that its page would show. */
export const newRecordDialog =
  ({ primaryEntity: entity, ui }: EnrichedModule, { record, newRecord, states }: ModulePages) =>
  async (defaults: Defaults): Promise<TulanRecord | undefined> => {
    const resolves: Resolves = {
      ...surroundings(defaults),
      ...newRecordValues(entity, newRecord),
      ...(states?.new?.resolve as Resolves),
    }
    // An undefined default would otherwise overwrite a generated field: `{ ownerId: undefined,
    // name: 'A' }` becomes `{ name: 'A' }`. Null stays.
    const given = Object.fromEntries(Object.entries(defaults).filter(([, value]) => value !== undefined))
    const values: Record<string, unknown> = pendingValues(resolves, { entityReferences: given })
    const names = propNames(await loadComponent(record!)).filter((name) => name in resolves)
    const props = await Promise.all(names.map(async (name) => [name, await values[name]]))
    return openRecord({ title: t(ui.translations.new), screen: record!, props: Object.fromEntries(props) })
  }
