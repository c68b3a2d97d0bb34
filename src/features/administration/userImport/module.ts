/*
 * Declares the page at /user-import, whose component is loaded on demand, names USER_CREATE as its
 * create permission and adds its root breadcrumb on entry.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'user-import',
      parent: 'root',
      url: '/user-import',
      component: () => import('./UserImport.vue'),
      data: {
        pageHeader: { title: 'PAGE_HEADER.USERSBULK.TITLE', titleSmall: 'PAGE_HEADER.USERSBULK.DESCRIPTION' },
        createPermission: 'USER_CREATE',
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.USER_IMPORT', 'user-import'),
    },
  ],
})
