/*
 * Declares the form pages to the application: routes with their breadcrumbs, menu entries, the
 * link and icon of the record class, its list table and the component for a task's step. The parts
 * refer to each other by plain strings, so renaming a state means changing the menu entries and
 * breadcrumbs that name it too. Components are given as functions around `import()`, which keeps
 * their code out of this module until one is called. The `declare module` blocks only add types
 * and leave nothing at run time.
 */
import { companyPage } from '@/catalog/menu/targets'
import type { EntityReference } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { FilledForm, FormTemplate } from './tree/form'
import type { FormHolder } from './tree/formHolder'

/**
 * Because this file has imports of its own, this block and the three after it extend the existing
 * interfaces; in a file without imports or exports they would declare the modules anew.
 */
declare module '@/core/context' {
  interface PageContext {
    /** The open form as it is stored; only its template while it is new. */
    filledForm: FilledForm & {
      formTemplate?: FormTemplate
      entity?: { entityType?: string; entityId?: string; entityName?: string }
      lastModifiedBy?: EntityReference | string
    }
  }
}
declare module '@/framework/router/stateDef' {
  interface StateData {
    /** Of the form that a task's step fills in. */
    templateId?: string
  }
}
declare module '@/framework/wizard/wizard' {
  interface StepPayload {
    formId?: string
    action?: string
  }
}
declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** In the print dialog of a saved form, mounted whenever it opens. `download` prints with further parameters. */
    'filledForm.print': {
      /**
       * Required, as the dialog belongs to a saved form, while `ownerId` may be missing.
       */
      formId: string
      ownerId?: string
      form: FormHolder
      /**
       * Undefined values are allowed, so a caller can pass an optional setting without testing it
       * first.
       */
      download(params: Record<string, string | undefined>): void
      close(): void
    }
    /**
     * Text buttons in the bar of a form that is saved and not archived. What works on the stored form calls
     * `saveFirst`, and goes on only with true.
     */
    'filledForm.actions': { formId: string; company?: EntityReference; saveFirst(): Promise<boolean> }
  }
}

/**
 * Used as a key in both `typeInfo` and `tables`; the two must stay equal for the class to have its
 * link and its list.
 */
const formClass = 'com.halvestor.tulan.model.form.filled.FilledForm'
/**
 * One loader for the general list, the company's list and `tables`. The module system keeps what
 * was imported, so they share a single module.
 */
const list = () => import('./FilledFormList.vue')
/**
 * The general and the company's detail state open the same page, so a change to it shows in both.
 */
const formPage = () => import('./page/FilledFormPage.vue')
/**
 * Goes into the `testId` of the two list entries below. It is part of an identifier there, not a
 * parameter that is passed to the state.
 */
const assessmentsOnly = "filledFormQuery:{includedTemplateIds:['RSKDEG']}"

