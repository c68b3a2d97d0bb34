import { moduleIds, defaultModuleIds } from '../access/modules.ts'
import { namedRecordId } from '../records/recordIds.ts'
import type { Store } from '../records/store.ts'
import { createTenant } from '../access/tenants.ts'

export const providerId = namedRecordId('tenant provider')
export const plantId = namedRecordId('tenant plant')

const active = (ids: string[]) => ids.map((id) => ({ module: { _id: id, name: id, type: '.TulanModule' } }))

/** A service provider with client companies, and a plant of another country that manages itself. */
export function seedTenants(store: Store): void {
  createTenant(store, {
    _id: providerId,
    name: 'Karaçınar Ortak Sağlık Güvenlik Birimi',
    serviceProvider: true,
    activeModules: active(defaultModuleIds),
    jobAccountabilityScope: { _class: '.OutsourceAccountable' },
  })
  createTenant(store, {
    _id: plantId,
    name: 'Brackwater Castings',
    countryOfOriginId: '840',
    languageId: 'en',
    activeModules: active(
      moduleIds.filter((id) => !/^(MULTICOMPANY|PHARMA|LITERATURE|INCIDENT_SGK|IBYS)/.test(id)),
    ),
  })
}
