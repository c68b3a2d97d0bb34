import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { continueAs, useNavigation } from '@/framework/router/router'
import type { Params } from '@/framework/router/stateDef'

/**
 * Lets the page of a new record go on as that of the stored one while its form stays open: a reload and the way back
 * lead there, and not to another new record.
 *
 * @example
 * const showAsStored = useStoredPage()
 * showAsStored('blueprint', { blueprintId: record._id }, record.name)
 */
export function useStoredPage() {
  const { isLeft } = useNavigation()
  return (state: string, params: Params, name = ''): void => {
    if (isLeft()) return
    continueAs(state, params)
    breadcrumbService.crumbs.splice(-1, 1, { label: name })
  }
}
