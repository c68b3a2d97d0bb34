/*
 * Declares the page of one literature source and the renderers for links to sources and for their
 * types. The page state resolves the container that holds the source, found by the source id in
 * the URL, and the breadcrumb leads from the container list through that container to the source.
 * The label key of a type loses the leading dot and the `CrawlResource` ending, so
 * `.HttpCrawlResource` becomes `CRAWL_RESOURCE.TYPES.Http`.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { namedLabel } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { CrawlContainer } from '../crawlContainer/crawlContainer'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    CRAWL_RESOURCE: true
    CRAWL_RESOURCE_TYPE: true
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** Holds the source that the page is about. */
    crawlContainer: CrawlContainer
  }
}

export default defineModule({
  states: [
    {
      name: 'crawlresource',
      parent: 'root',
      url: '/crawl-resource/:crawlResourceId',
      component: () => import('./CrawlResourcePage.vue'),
      resolve: {
        crawlContainer: lazy(() => import('./readContainer'), 'containerOfPage'),
        // Passes the id on beside the container, since the container may hold several sources.
        crawlResourceId: ({ params }) => params.crawlResourceId,
      },
      data: { pageHeader: { title: 'CRAWL_RESOURCE.NAME', isOnPage: true } },
      // The source has no record of its own to read here, so its name is searched by id among the
      // container's sources. A missing name gives an empty crumb.
      onEnter: ({ crawlContainer: { _id, name = '', crawlResources }, params }) =>
        breadcrumbService
          .addRootItem('CRAWL_CONTAINER.MULTIPLE_NAME', 'crawlcontainers')
          .addCustomItem(name, 'crawlcontainer', { crawlContainerId: _id })
          .addCustomItem(crawlResources?.find((one) => one._id === params.crawlResourceId)?.name ?? ''),
    },
  ],
  typeInfo: [
    {
      keys: ['CRAWL_RESOURCE'],
      info: { href: 'crawl-resource', icon: 'fa-search', clazz: 'text-info', name: 'CRAWL_RESOURCE.NAME' },
    },
  ],
  renderers: { CRAWL_RESOURCE: recordLink(), CRAWL_RESOURCE_TYPE: namedLabel('crawlResourceType') },
  labels: {
    crawlResourceType: { keyOf: (type) => `CRAWL_RESOURCE.TYPES.${type.replace(/^\.|CrawlResource$/g, '')}` },
  },
})
