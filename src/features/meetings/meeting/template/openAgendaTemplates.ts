import { page } from '@/core/page'
import { openSavedTemplates } from '@/framework/savedTemplates/savedTemplates'
import { column } from '@/framework/table/columns'
import { html } from '@/ui/html'
import type { MeetingForm } from '../meetingForm'
import { applyTemplate, type CustomMeetingAgendaItemsTemplate, type TemplateItem } from './agendaTemplate'
import AgendaTemplateFields from './AgendaTemplateFields.vue'

/** Lets the user put the usual items on the agenda of a new meeting. */
export const openAgendaTemplates = (form: MeetingForm): Promise<void> =>
  openSavedTemplates<CustomMeetingAgendaItemsTemplate>({
    templateClass: 'com.halvestor.tulan.model.template.meeting.CustomMeetingAgendaItemsTemplate',
    choiceField: 'agendaItemsTemplateChoice',
    newTemplate: () => ({ agendaItems: [] }),
    columns: [
      column(
        'MEETING.AGENDA',
        'agendaItems',
        (items: TemplateItem[] = [], type) => {
          const lines = items.map(({ name, description }) => `${name} (${description})`)
          return type === 'display'
            ? html`${lines.map((line) => html`<div>${line}</div>`)}`
            : lines.join(', ')
        },
        { wraps: true, card: 'text' },
      ),
    ],
    fields: AgendaTemplateFields,
    mayDelete: () => page.user!.hasRole('COORDINATOR'),
    appliesNew: true,
    apply: ({ agendaItems = [] }) => applyTemplate(form, agendaItems),
  })
