import { shallowReactive } from 'vue'

/**
 * The records that the open pages are about; the states that load them put them here.
 * A feature adds its own: `declare module '@/core/context' { interface PageContext { company: Company } }`
 */
export interface PageContext {}

/** Menu entries read it as "export", as in "export.company.name". */
export const pageContext = shallowReactive<Partial<PageContext>>({})

export function clearPageContext(): void {
  for (const name of Object.keys(pageContext)) Reflect.deleteProperty(pageContext, name)
}
