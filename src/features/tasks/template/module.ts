/*
 * Declares the page that lists templates and the page that uploads one, both loaded only when they
 * are needed. The list takes its `action` from the address, directly after "/template".
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

/**
 * Shared by both states: the list shows this crumb alone, the upload page adds its own behind it.
 * It is a function so that the crumb is set on entering a state, not when the module loads.
 */
const listCrumb = () => breadcrumbService.addRootItem('BREADCRUMB.TEMPLATES', 'templates')

export default defineModule({
  states: [
    {
      name: 'template-upload',
      parent: 'root',
      url: '/template-upload',
      component: () => import('./TemplateUpload.vue'),
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.UPLOADTEMPLATE.TITLE',
          titleSmall: 'PAGE_HEADER.UPLOADTEMPLATE.DESCRIPTION',
        },
      },
      onEnter: () => listCrumb().addCustomItem('BREADCRUMB.UPLOAD_TEMPLATE', 'template-upload'),
    },
    {
      name: 'templates',
      parent: 'root',
      url: '/template:action',
      component: () => import('./TemplatesPage.vue'),
      resolve: { action: ({ params }) => params.action },
      data: {
        pageHeader: { title: 'PAGE_HEADER.TEMPLATES.TITLE', titleSmall: 'PAGE_HEADER.TEMPLATES.DESCRIPTION' },
      },
      onEnter: listCrumb,
    },
  ],
})
