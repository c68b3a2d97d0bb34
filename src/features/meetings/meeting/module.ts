/*
 * Declares the meeting feature to the framework: its menu entries, pages, renderers, and two
 * sections that it adds to the pages of other records. Pages and sections are given as functions
 * that import their component, so that code loads only when one is called for. The sections carry
 * a permission and a condition on the screen they would appear on.
 */
import type { RecordAddress } from '@/catalog'
import { viewer } from '@/core/session/viewer'
import { defineModule, lazy, section } from '@/framework/declaration/defineModule'
import { label, namedLabel } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'

/**
 * Merges these names into an interface that another module declares, for the type checker only;
 * nothing of it exists at run time. The names are the keys under renderers below, so a renderer
 * that is added or renamed there has to be changed here too.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    MEETING: true
    MEETING_AGENDA_ITEM: true
    MEETING_AGENDA_ITEM_STATE: true
    COMMITTEE_ROLE: true
  }
}

/**
 * Prefix of the full class names below. Decisions and agenda items are also listed under a short
 * form such as '.MeetingDecision', which is the _class that new ones are given before they are
 * stored.
 */
const model = 'com.halvestor.tulan.model.meeting'

/** Their pages say when a meeting is to deal with them. */
const mayBeOnAgenda: readonly string[] = [
  'non-conformity',
  'near-miss',
  'work-stop',
  'incident',
  'preventive',
  'action-item',
  'risk',
  'measurements',
  'drill',
  'suggestion',
] satisfies RecordAddress[]

export default defineModule({
  definition: {
    moduleName: 'meeting',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: `${model}.Meeting` },
    ui: {
      icon: 'fa-chair-office',
      list: { hideReport: false, dateFilterLabelKey: 'MEETING.DATE' },
      menu: {
        list: {
          id: 'meeting-multiple_name',
          label: 'MEETING.MULTIPLE_NAME',
          parent: 'menu-safety-safety',
          after: 'preventive-list-safety',
        },
        companyList: {
          id: 'meeting-company',
          label: 'MEETING.COMPANY',
          parent: 'export-company-name/menu-safety-safety',
          after: 'drill-company',
        },
        shouldAddNewAsHiddenMenu: true,
      },
      typeInfo: {
        href: 'meeting',
        icon: 'fa-users',
        clazz: 'text-danger',
        name: 'ENTITY_STEMMING_ALIAS.Meeting',
        // They have no pages: a link would lead to a meeting that doesn't exist.
        extra: [
          { keys: [`${model}.MeetingContentItem`], clazz: '' },
          {
            keys: [`${model}.MeetingDecision`, '.MeetingDecision'],
            clazz: '',
            name: 'ENTITY_STEMMING_ALIAS.MeetingDecision',
          },
          {
            keys: [`${model}.MeetingAgendaItem`, '.MeetingAgendaItem'],
            name: 'ENTITY_STEMMING_ALIAS.MeetingAgendaItem',
            tellApart: ['uniqueName', { field: 'state', label: 'taskState' }],
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./MeetingList.vue'),
    record: () => import('./MeetingPage.vue'),
    newRecord: lazy(() => import('./newMeeting'), 'newMeeting'),
    states: { new: { url: '/meeting/new' }, edit: { resolve: { beingEdited: () => false } } },
  },
  renderers: {
    MEETING: recordLink({ maxLength: 500 }),
    MEETING_AGENDA_ITEM: recordLink({ address: () => undefined, maxLength: 500 }),
    COMMITTEE_ROLE: label('EMPLOYEE_GROUPS', { empty: '' }),
    MEETING_AGENDA_ITEM_STATE: namedLabel('taskState', {
      tones: { TODISCUSS: 'info', UNDEFINED: 'warning', DECIDED: 'success', CONCLUDED: 'success' },
    }),
  },
  sections: [
    section('record.notices', () => import('./onAgenda/MeetingAgendaNotification.vue'), {
      module: 'MEETING',
      permission: 'MEETING_LIST',
      // The address decides here: an 'incident' that is being viewed qualifies, while a 'meeting'
      // does not, as it is missing from the list above.
      when: ({ screen }) =>
        screen.isViewed && !viewer()?.isEmployeeUser() && mayBeOnAgenda.includes(screen.address),
    }),
    section('record.nextSteps', () => import('./onAgenda/PutOnAgenda.vue'), {
      module: 'MEETING',
      permission: 'MEETING_CREATE',
      // This goes by the screen's own relatedRecords and not by mayBeOnAgenda, so a type of record
      // that is added to one of them does not get the other section by itself. A new record is
      // left out, since an agenda item refers to its source by id.
      when: ({ screen }) => !screen.isNew && screen.relatedRecords.includes('meeting'),
    }),
  ],
})
