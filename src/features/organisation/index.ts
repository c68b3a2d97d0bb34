import type { ReferenceItem } from '@/core/records/types'
import { registerFieldKind } from '@/framework/fields/fieldKinds'
import { defineFeature, defineModule } from '@/framework/modules/feature'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { rendererService } from '@/framework/renderers/rendererService'
import { coming } from '@/framework/states/coming'
import { companyCell } from './company/companyCell'
import { companyEntries } from './company/companyEntries'
import { companyStates } from './company/companyStates'
import { departmentDefinition } from './department/department'
import { locationDefinition } from './location/location'
import { zoneDefinition } from './zone/zone'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    COMPANY: true
    DEPARTMENT: true
    LOCATION: true
    ZONE: true
    ZONE_TYPE: true
  }
}

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** An economic activity. */
    naceCode: FieldType<Partial<ReferenceItem>>
  }
}

export { useCompany } from './company/companyContext'

const showCompany = rendererService.Renderer('ENTITY_RELATION')
registerFieldKind('company', {
  input: () => import('./company/CompanySelect.vue'),
  show: (company) => showCompany(company, 'display'),
})
registerFieldKind('naceCode', {
  input: () => import('./company/NaceCodeInput.vue'),
  show: ({ _id, name }) => `${_id} - ${name}`,
  isEmpty: (code) => !code?._id,
  width: 12,
})

const data = { coming: 'COMING.ORGANISATION' }

export default defineFeature({
  modules: [
    defineModule(departmentDefinition, {
      list: () => import('./department/DepartmentList.vue'),
      record: coming,
      states: { edit: { data }, new: { data } },
    }),
    defineModule(zoneDefinition, {
      list: () => import('./zone/ZoneList.vue'),
      record: coming,
      states: { edit: { data }, new: { name: 'company.new-zone', url: '/new-zone', data } },
    }),
    defineModule(locationDefinition, {
      list: () => import('./location/LocationList.vue'),
      record: () => import('./location/LocationPage.vue'),
    }),
  ],
  states: companyStates,
  ...companyEntries,
  labels: { establishmentType: { prefix: 'FORMS.ESTABLISHMENT_TYPE' } },
  renderers: {
    COMPANY: companyCell,
    DEPARTMENT: recordLink(),
    LOCATION: recordLink(),
    ZONE: recordLink(),
    ZONE_TYPE: label('ZONE.TYPES'),
  },
})
