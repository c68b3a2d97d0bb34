import organisation from '@/features/organisation'
import { defineFeature, defineModule, type Feature } from '@/framework/modules/feature'

/** A record type with an import page, beside what the client has. */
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
      { import: () => import('./MachineryImport.vue') },
    ),
  ],
})

export const features: Feature[] = [organisation, machinery]
