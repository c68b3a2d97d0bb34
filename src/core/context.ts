import { shallowReactive } from 'vue'

/**
 * The records that the open pages are about; the states that load them put them here.
 * A feature adds its own: `declare module '@/core/context' { interface PageContext { company: Company } }`
 */
export interface PageContext {}

/** The functions of menu entries get these records as their argument. */
export const pageContext = shallowReactive<Partial<PageContext>>({})

export function clearPageContext(): void {
  for (const name of Object.keys(pageContext)) Reflect.deleteProperty(pageContext, name)
}
