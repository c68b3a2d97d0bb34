/*
 * Declares custom certificate specs to the framework, with list and record pages, a renderer that
 * links to a record, and one list offered at two places in the menu. Pages load on demand, and so
 * does the function that supplies the values of a new record.
 */
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { ListMenuEntry } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    CUSTOM_CERTIFICATE_SPEC: true
  }
}

/**
 * The suffix keeps the ids of the two entries apart: '' gives "certificate_spec-multiple_name",
 * and '-cartridge' is appended to that for the second.
 */
const listEntry = (place: string, parent: string): ListMenuEntry => ({
  id: `certificate_spec-multiple_name${place}`,
  parent,
  after: 'menu-safety-training-trainings',
})

export default defineModule({
  definition: {
    moduleName: 'custom-certificate-spec',
    primaryEntity: { class: 'com.halvestor.tulan.model.training.certificate.CustomCertificateSpec' },
    ui: {
      icon: 'fa-graduation-cap',
      translationBaseKey: 'CERTIFICATE_SPEC',
      typeInfo: {
        keys: ['.CustomCertificateSpec'],
        clazz: 'text-primary',
        name: 'CERTIFICATE_SPEC.MULTIPLE_NAME',
      },
      list: { dateIntervalEnabled: true, hideUserFilter: true, hideCompanyFilter: true, hideReport: true },
      menu: {
        list: [
          listEntry('', 'menu-safety-safety/menu-safety-training-training'),
          listEntry('-cartridge', 'menu-safety-training-training_management'),
        ],
      },
    },
  },
  pages: {
    list: () => import('./CertificateSpecList.vue'),
    record: () => import('./CertificateSpecPage.vue'),
    newRecord: lazy(() => import('./certificateSpec'), 'newCertificateSpec'),
    states: {
      list: { data: { pageHeader: { titleSmall: 'CERTIFICATE_SPEC.DESCRIPTION_FOR_ALL_COMPANIES' } } },
    },
  },
  renderers: {
    CUSTOM_CERTIFICATE_SPEC: recordLink({
      // The first part repeats the module name from the definition above, so the two have to
      // change together. An empty name gives way to the title.
      address: (id) => ['custom-certificate-spec', id],
      name: ({ name, title }: { name?: string; title?: string }) => name || title,
    }),
  },
})
