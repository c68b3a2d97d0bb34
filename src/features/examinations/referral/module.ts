/*
 * Declares the referrals to the framework: class and paths, menu, list, record pages, a renderer
 * for links and a section for the health page. Page components load on demand. The states for
 * editing and for a new referral build the same trail, from the list through the employee to a
 * last item of their own.
 */
import { employeePage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { clock } from '@/ui/clock'
import { examinationReferralClass } from './examinationReferral'

/**
 * Merges the key into the framework's interface, so that the type checker knows the renderer
 * declared below. The two names must stay equal.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    EXAMINATION_REFERRAL: true
  }
}

/**
 * Returns what the service gives back, so that the states can chain the employee and the last item
 * to it.
 */
const addList = () =>
  breadcrumbService.addRootItem('EXAMINATION_REFERRAL.MULTIPLE_NAME', 'examinationReferrals')

export default defineModule({
  definition: {
    moduleName: 'examination-referral',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: examinationReferralClass, entityPath: 'examination-referral' },
    ui: {
      icon: 'fa-ambulance',
      translations: { new: 'EXAMINATION_REFERRAL.NEW' },
      states: { companyList: false },
      typeInfo: {
        icon: 'fa-stethoscope',
        clazz: 'text-info',
        name: 'FORMS.ADMISSION_REGISTER.CLASS_NAME.EXAMINATIONREFERRAL',
        keys: ['EXAMINATIONREFERRAL'],
      },
      list: { userQueryField: 'supervisedByUser' },
      menu: {
        list: {
          id: 'examination_referral-multiple_name',
          parent: 'menu-healthcare-healthcare',
          after: 'examination_report-multiple_name',
        },
        new: employeePage('employee.examinationReferral-new'),
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./ReferralList.vue'),
    record: () => import('./ReferralPage.vue'),
    // The employee arrives as a promise, and the company can only be taken from it once awaited.
    // The date is read at each call, so a new referral starts at the current time rather than at
    // the time this module was loaded.
    newRecord: async ({ employee }) => ({
      type: undefined,
      createdByRef: undefined,
      companyRef: (await employee).companyRef,
      referralDate: clock.now(),
      readmittanceDone: false,
      diagnosisList: [],
    }),
    states: {
      list: { url: '/examination-referrals' },
      edit: {
        // The list comes first in the trail, though the page was perhaps opened from the employee.
        onEnter: ({ employee }) => addList().addEmployee(employee).addCustomItem('EXAMINATION_REFERRAL.NAME'),
      },
      new: {
        name: 'employee.examinationReferral-new',
        onEnter: ({ employee }) => addList().addEmployee(employee).addCustomItem('EXAMINATION_REFERRAL.NEW'),
      },
    },
  },
  renderers: { EXAMINATION_REFERRAL: recordLink({ maxLength: 45, onlyNamed: true }) },
  sections: [
    section('health.referral', () => import('./ReferralSection.vue'), {
      module: 'EXAMINATIONREFERRAL',
      permission: everybody,
    }),
  ],
})
