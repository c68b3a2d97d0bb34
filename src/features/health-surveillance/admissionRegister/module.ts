/*
 * Declares the admission register as two states, one across companies and one for a single
 * company, which share their component and header. Whoever enters the first with too many
 * authorized companies is sent on to the second by a guard. The same component also serves as the
 * ministry list for examinations.
 */
import { companyPage } from '@/catalog/menu/targets'
import { companyService } from '@/core/companies/companyService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { namedLabel } from '@/framework/renderers/factories'
import { useState } from '@/framework/router/router'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    ADMISSION_REGISTER_TYPE: true
  }
}

const title = 'ADMISSION_REGISTER.NAME'
const ofCompany = 'company.list.admission-register'
/** The register of more companies would be too long. */
const mostCompanies = 50

const component = () => import('./AdmissionRegister.vue')
/**
 * Spread into both states, which add their own name and breadcrumb; a change of the url or header
 * here reaches both.
 */
const page = {
  url: '/admission-register',
  component,
  data: { pageHeader: { title, titleSmall: 'ADMISSION_REGISTER.DESCRIPTION' } },
}
/**
 * Spread first in both menu items, so what follows it there, such as the fields of `companyPage`,
 * wins over these.
 */
const entry = { label: title, module: 'ADMISSION_REGISTER', class: 'title' } as const

export default defineModule({
  states: [
    {
      ...page,
      name: 'admission-register',
      parent: 'list',
      // `void` makes the hook return nothing, whatever the breadcrumb service gives back.
      onEnter: () => void breadcrumbService.addRootItem(title, 'admission-register'),
    },
    {
      ...page,
      name: ofCompany,
      onEnter: ({ company }) => void breadcrumbService.addCompanyList(company, title, ofCompany),
    },
  ],
  guards: [
    {
      entering: 'admission-register',
      // Runs before the state is resolved, so the long list isn't opened first. Exactly 50
      // companies still get the joint register, 51 lead to that of one company; undefined lets the
      // entry go on.
      async beforeResolve() {
        const { length } = await companyService.getAuthorizedCompanies({ onlyNameAndId: true })
        // When the last page was about no company, the company's register asks for one.
        return length > mostCompanies
          ? { state: ofCompany, params: { companyId: useState().params.companyId } }
          : undefined
      },
    },
  ],
  menuItems: [
    {
      ...entry,
      id: 'admission_register-name',
      sref: 'admission-register',
      icon: 'fa-book-medical',
      parent: 'menu-healthcare-healthcare',
      after: 'menu-healthcare-status_report',
    },
    {
      ...entry,
      ...companyPage(ofCompany),
      type: 'appendAdditional',
      icon: 'fa-book',
      hiddenOnMenu: true,
    },
  ],
  labels: {
    admissionRegisterType: {
      // Only the part after the last dot counts: ".ReturnToWorkAssessment" ends in
      // RETURNTOWORKASSESSMENT. A name without a dot is used whole, so `at(-1)` is never
      // undefined.
      keyOf: (name) => `FORMS.ADMISSION_REGISTER.CLASS_NAME.${name.split('.').at(-1)!.toUpperCase()}`,
    },
  },
  contributions: { ministryLists: { EXAMINATION: component } },
  renderers: { ADMISSION_REGISTER_TYPE: namedLabel('admissionRegisterType') },
})
