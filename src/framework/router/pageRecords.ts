import type { Company } from '@/core/companies/company'
import { clearPageContext, type PageContext, pageContext } from '@/core/context'
import { go, type StateParams, useRouter } from './router'
import { valuesOf } from './views'

/** Others are made under them. The states that load them put them into the context. */
const parents = ['employee', 'machinery', 'drug'] as const

/**
 * Keeps nobody in the page's context whom the open page isn't about: menus, buttons and dialogs make new records for
 * those who are there. On a page about several companies or employees there are none, and the user is asked.
 */
export function followPageRecords(): void {
  // Before the new page is drawn.
  const first = { priority: 1 }
  const { globals, transitionService } = useRouter()
  let left: Partial<PageContext> | undefined
  transitionService.onStart({}, () => void (left ??= { ...pageContext }), { priority: 10_000 })
  transitionService.onSuccess(
    {},
    (transition) => {
      const values = valuesOf(transition.treeChanges('to'))
      const company = values.company as Company | null | undefined
      if (company?._id) pageContext.company = company
      else delete pageContext.company
      for (const name of parents) if (pageContext[name] !== values[name]) delete pageContext[name]
      left = undefined
    },
    first,
  )
  // A page that didn't open has put its records there already, while the one before it is still shown.
  transitionService.onError({}, (transition) => {
    if (!left || (globals.transition && globals.transition !== transition)) return
    clearPageContext()
    Object.assign(pageContext, left)
    left = undefined
  })
}

/**
 * Opens the form of a new record for the company and the employee that the page is about, unless `params` name others.
 *
 * @example click: () => openNewRecord('employee.new-vaccination')
 */
export function openNewRecord(state: string, params: StateParams = {}): Promise<boolean> {
  const { company, employee } = pageContext
  const companyId = params.companyId ?? company?._id
  return go(state, { ...params, companyId, employeeId: params.employeeId ?? employee?._id })
}
