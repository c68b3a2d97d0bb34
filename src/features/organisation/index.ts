import { defineAsyncComponent } from 'vue'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import { entityService } from '@/core/records/entityService'
import { registerFieldKind } from '@/framework/fields/fieldKinds'
import { defineFeature, defineModule } from '@/framework/modules/feature'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { rendererService } from '@/framework/renderers/rendererService'
import type { PendingValues } from '@/framework/router/stateDef'
import { companyCell } from './company/companyCell'
import { companyEntries } from './company/companyEntries'
import { companyStates } from './company/companyStates'
import { departmentDefinition } from './department/department'
import { departmentStates } from './department/departmentStates'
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
    /** The companies that share a record. */
    multiCompanySharedSelect: FieldType<EntityReference[], { companies?: readonly TulanRecord[] }>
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

registerFieldKind('multiCompanySharedSelect', {
  input: () => import('./company/MultiCompanySharedSelect.vue'),
  show: (companies) => showCompany(companies, 'display'),
  width: 12,
})
registerFieldKind('department', {
  input: () => import('./department/DepartmentSelect.vue'),
  props: ({ company, companyRef, entity }) => ({ company: company ?? companyRef, entity }),
})
registerFieldKind('zone', {
  input: () => import('./zone/ZoneSelect.vue'),
  props: ({ doNotRedirect: _doNotRedirect, ...settings }) => settings,
})
registerFieldKind('location', { input: () => import('./location/LocationSelect.vue') })

/** The fields that say where something happened, for the `area` place of record pages. */
export const EntityRelatedAreaSelect = defineAsyncComponent(
  () => import('./area/EntityRelatedAreaSelect.vue'),
)

/** All of the page's company. */
const allOf = (address: string) => async (values: PendingValues) => {
  const companyId = (await values.company)?._id
  return companyId ? entityService.queryList(address, { companyIds: [companyId] }) : []
}
const departments = { resolve: { departments: allOf('department') } }

export default defineFeature({
  modules: [
    defineModule(departmentDefinition, {
      list: () => import('./department/DepartmentList.vue'),
      record: () => import('./department/DepartmentPage.vue'),
      states: { edit: departments, new: departments },
    }),
    defineModule(zoneDefinition, {
      list: () => import('./zone/ZoneList.vue'),
      record: () => import('./zone/ZonePage.vue'),
      newRecord: () => ({ zoneType: 'AREA' }),
      states: {
        new: { name: 'company.new-zone', url: '/new-zone', resolve: { zones: allOf('zone') } },
      },
    }),
    defineModule(locationDefinition, {
      list: () => import('./location/LocationList.vue'),
      record: () => import('./location/LocationPage.vue'),
    }),
  ],
  states: [...companyStates, ...departmentStates],
  ...companyEntries,
  labels: {
    establishmentType: { prefix: 'FORMS.ESTABLISHMENT_TYPE' },
    zoneType: { prefix: 'ZONE.TYPES' },
  },
  renderers: {
    COMPANY: companyCell,
    DEPARTMENT: recordLink(),
    LOCATION: recordLink(),
    ZONE: recordLink(),
    ZONE_TYPE: label('ZONE.TYPES'),
  },
})
