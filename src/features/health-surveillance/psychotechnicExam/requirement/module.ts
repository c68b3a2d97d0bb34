/*
 * Declares the settings page for the examination requirement, with its route, menu item and type
 * link. The page gets its data from the route, which loads the companies and the one stored
 * requirement before it opens.
 */
import { companyService } from '@/core/companies/companyService'
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { requirementClass } from './requirement'

/**
 * The route name, the menu target and the start of the type link all come from this constant, so
 * they change together.
 */
const state = 'psychotechnic-examination-spec'
const title = 'PSYCHOTECHNIC_EXAM_SPEC.MULTIPLE_NAME'

export default defineModule({
  states: [
    {
      name: state,
      parent: 'root',
      url: '/psychotechnic-examination-spec?justSaved',
      component: () => import('./RequirementPage.vue'),
      resolve: {
        companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }),
        // Takes the first entry of the list. When nothing is stored yet the list is empty, and the
        // page gets an empty object instead of undefined.
        spec: async () => (await entityService.queryList('psychological-exam-spec', {}))[0] ?? {},
        justSaved: ({ params }) => params.justSaved === 'true',
      },
      data: {
        pageHeader: { title, titleSmall: 'PSYCHOTECHNIC_EXAM_SPEC.DESCRIPTION', isOnPage: true },
        dateIntervalEnabled: true,
      },
      onEnter: () => void breadcrumbService.addRootItem('PSYCHOTECHNIC_EXAM_SPEC.SETTINGS'),
    },
  ],
  menuItems: [
    {
      label: 'PSYCHOTECHNIC_EXAM_SPEC.MULTIPLE_NAME',
      id: 'psychotechnic_exam_spec-multiple_name',
      sref: state,
      icon: 'fa-cogs',
      class: 'title',
      module: 'PSYCHOLOGICAL_EXAMINATION',
      permission: { allOf: ['PSYCHOTECHNIC_EXAMINATION_SPEC_CREATE', 'PSYCHOTECHNIC_EXAMINATION_SPEC_LIST'] },
      parent: 'psychological_exam-name',
    },
  ],
  typeInfo: [
    {
      keys: [requirementClass],
      // There is one, whatever its id.
      info: { href: `${state}?`, icon: 'fa fa-cogs', clazz: 'text-primary', name: title },
    },
  ],
})
