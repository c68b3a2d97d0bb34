/*
 * Declares the list of crawl sessions and the page of a single one, plus the renderer that links
 * to a session. Both states begin their breadcrumb with the same root item, and the page of a
 * session adds the session's name to it. That name comes from the record that `readSession`
 * resolves by the id in the URL.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { CrawlSession } from './crawlSession'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    CRAWL_SESSION: true
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    crawlSession: CrawlSession
  }
}

const title = 'CRAWL_SESSION.MULTIPLE_NAME'
/**
 * Returns the breadcrumb service's result so that the session page can chain its own item.
 */
const crumb = () => breadcrumbService.addRootItem(title, 'crawlsessions')

export default defineModule({
  states: [
    {
      name: 'crawlsessions',
      parent: 'root',
      url: '/crawl-sessions',
      component: () => import('./CrawlSessionList.vue'),
      data: { pageHeader: { title, titleSmall: 'CRAWL_SESSION.DESCRIPTION' }, saveState: true },
      onEnter: crumb,
    },
    {
      name: 'crawlsession',
      parent: 'root',
      url: '/crawl-session/:crawlSessionId',
      component: () => import('./CrawlSessionPage.vue'),
      resolve: { crawlSession: lazy(() => import('./readSession'), 'readSession') },
      data: { pageHeader: { title: 'CRAWL_SESSION.NAME', isOnPage: true } },
      // A session without a name gets an empty crumb.
      onEnter: ({ crawlSession: { name = '' } }) => crumb().addCustomItem(name),
    },
  ],
  renderers: { CRAWL_SESSION: recordLink() },
})
