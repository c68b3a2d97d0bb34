/*
 * Declares the sustainability feature: a page of standards, a page for one category, a menu item,
 * type information, a renderer, a form field and a task that fills the cache. On the way to a
 * category's page the id in the address is resolved to the record, which then names the
 * breadcrumb. Table cells and the field share one renderer, so a category looks the same in both.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { createLink, emptyCell, lines } from '@/framework/renderers/markup'
import { type RendererKind, rendererService } from '@/framework/renderers/rendererService'
import type { SustainabilityCategory } from './sustainabilityCategory'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    sustainabilityCategory: FieldType<NamedEntry[], { entity?: object }>
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    SUSTAINABILITY_CATEGORY: true
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /**
     * Undefined when the id in the address isn't in the catalogue, so whatever uses the value has
     * to allow for that.
     */
    sustainabilityCategory: SustainabilityCategory | undefined
  }
}

/**
 * Serves both the address and the cache task. `lazy` picks the export by its name, so renaming one
 * there means changing the string here.
 */
const categories = () => import('./categories')
const model = 'com.halvestor.tulan.model.sustainability'
const title = 'SUSTAINABILITY.STANDARDS.MULTIPLE_NAME'
const data = { pageHeader: { title }, dateIntervalEnabled: true }

const nameOf = ({ _id, name }: SustainabilityCategory) => `${_id}- ${name}`

const categoryLinks: RendererKind<SustainabilityCategory | SustainabilityCategory[] | null | undefined> = (
  value,
  type,
) => {
  // Brings all inputs to one form: null becomes an empty list, a single category a list of one,
  // and a list stays as it is.
  const items = [value ?? []].flat()
  // Covers a missing value and an empty list alike.
  if (!items[0]) return emptyCell(type)
  // Other uses than display get plain text without a link, and of several categories only the
  // first.
  if (type !== 'display') return nameOf(items[0])
  return lines(items, (item) =>
    createLink({ address: ['sustainability-category-info', item._id], name: nameOf(item), maxLength: 500 }),
  )
}

export default defineModule({
  states: [
    {
      name: 'sustainability-standards',
      parent: 'root',
      url: '/sustainability-standards',
      component: () => import('./SustainabilityStandards.vue'),
      data,
    },
    {
      name: 'sustainability-category-info',
      parent: 'root',
      url: '/sustainability-category-info/:sustainabilityCategoryId',
      component: () => import('./SustainabilityCategoryInfo.vue'),
      resolve: { sustainabilityCategory: lazy(categories, 'categoryOfAddress') },
      data,
      // The name is added to what `addRootItem` returns, so the standards come before the category
      // in the trail. `void` drops the result, and entering the page doesn't wait for it.
      onEnter: ({ sustainabilityCategory, params }) =>
        void breadcrumbService
          .addRootItem(title, 'sustainability-standards')
          .addEntityName(sustainabilityCategory, 'sustainability-category-info', params),
    },
  ],
  menuItems: [
    {
      label: title,
      module: 'SUSTAINABILITY',
      sref: 'sustainability-standards',
      icon: 'fa-tree',
      class: 'title',
      parent: 'sustainability-menu',
      after: 'menu-general-policies-sustainability',
    },
  ],
  typeInfo: [
    {
      keys: [
        'SUSTAINABILITY_CATEGORY',
        `${model}.AbstractSustainabilityStandard`,
        `${model}.GriSustainabilityStandard`,
        `${model}.SdgSustainabilityStandard`,
      ],
      info: {
        href: 'sustainability-category-info',
        icon: 'fa-tree',
        clazz: 'text-warning',
        name: 'BREADCRUMB.SUSTAINABILITY_CATEGORIES',
      },
    },
  ],
  contributions: { preCacheTasks: { SUSTAINABILITY: lazy(categories, 'preCacheCategories') } },
  renderers: { SUSTAINABILITY_CATEGORY: categoryLinks },
  fieldKinds: {
    sustainabilityCategory: {
      input: () => import('./SustainabilityCategorySelect.vue'),
      // The record around the field is none of the input's settings.
      props: () => ({}),
      // A new list each time, so that forms don't share their choice.
      preset: () => [],
      // Asks for `display`, since any other type would give the first category alone.
      show: (categories) => rendererService.Renderer('SUSTAINABILITY_CATEGORY')(categories, 'display'),
      width: 12,
    },
  },
})
