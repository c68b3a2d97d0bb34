/*
 * Declares the drug import screen as a state of its own, whose component is loaded on demand, with
 * a root breadcrumb and the DRUG_CREATE permission in its data.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'drug-import',
      parent: 'root',
      url: '/drug-import',
      component: () => import('./DrugImport.vue'),
      data: {
        pageHeader: { title: 'drug-import.TITLE', titleSmall: 'drug-import.DESCRIPTION' },
        createPermission: 'DRUG_CREATE',
      },
      onEnter: () => breadcrumbService.addRootItem('drug-import.BREADCRUMB', 'drug-import'),
    },
  ],
})
