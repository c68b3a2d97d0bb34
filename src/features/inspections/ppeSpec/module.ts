/*
 * Declares the PPE definition feature: its list and record pages, the blank record for a new one,
 * the menu entries, a link renderer and the labels of body parts. The edit and new states share
 * one page header. `ppeSpecAlias` serves both as the type info key and as the `_class` of new
 * records, and the `ppeBodyPart` label set is the one that `withDisplayName` reads.
 */
import { companyService } from '@/core/companies/companyService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { CustomMenuEntry } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import { ppeSpecAlias, ppeSpecClass } from './ppeSpec'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    PPE_SPEC: true
  }
}

const data = {
  pageHeader: { title: 'PPE_SPEC.MULTIPLE_NAME', titleSmall: 'PPE_SPEC.DEFINITION', isOnPage: true },
}

/**
 * Both menu entries open the same list, so only the id and the parent differ between them.
 */
const listEntry = (id: string, parent: string): CustomMenuEntry => ({
  id,
  parent,
  index: 0,
  label: 'PPE_SPEC.NAME',
  sref: 'ppe-specs',
  icon: 'fa-hard-hat',
  class: 'title',
})

export default defineModule({
  definition: {
    moduleName: 'ppe-spec',
    primaryEntity: { class: ppeSpecClass },
    ui: {
      icon: 'fa-hard-hat',
      translations: { description: 'PPE_SPEC.DEFINITION' },
      typeInfo: { keys: [ppeSpecAlias], clazz: 'text-primary', name: 'PPE_SPEC.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, hideUserFilter: true, hideCompanyFilter: true, hideReport: true },
    },
  },
  pages: {
    list: () => import('./PpeSpecList.vue'),
    record: () => import('./PpeSpecPage.vue'),
    // As a function it builds new arrays and a new strategy object on each call, so edits to one
    // new record can't show up in the next. The strategy starts without a `_class`, and
    // normaliseStrategy deletes one that still has none.
    newRecord: () => ({
      _class: ppeSpecAlias,
      type: undefined,
      createdByRef: undefined,
      relatedParts: [],
      relatedDangers: [],
      requirementStrategy: {},
      required: false,
    }),
    states: {
      edit: {
        resolve: { companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }) },
        data,
      },
      new: { url: '/ppe-spec-new', data },
    },
  },
  menuItems: [
    listEntry('ppe_spec-name-safety', 'menu-safety-safety/ppe_item-title'),
    listEntry('ppe_spec-name-root', 'ppe_item-title'),
  ],
  renderers: { PPE_SPEC: recordLink() },
  labels: { ppeBodyPart: { prefix: 'INCIDENT.BODY_PART', empty: 'FORMS.UNKNOWN' } },
})
