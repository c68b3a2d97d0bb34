import organisation from '@/features/organisation'
import { defineFeature, defineModule, type Feature } from '@/framework/modules/feature'

/** A record type with an import page, and a page on which places are chosen. */
const machinery = defineFeature({
  modules: [
    defineModule(
      {
        moduleName: 'machinery',
        primaryEntity: { class: 'com.halvestor.tulan.model.machinery.Machinery' },
        ui: {
          translations: { name: 'İş ekipmanı', multipleName: 'İş ekipmanları', import: 'İş ekipmanı yükle' },
        },
      },
      { import: () => import('./MachineryImport.vue'), record: () => import('./MachineryPage.vue') },
    ),
  ],
})

/** A record type whose list has a detailed spreadsheet. */
const incidents = defineFeature({
  modules: [
    defineModule(
      {
        moduleName: 'incident',
        primaryEntity: { class: 'com.halvestor.tulan.model.incident.Incident' },
        ui: { translations: { name: 'Olay', multipleName: 'Olaylar', description: 'Örnek liste' } },
      },
      { list: () => import('./IncidentList.vue') },
    ),
  ],
})

/** A record type that keeps a history and is revised. */
const checklists = defineFeature({
  modules: [
    defineModule(
      {
        moduleName: 'checklist-spec',
        primaryEntity: { class: 'com.halvestor.tulan.model.checklist.spec.ChecklistSpec' },
        ui: { translations: { name: 'Kontrol listesi', multipleName: 'Kontrol listeleri' } },
      },
      { record: () => import('./ChecklistPage.vue') },
    ),
  ],
})

export const features: Feature[] = [organisation, machinery, incidents, checklists]
