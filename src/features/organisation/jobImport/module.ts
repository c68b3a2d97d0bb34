/*
 * Declares the page for importing job assignments and its menu item. The item needs the module
 * MULTICOMPANY together with SAFETY or HEALTHCARE, so neither of these two is enough alone. It
 * also asks for two permissions, of which the page itself names only `JOB_CREATE`.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'managing-entity.job-assignment-import',
      url: '/job-assignment-import',
      component: () => import('./JobAssignmentImport.vue'),
      data: {
        pageHeader: { title: 'JOB_ASSIGNMENT.UPLOAD', titleSmall: 'JOB_ASSIGNMENT.DESCRIPTION_BULK' },
        createPermission: 'JOB_CREATE',
      },
      // Repeats the full name of the state, which must change along with `name` and `sref`.
      onEnter: () =>
        breadcrumbService.addRootItem('JOB_ASSIGNMENT.UPLOAD', 'managing-entity.job-assignment-import'),
    },
  ],
  menuItems: [
    {
      label: 'JOB_ASSIGNMENT.IMPORT',
      id: 'job_assignment-import',
      module: { allOf: [{ anyOf: ['SAFETY', 'HEALTHCARE'] }, 'MULTICOMPANY'] },
      permission: { allOf: ['UI_GENERAL_CREATE', 'JOB_CREATE'] },
      sref: 'managing-entity.job-assignment-import',
      icon: 'fa-file-lines',
      class: 'title',
      parent: 'menu-import-import',
      after: 'menu-import-employee',
    },
  ],
})
