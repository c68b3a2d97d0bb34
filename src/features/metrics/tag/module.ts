/*
 * Declares the tag module: its list and record pages, its menu entry and the ways tags appear on
 * other records. The two module augmentations add the names TAG and tagging to the framework's
 * types, and the definition supplies a renderer and a field kind under the same names, so each
 * pair has to change together. Components are given as functions with a dynamic import, which load
 * nothing until they are called.
 */
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import { recordLink } from '@/framework/renderers/recordLinks'
import { type Taggable, tagClass } from './tag'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    tagging: FieldType<NamedEntry[], { entity: Omit<Taggable, 'tags'> }>
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    TAG: true
  }
}

const data = { pageHeader: { title: 'TAG.NAME', titleSmall: 'TAG.RECORD_DESCRIPTION', isOnPage: true } }

export default defineModule({
  definition: {
    moduleName: 'tag',
    primaryEntity: { class: tagClass },
    ui: {
      icon: 'fa-tag',
      typeInfo: { clazz: 'text-danger', name: 'TAG.MULTIPLE_NAME' },
      list: {
        dateIntervalEnabled: true,
        hideReport: true,
        hideCompanyFilter: true,
        userQueryField: 'createdByActorIds',
      },
      menu: {
        list: { id: 'tag-multiple_name', parent: 'menu-general-classification' },
        customItems: [
          {
            id: 'tag-new',
            label: 'TAG.NEW',
            sref: 'managing-entity.tag-new',
            permission: 'TAG_CREATE',
            class: 'title',
            hiddenOnMenu: true,
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./TagList.vue'),
    record: () => import('./TagPage.vue'),
    states: { edit: { data }, new: { data } },
  },
  renderers: { TAG: recordLink({ maxLength: 500 }) },
  fieldKinds: {
    tagging: {
      input: () => import('./TaggingInput.vue'),
      display: () => import('./TagBadges.vue'),
      // The badges say themselves that there are none.
      isEmpty: () => false,
    },
  },
  sections: [
    section('record.fields', () => import('./RecordTags.vue'), {
      module: 'TAG',
      permission: everybody,
      // A missing `without` excludes nothing, because the negated undefined is true. The section
      // is left out when the screen is a part, even for a Taggable record.
      when: ({ screen, without }) =>
        screen.place !== 'part' && screen.implements('Taggable') && !without?.includes('tags'),
    }),
  ],
})
