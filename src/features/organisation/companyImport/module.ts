/*
 * Declares the page for uploading companies in bulk, with its address, header and the permission
 * it names; its component is imported on demand, and entering it sets the root breadcrumb.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'managing-entity.company-import',
      url: '/company-import',
      component: () => import('./CompanyImport.vue'),
      data: {
        pageHeader: { title: 'COMPANY.UPLOAD', titleSmall: 'COMPANY.DESCRIPTION_BULK' },
        createPermission: 'COMPANY_CREATE',
      },
      onEnter: () => breadcrumbService.addRootItem('COMPANY.UPLOAD', 'managing-entity.company-import'),
    },
  ],
})
