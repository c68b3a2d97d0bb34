/*
 * Describes custom trainings to the framework: menu entries, list, record pages, cell renderer and
 * label keys. The two `declare module` blocks add types only and leave nothing at run time. The
 * page components are imported when they are asked for; the rest is plain data and small
 * functions.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import type { ListMenuEntry } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { CustomTrainingSpec } from './trainingSpec'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    CUSTOM_TRAINING_SPEC: true
  }
}
declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** Below the fields of a training that is given online. */
    'trainingSpec.videos': { spec: CustomTrainingSpec }
    /** Below the fields: what is asked after the training. */
    'trainingSpec.quiz': { spec: CustomTrainingSpec }
  }
}

/**
 * Shared by the `typeInfo` keys and the `_class` of a new record, so that the two stay equal.
 */
const alias = '.CustomTrainingSpec'

/**
 * `place` keeps the ids of the two entries apart: '-cartridge' gives
 * `training_spec-multiple_name-cartridge`.
 */
const listEntry = (place: string, parent: string): ListMenuEntry => ({
  id: `training_spec-multiple_name${place}`,
  parent,
  after: 'menu-safety-training-trainings',
  permission: 'UI_SHOW_CUSTOM_TRAINING_SPEC',
})

export default defineModule({
  definition: {
    moduleName: 'custom-training-spec',
    primaryEntity: { class: 'com.halvestor.tulan.model.training.CustomTrainingSpec' },
    ui: {
      icon: 'fa-graduation-cap',
      translationBaseKey: 'TRAINING_SPEC',
      translations: { description: 'TRAINING_SPEC.DESCRIPTION' },
      typeInfo: {
        keys: ['CUSTOM_TRAINING', 'TRAINING_SPEC', alias],
        clazz: 'text-primary',
        name: 'TRAINING_SPEC.MULTIPLE_NAME',
      },
      list: { dateIntervalEnabled: true, hideUserFilter: true, hideCompanyFilter: true, hideReport: true },
      menu: {
        list: [
          listEntry('', 'menu-safety-safety/menu-safety-training-training'),
          listEntry('-cartridge', 'menu-safety-training-training_management'),
        ],
      },
    },
  },
  pages: {
    list: () => import('./TrainingSpecList.vue'),
    record: () => import('./TrainingSpecPage.vue'),
    // Waits for the preselected group. Without one, `requirementStrategy` is present but
    // undefined; with one, the key is left out altogether, since spreading `false` adds nothing.
    newRecord: async ({ preSelectedGroup }) => ({
      _class: alias,
      type: undefined,
      createdByRef: undefined,
      remoteTraining: false,
      relatedVideoResources: [],
      ...(!(await preSelectedGroup) && { requirementStrategy: undefined }),
    }),
    states: {
      list: {
        data: {
          pageHeader: {
            title: 'TRAINING_SPEC.MULTIPLE_NAME',
            titleSmall: 'TRAINING_SPEC.DESCRIPTION_FOR_ALL_COMPANIES',
          },
        },
      },
    },
  },
  renderers: {
    CUSTOM_TRAINING_SPEC: recordLink({
      address: (id) => ['custom-training-spec', id],
      name: ({ name, title }: { name?: string; title?: string }) => name || title,
    }),
  },
  labels: {
    necessityStrategy: {
      // Takes the word before the ending, without its package: 'a.b.SomeNecessityStrategy' gives
      // `TRAINING_SPEC.NECESSITY.Some`.
      keyOf: (strategy) => `TRAINING_SPEC.NECESSITY.${/(\w+)NecessityStrategy$/.exec(strategy)?.[1]}`,
    },
    trainingType: {
      // The value is compared as text: 'true' gives ONLINE, and any other, such as 'false', gives
      // ONSITE.
      keyOf: (isOnline) => `TRAINING_SPEC.TYPES.${isOnline === 'true' ? 'ONLINE' : 'ONSITE'}`,
      empty: 'TRAINING_SPEC.TYPES.UNDEFINED',
    },
  },
})
