import { modules as features } from '@/features/index'
import { defineModule, type ModulesByPath } from '@/framework/declaration/defineModule'

/** A record type with a page on which places are chosen. */
const machinery = defineModule({
  definition: {
    moduleName: 'machinery',
    primaryEntity: { class: 'com.halvestor.tulan.model.machinery.Machinery' },
    ui: {
      translations: { name: 'İş ekipmanı', multipleName: 'İş ekipmanları' },
    },
  },
  pages: { record: () => import('./MachineryPage.vue') },
})

/** A record type that keeps a history and is revised. */
const checklists = defineModule({
  definition: {
    moduleName: 'checklist-spec',
    primaryEntity: { class: 'com.halvestor.tulan.model.checklist.spec.ChecklistSpec' },
    ui: { translations: { name: 'Kontrol listesi', multipleName: 'Kontrol listeleri' } },
  },
  pages: { record: () => import('./ChecklistPage.vue') },
})

/** A page that opens the short form of an incident. */
const examinations = defineModule({
  states: [
    {
      name: 'accident-examination',
      parent: 'root',
      url: '/accident-examination/:employeeId',
      component: () => import('./AccidentExamination.vue'),
    },
  ],
})

export const modules: ModulesByPath = { ...features, machinery, checklists, examinations }
