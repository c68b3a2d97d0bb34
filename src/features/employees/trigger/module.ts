/*
 * Declares the screens of triggered events: list and record pages, a menu entry, a dashboard count
 * and two cell renderers. The entity is `triggerClass`, while the stored records carry one of the
 * more specific `triggerClasses`, so both feed the declaration. A new record begins without a
 * class and gets one on the form.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { namedLabel } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { triggerClass, triggerClasses } from './trigger'

/**
 * Merging into the renderer service's interface adds types only. Each kind named here also needs
 * its entry under `renderers` below, or the name would be accepted with nothing to draw it.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    TRIGGERED_EVENT_DEFINITION: true
    TRIGGERED_EVENT_DEFINITION_TYPE: true
  }
}

/**
 * `typeInfo.keys` ends up with three entries, the general kind and the two mail classes, so a
 * class added to `triggerClasses` is picked up here without a change.
 */
export default defineModule({
  definition: {
    moduleName: 'triggered-event-definition',
    primaryEntity: { class: triggerClass },
    ui: {
      icon: 'fa-function',
      translationBaseKey: 'TRIGGERED_EVENT_DEF',
      typeInfo: {
        keys: ['TRIGGERED_EVENT_DEFINITION', ...triggerClasses],
        clazz: 'text-primary',
        name: 'TRIGGERED_EVENT_DEF.EMPLOYEE_GROUPS.NAME',
      },
      list: { dateIntervalEnabled: true, hideUserFilter: true, hideReport: true },
      menu: {
        list: {
          id: 'triggered_event_def-name',
          label: 'TRIGGERED_EVENT_DEF.NAME',
          parent: 'menu-general-employee-employee',
          after: 'menu-general-employee-team',
        },
      },
      statDefs: [
        {
          context: 'DASHBOARD',
          countPath: {
            address: 'TRIGGERED_EVENT/AUTHORIZED',
            addRelatedUser: true,
            includeDurationScope: false,
          },
          beforeStat: 'WORKPLACE_POLICY.NAME',
          class: 'orange',
          permissions: [{ name: 'TRIGGERED_EVENT_STAT_COUNT_TENANT', condition: true }],
        },
      ],
    },
  },
  pages: {
    list: () => import('./TriggerList.vue'),
    record: () => import('./TriggerPage.vue'),
    // The class is chosen on the form.
    newRecord: () => ({ _class: undefined, type: undefined, createdByRef: undefined }),
    states: {
      new: {
        data: {
          pageHeader: {
            title: 'TRIGGERED_EVENT_DEF.NEW',
            titleSmall: 'TRIGGERED_EVENT_DEF.PROVIDE_DETAILS',
            isOnPage: true,
          },
        },
      },
    },
  },
  renderers: {
    TRIGGERED_EVENT_DEFINITION: recordLink({ maxLength: 500 }),
    TRIGGERED_EVENT_DEFINITION_TYPE: namedLabel('triggeredEventClass'),
  },
  labels: { triggeredEventClass: { prefix: 'TRIGGERED_EVENT_DEF.EMPLOYEE_GROUPS.CLASSES' } },
})
