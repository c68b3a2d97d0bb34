import { pageContext } from '@/core/context'
import { onMissingRecord } from '@/framework/router/missingRecord'
import type { StateDef } from '@/framework/router/stateDef'
import type { ChooserName } from './choosers'

const chooser = (name: ChooserName, title: string, url = `/${name}`): StateDef => ({
  name: `redirect.${name}`,
  url,
  component: () => import('./RecordChooser.vue'),
  data: { pageHeader: { title } },
})

/** Pages that ask for the record which another page needs, and then go on to it. */
export const chooserStates: StateDef[] = [
  { name: 'redirect', parent: 'root', abstract: true, url: '/redirect/:state/:stateParams' },
  chooser('managing-entity', 'MANAGING_ENTITY.CHOOSING', '/managing-entity/:redirectPath'),
  chooser('import', 'PAGE_HEADER.REDIRECTION_IMPORT.TITLE', '/import/:redirectEntityPath'),
  chooser('company', 'COMPANY.REDIRECTION'),
  chooser('machinery', 'MACHINERY.REDIRECTION'),
  chooser('subcontractor', 'PAGE_HEADER.REDIRECTION_SUBCONTRACTOR.TITLE'),
  chooser('employee', 'PAGE_HEADER.REDIRECTION_EMPLOYEE.TITLE'),
  chooser('drug', 'PAGE_HEADER.REDIRECTION_DRUG.TITLE'),
]

const tenantPages = 'managing-entity.'

/** A page that was opened without its company, employee or the like asks for it. */
export function chooseMissingRecords(): void {
  onMissingRecord(({ state, params, kind }) => ({
    state: `redirect.${kind}`,
    params: {
      state,
      // Whoever comes from a company means its machines, and most likely one of its employees.
      stateParams: JSON.stringify(
        ['employee', 'machinery'].includes(kind)
          ? { companyId: pageContext.company?._id, ...params }
          : params,
      ),
      redirectPath: state.startsWith(tenantPages) ? state.slice(tenantPages.length) : undefined,
    },
  }))
}
