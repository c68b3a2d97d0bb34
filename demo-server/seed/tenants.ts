/*
 * Fills a store with the sample tenants by one createTenant call each. Their ids are derived from
 * fixed names and exported, so other code can point at a tenant without searching for it. The
 * calls share one start day and, except for the starter, one authentication setting; they differ
 * mainly in modules and scope.
 */
import { moduleIds, defaultModuleIds } from '../access/modules.ts'
import { drugSafetyContracts } from '../areas/organisation/workLists.ts'
import { activeModulesOf } from '../areas/administration/moduleCatalogue.ts'
import { namedRecordId } from '../records/recordIds.ts'
import type { Store } from '../records/store.ts'
import { createTenant } from '../access/tenants.ts'

export const providerId = namedRecordId('tenant provider')
export const plantId = namedRecordId('tenant plant')
export const starterId = namedRecordId('tenant starter')
export const pharmaId = namedRecordId('tenant pharma')

/**
 * Date.UTC counts months from zero, so the 2 means March, and the hour is UTC whatever the
 * machine's time zone.
 */
const firstDay = Date.UTC(2023, 2, 6, 9)
const active = (ids: string[]) => activeModulesOf(ids, firstDay)
const withoutSecondFactor = {
  mfaProperties: { authType: 'NONE', applicableUserTypes: ['MANAGING_USER'], applicableChannels: ['SMS'] },
}

/**
 * A service provider with client companies, one without any yet, a plant abroad that manages itself, and a
 * group of pharma companies that watches over the safety of its drugs.
 */
export function seedTenants(store: Store): void {
  createTenant(store, {
    _id: providerId,
    name: 'Karaçınar Ortak Sağlık Güvenlik Birimi',
    serviceProvider: true,
    groupId: 'Marmara',
    creationDate: firstDay,
    address: { countryId: '792', provinceId: '41', addressText: 'Yeniköy Mah. Çınar Cad. No: 14' },
    authenticationProperties: withoutSecondFactor,
    activeModules: active(defaultModuleIds),
    jobAccountabilityScope: { _class: '.OutsourceAccountable' },
  })
  // Gives no creationDate, address or authenticationProperties, so these are left to createTenant;
  // its modules still get firstDay.
  createTenant(store, {
    _id: starterId,
    name: 'Ilgın Ortak Sağlık Güvenlik Birimi',
    serviceProvider: true,
    activeModules: active(defaultModuleIds),
    jobAccountabilityScope: { _class: '.OutsourceAccountable' },
  })
  // Takes the modules by exclusion: the pattern is anchored only at the start, so PHARMA also
  // drops PHARMACOVIGILANCE, and a new module without one of these prefixes reaches this tenant by
  // itself.
  createTenant(store, {
    _id: plantId,
    name: 'Brackwater Castings',
    countryOfOriginId: '840',
    languageId: 'en',
    creationDate: firstDay,
    address: { countryId: '840', addressText: '210 Foundry Road, Erie, PA' },
    authenticationProperties: withoutSecondFactor,
    activeModules: active(
      moduleIds.filter((id) => !/^(MULTICOMPANY|PHARMA|LITERATURE|INCIDENT_SGK|IBYS)/.test(id)),
    ),
  })
  // Names its modules one by one, so additions to defaultModuleIds do not reach it.
  createTenant(store, {
    _id: pharmaId,
    name: 'Tuvana İlaç Grubu',
    serviceProvider: true,
    creationDate: firstDay,
    address: { countryId: '792', provinceId: '34', addressText: 'Reşitpaşa Mah. Eski Büyükdere Cad. No: 18' },
    authenticationProperties: withoutSecondFactor,
    activeModules: active(['LITERATURE_SCAN', 'MULTICOMPANY', 'PHARMA', 'PHARMACOVIGILANCE']),
    applicableEventContractRefs: { Job: drugSafetyContracts.map(({ _id, name }) => ({ _id, name })) },
    jobAccountabilityScope: { _class: '.SelfAccountable' },
  })
}
