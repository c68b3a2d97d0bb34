import { defineFeature, defineModule } from '@/framework/modules/feature'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { coming } from '@/framework/states/coming'
import { companyStates } from './company/companyStates'
import { departmentDefinition } from './department/department'
import { locationDefinition } from './location/location'
import { zoneDefinition } from './zone/zone'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    DEPARTMENT: true
    LOCATION: true
    ZONE: true
    ZONE_TYPE: true
  }
}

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
  renderers: {
    DEPARTMENT: recordLink(),
    LOCATION: recordLink(),
    ZONE: recordLink(),
    ZONE_TYPE: label('ZONE.TYPES'),
  },
})
