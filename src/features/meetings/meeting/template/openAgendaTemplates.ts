/*
 * Offers the saved agenda templates for a meeting form. The table shows the items of a template as
 * lines of name and description, AgendaTemplateFields edits them, and the chosen template goes
 * through applyTemplate, whose result is returned to openSavedTemplates.
 */
import { page } from '@/core/page'
import { lines } from '@/framework/renderers/markup'
import { openSavedTemplates } from '@/framework/savedTemplates/savedTemplates'
import { column } from '@/framework/table/columns'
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
        (items: TemplateItem[] = []) => lines(items, ({ name, description }) => `${name} (${description})`),
        { wraps: true, card: 'text' },
      ),
    ],
    fields: AgendaTemplateFields,
    // Reads the user only when asked, and needs somebody to be signed in by then.
    mayDelete: () => page.user!.hasRole('COORDINATOR'),
    appliesNew: true,
    // A template without a list counts as empty: nothing is added, and the result is true.
    apply: ({ agendaItems = [] }) => applyTemplate(form, agendaItems),
  })
