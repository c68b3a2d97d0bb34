/*
 * Declares training certificates to the framework: their pages, menu entry, cell renderer and two
 * sections shown on other screens. The renderer and the cell action work as a pair, the first
 * writing a link that carries the certificate's id and the second opening the stored record for
 * that id in a dialog. Pages and sections are given as import functions, so their components load
 * on demand.
 */
import { defineModule, section } from '@/framework/declaration/defineModule'
import { openStoredRecordDialog } from '@/framework/fields/picker/recordForms'
import { actionLink, emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import { certificateClass, certificateName, type TrainingCertificate } from './trainingCertificate'

/**
 * Merges the kind into the service's interface for the type checker; the name has to match the key
 * under "renderers".
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    TRAINING_CERTIFICATE: true
  }
}

/** Shows the certificate, in a dialog. */
const nameLink: RendererKind<TrainingCertificate | null | undefined> = (certificate, type) => {
  // Has to come first, since certificateName destructures its argument and would throw on null.
  if (!certificate) return emptyCell(type)
  const name = certificateName(certificate) ?? t('UNDEFINED')
  // Markup is made for display alone, and other types get the bare name. The action's name must
  // equal the key in "cellActions", whose handler reads this id.
  return type === 'display' ? actionLink('show-certificate', { id: certificate._id }, html`${name}`) : name
}

export default defineModule({
  definition: {
    moduleName: 'training-certificate',
    primaryEntity: { class: 'com.halvestor.tulan.model.training.certificate.TrainingCertificate' },
    ui: {
      icon: 'fa-graduation-cap',
      translationBaseKey: 'CERTIFICATE',
      typeInfo: { clazz: 'text-primary', name: 'CERTIFICATE.MULTIPLE_NAME' },
      states: { companyList: false, edit: false, view: true, new: false, import: false },
      list: {
        dateIntervalEnabled: true,
        hideUserFilter: true,
        dateQueryField: 'certificationDate',
        dateFilterLabelKey: 'LIST.GENERAL.DATE',
      },
      menu: {
        list: {
          id: 'certificate-multiple_name',
          parent: 'menu-safety-safety/menu-safety-training-training',
          after: 'menu-safety-training-trainings',
        },
      },
    },
  },
  pages: {
    list: () => import('./TrainingCertificateList.vue'),
    record: () => import('./TrainingCertificatePage.vue'),
  },
  renderers: { TRAINING_CERTIFICATE: nameLink },
  cellActions: { 'show-certificate': ({ id }) => openStoredRecordDialog(certificateClass, id!) },
  sections: [
    section('employee.sections', () => import('./EmployeeCertificates.vue'), {
      module: 'CERTIFICATE',
      permission: 'TRAINING_CERTIFICATE_LIST',
    }),
    section('corporateSettings.cards', () => import('./TrainingCertificatePolicyConfiguration.vue'), {
      order: 50,
      module: 'CERTIFICATE',
      permission: 'MANAGING_ENTITY_CONFIG_MODIFY_CREATEDBY_SELF',
    }),
  ],
})
