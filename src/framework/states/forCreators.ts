import type { RightCondition } from '@/catalog'
import { knownUser } from '@/core/page'
import type { LazyComponent, StateDef, ViewComponent } from '@/framework/router/stateDef'
import { loadComponent } from '@/framework/router/views'

declare module '@/framework/router/stateDef' {
  interface StateData {
    /** Of a new record or an import: its form opens for those who may store one. */
    createPermission?: RightCondition | null
  }
}

const ifGranted =
  (form: ViewComponent, permission: RightCondition): LazyComponent =>
  async () =>
    (await knownUser()).hasPermissions(permission)
      ? { default: await loadComponent(form) }
      : import('./ForbiddenList.vue')

/** The state with its form kept from those who may not create such a record. */
export function forCreators(state: StateDef): StateDef {
  const { component, data } = state
  if (!component || !data?.createPermission) return state
  return { ...state, component: ifGranted(component, data.createPermission) }
}