export default defineModule({
  states: [
    {
      name: 'forms',
      parent: 'list',
      url: '/forms',
      component: list,
      data: { pageHeader: { title: 'PAGE_HEADER.FORMS.TITLE', titleSmall: 'PAGE_HEADER.FORMS.DESCRIPTION' } },
      // The second argument repeats the name of this state.
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.FORMS', 'forms'),
    },
    {
      name: 'company.list.forms',
      url: '/form',
      component: list,
      data: { pageHeader: { title: 'PAGE_HEADER.FORMS.TITLE', titleSmall: 'COMPANY.DESCRIPTION_LIST' } },
      // Hands over the company of the route along with this state's own name, so the crumb belongs
      // to the company's list and not to the general one.
      onEnter: ({ company }) =>
        breadcrumbService.addCompanyList(company, 'BREADCRUMB.FORMS', 'company.list.forms'),
    },
    {
      name: 'form-detail',
      parent: 'root',
      url: '/form/:templateId/:formId?isRevisionBeingCreated&formInputItemFocus&entityId',
      component: formPage,
      views: { 'header@': () => import('./page/FilledFormHeader.vue') },
      data: { pageHeader: { title: 'BREADCRUMB.FORM', isOnPage: true } },
      // The order of the calls is the order of the trail: first the list, then the form.
      onEnter: () =>
        breadcrumbService
          .addRootItem('BREADCRUMB.FORMS', 'forms')
          .addCustomItem('BREADCRUMB.FORM', 'form-detail'),
    },
    {
      name: 'company.form-detail',
      url: '/form/:templateId/:formId',
      component: formPage,
      data: { pageHeader: { title: 'BREADCRUMB.FORM' } },
      // Here the trail begins with the company's list instead of the general one, and the last
      // crumb is added without a state name.
      onEnter: ({ company }) =>
        breadcrumbService
          .addCompanyList(company, 'BREADCRUMB.FORMS', 'company.list.forms')
          .addCustomItem('BREADCRUMB.FORM'),
    },
    {
      name: 'company.riskassessment-import',
      url: '/risk-assessment-import',
      // The `resolve` below awaits the company of the route and wraps it, so `companies` is a list
      // of exactly one.
      component: () => import('../assessmentImport/RiskAssessmentImport.vue'),
      resolve: { companies: async ({ company }) => [await company] },
      data: {
        pageHeader: { title: 'RISK_ASSESSMENT.UPLOAD', titleSmall: 'RISK_ASSESSMENT.IMPORT_FROM_EXCEL' },
        createPermission: { allOf: ['UI_GENERAL_CREATE', 'UI_RISKASSESSMENT_UPLOAD'] },
      },
      // Passes this state's own name, whereas the company's detail state passes that of the list
      // above it.
      onEnter: ({ company }) =>
        breadcrumbService.addCompanyList(company, 'RISK_ASSESSMENT.IMPORT', 'company.riskassessment-import'),
    },
  ],
  menuItems: [
    {
      id: 'risk_assessment-multiple_name',
      label: 'RISK_ASSESSMENT.MULTIPLE_NAME',
      sref: 'forms',
      testId: `menu-item-forms({${assessmentsOnly}})`,
      icon: 'fa-traffic-light',
      class: 'title',
      parent: 'MENU.SAFETY.SAFETY/RISK_ASSESSMENT.NAME',
    },
    {
      label: 'RISK_ASSESSMENT.IMPORT',
      ...companyPage('company.riskassessment-import'),
      icon: 'fa-traffic-light',
      class: 'title',
      module: 'RISK_ASSESSMENT',
      permission: { allOf: ['UI_GENERAL_CREATE', 'UI_RISKASSESSMENT_UPLOAD'] },
      parent: 'MENU.IMPORT.IMPORT/MENU.SAFETY.SAFETY',
    },
    {
      label: 'RISK_ASSESSMENT.NEW',
      sref: 'company.form-detail',
      // The template is fixed beforehand, and `formId` is null because there is no stored form
      // yet; `openFilledForm` likewise takes a missing id for a new form.
      params: ({ company }) => ({ companyId: company?._id, templateId: 'RSKDEG', formId: null }),
      testId: "menu-item-company.form-detail({companyId: export.company._id,templateId:'RSKDEG'})",
      icon: 'fa-traffic-light-stop',
      class: 'title',
      module: 'RISK_ASSESSMENT',
      permission: 'UI_GENERAL_CREATE',
      // Evaluated against the context it is given: false on a phone, true elsewhere.
      visible: ({ isPhone }) => !isPhone,
      hiddenOnMenu: true,
    },
    {
      type: 'appendAdditional',
      label: 'RISK_ASSESSMENT.COMPANY',
      sref: 'company.list.forms',
      // Without a company the optional chaining gives an undefined `companyId` instead of an
      // error.
      params: ({ company }) => ({ companyId: company?._id }),
      testId: `menu-item-company.list.forms({companyId: export.company._id,${assessmentsOnly}})`,
      icon: 'fa-copy',
      class: 'title',
      module: 'RISK_ASSESSMENT',
      parent: 'export.company.name/MENU.SAFETY.SAFETY',
      after: 'MENU.SAFETY.TRAINING.COMPANY_TRAININGS',
    },
  ],
  typeInfo: [
    {
      keys: ['FILLED_FORM', formClass],
      info: { href: 'form/', icon: 'fa-file-alt', clazz: 'text-success', name: 'RISK_ASSESSMENT.NAME' },
    },
  ],
  tables: { [formClass]: list },
  contributions: { taskSteps: { RSKDEG: () => import('./page/FilledFormStep.vue') } },
})
