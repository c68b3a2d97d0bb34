import type { Company } from '@/core/companies/company'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import { label } from '@/framework/renderers/factories'
import { approvalGuards } from './approvalRule'
import { companyCell } from './companyCell'
import { companyEntries } from './companyEntries'
import { companyStates } from './companyStates'
import { dangerOfIndustry, naceCode, naceCodeWithDanger, naicsCode } from './fields/industryCells'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    COMPANY: true
    NACE_CODE: true
    NAICS_CODE: true
    WARNING_CLASSIFICATION: true
    WARNING_CLASSIFICATION_BY_NACE_ID: true
  }
}

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    company: FieldType<
      Entry,
      {
        /** The user's companies unless given. */
        companies?: readonly TulanRecord[]
        /** Starts with the first one. */
        autoSelect?: boolean
        /** The list is there without a click. */
        opened?: boolean
      }
    >
    /** Groups of companies. */
    companyContainerSelect: FieldType<EntityReference[]>
    /** An economic activity. */
    naceCode: FieldType<Partial<ReferenceItem>>
    /** Up to three of them. */
    naceCodes: FieldType<ReferenceItem[]>
    /** The companies that share a record. */
    multiCompanySharedSelect: FieldType<EntityReference[], { companies?: readonly TulanRecord[] }>
  }
}

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** At the top of the company's page, above its tiles. */
    'company.top': { company: Company }
    /** Above the job assignments on the company's page: what can be done under its contracts. */
    'company.jobActions': { company: Company }
    /** On the company's page, above its general information: what needs attention. */
    'company.alerts': { company: Company }
    /** On the company's page, below its general information. Its own sections have the orders 10 to 40. */
    'company.sections': { company: Company }
  }
}

export default defineModule({
  // Companies lead the tiles and the menu branches that they share with others.
  order: -1,
  states: companyStates,
  guards: approvalGuards,
  ...companyEntries,
  sections: [
    section('company.sections', () => import('../limitedUser/LimitedUserList.vue'), {
      order: 10,
      module: 'LIMITED_USER',
      permission: 'USER_LIMITED_READ',
    }),
    section('company.sections', () => import('./CompanyHierarchicalEntities.vue'), {
      order: 30,
      module: { anyOf: ['ZONE', 'DEPARTMENT'] },
      permission: everybody,
    }),
    section('company.sections', () => import('./CompanyAddress.vue'), {
      order: 40,
      permission: everybody,
      when: ({ company }) => !!company.address?.addressText,
    }),
  ],
  renderers: {
    COMPANY: companyCell,
    NACE_CODE: naceCode,
    NAICS_CODE: naicsCode,
    WARNING_CLASSIFICATION: label('COMPANY.WARNING_CLASSIFICATION'),
    WARNING_CLASSIFICATION_BY_NACE_ID: dangerOfIndustry,
  },
  labels: { establishmentType: { prefix: 'FORMS.ESTABLISHMENT_TYPE' } },
  fieldKinds: {
    company: { input: () => import('./fields/CompanySelect.vue'), show: showReferences },
    companyContainerSelect: {
      input: () => import('./fields/CompanyContainerSelect.vue'),
      show: showReferences,
    },
    naceCode: {
      input: () => import('./fields/NaceCodeInput.vue'),
      show: (code) => naceCode(code, 'display', {}, { kind: 'NACE_CODE' }),
      isEmpty: (code) => !code?._id,
      width: 12,
    },
    naceCodes: {
      input: () => import('./fields/NaceCodesInput.vue'),
      show: (codes) => codes.map(naceCodeWithDanger).join('\n'),
      width: 12,
    },
    multiCompanySharedSelect: {
      input: () => import('./fields/MultiCompanySharedSelect.vue'),
      show: showReferences,
      width: 12,
    },
  },
})
