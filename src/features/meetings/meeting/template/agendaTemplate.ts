/*
 * Puts the items of a saved template on the agenda of a meeting form. Items without a name or
 * description are skipped, those already there are reported one by one, and the rest are stored
 * and put into the form. What could not be stored goes to tellNotAdded.
 */
import type { TulanRecord } from '@/core/records/types'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { tellNotAdded } from '../content/agendaActions'
import { meetingContentService } from '../content/meetingContentService'
import { newItem } from '../content/openContent'
import { storeAll } from '../content/storeAll'
import type { MeetingForm } from '../meetingForm'

export interface TemplateItem {
  name?: string
  description?: string
}

/** What meetings of one kind usually deal with. */
export interface CustomMeetingAgendaItemsTemplate extends TulanRecord {
  agendaItems?: TemplateItem[]
}

/** Adds the items that the agenda lacks. False when none of them could be stored. */
export async function applyTemplate(form: MeetingForm, items: readonly TemplateItem[]): Promise<boolean> {
  const present = form.agendaItems
  // Name and description must both match: the same name with another description counts as a
  // different item.
  const isPresent = (item: TemplateItem) =>
    present.some(({ name, description }) => name === item.name && description === item.description)
  // An empty text counts as lacking, and such an item is dropped without a message.
  const whole = items.filter(({ name, description }) => name && description)
  for (const { name: itemName, description: itemDescription } of whole.filter(isPresent))
    myalert('pop-error', t('MEETING.AGENDA_ITEM_ALREADY_ADDED_BEFORE', { itemName, itemDescription }))

  const missing = whole.filter((item) => !isPresent(item))
  const failed = await storeAll(
    missing.map(({ name, description }) => ({ ...newItem(form), name, description })),
    meetingContentService.create,
    form.putItem,
  )
  tellNotAdded(failed)
  // Nothing missing counts as success. Of three missing items, two failures still give true, three
  // give false.
  return !missing.length || failed.length < missing.length
}
