/*
 * Declares the page at `/document-transfer` and the menu item that leads to it. The item's `sref`
 * repeats the name of the state, and so does the breadcrumb added on entry, so a new name has to
 * be given in all three places.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'document-transfer',
      parent: 'root',
      url: '/document-transfer',
      // The dynamic import keeps the screen out of the bundle that holds this declaration.
      component: () => import('./DocumentTransfer.vue'),
      data: { pageHeader: { title: 'DOCUMENT_TRANSFER.NAME', titleSmall: 'DOCUMENT_TRANSFER.DESCRIPTION' } },
      onEnter: () => breadcrumbService.addRootItem('DOCUMENT_TRANSFER.NAME', 'document-transfer'),
    },
  ],
  menuItems: [
    {
      label: 'DOCUMENT_TRANSFER.NAME',
      id: 'document_transfer-name',
      module: 'DOCUMENT_TRANSFER',
      sref: 'document-transfer',
      icon: 'fa-dolly',
      class: 'title',
      parent: 'menu-general-document-document',
      after: 'menu-general-document-templates',
    },
  ],
})
