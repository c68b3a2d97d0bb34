import { entityService } from '@/core/records/entityService'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { confirm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { meetingRef } from '../meeting'
import type { MeetingForm } from '../meetingForm'
import {
  type AgendaItem,
  type AgendaItemState,
  contentAddress,
  withMeeting,
  withoutMeeting,
} from './contentItem'
import { meetingContentService } from './meetingContentService'
import { storeAll } from './storeAll'

type AgendaAction = 'postpone' | 'repeat' | 'conclude'

const actionsIn: Partial<Record<AgendaItemState, readonly AgendaAction[]>> = {
  CREATED: ['postpone', 'conclude'],
  UNDEFINED: ['postpone', 'conclude'],
  TODISCUSS: ['postpone', 'conclude'],
  STANDING: [],
  DECIDED: ['conclude'],
  CONCLUDED: ['repeat'],
}

/** Whether the state of an item allows it. An item is repeated once, and concluded by a meeting that is stored. */
export const allows = (
  action: AgendaAction,
  { state, repeatedOnNextMeeting }: AgendaItem,
  { screen }: Pick<MeetingForm, 'screen'>,
): boolean =>
  !!state &&
  !!actionsIn[state]?.includes(action) &&
  !(action === 'repeat' && repeatedOnNextMeeting) &&
  !(action === 'conclude' && screen.isNew)

const isAgreed = (question: 'UNATTEND' | 'CLONE', { name }: AgendaItem) =>
  confirm({
    title: t(`MEETING.${question}_AGENDA_ITEM_TITLE`),
    message: t(`MEETING.${question}_AGENDA_ITEM_MESSAGE`, { name }),
    confirmLabel: t('BOOTBOX.ACTIONS.CONFIRM'),
    cancelLabel: t('BOOTBOX.ACTIONS.CANCEL'),
  })

/** The item leaves the meeting and waits for a later one. */
export async function postpone(form: MeetingForm, item: AgendaItem): Promise<void> {
  if (!(await isAgreed('UNATTEND', item))) return
  await meetingContentService.unattendAgendaItem(form.meeting, item)
  form.dropItem(item._id)
}

/** The same matter for a next meeting. What it was raised from stays its origin; this meeting does not. */
export const nextOf = (item: AgendaItem, meetingId: string | undefined): AgendaItem => ({
  ...item,
  _id: undefined,
  uniqueName: undefined,
  relatedMeetingRefs: undefined,
  stemmingEntityRefs: withoutMeeting(item.stemmingEntityRefs, meetingId),
  state: 'CREATED',
})

/** A concluded item is offered to the next meeting once more, as a copy. */
export async function repeat(form: MeetingForm, item: AgendaItem): Promise<void> {
  if (!(await isAgreed('CLONE', item))) return
  await entityService.create(contentAddress, nextOf(item, form.meeting._id))
  form.putItem(await storeChanges(contentAddress, item, { ...item, repeatedOnNextMeeting: true }))
}

export async function conclude(form: MeetingForm, item: AgendaItem): Promise<void> {
  await meetingContentService.setAgendaItemStateConcluded(form.meeting, item._id)
  form.putItem({ ...item, state: 'CONCLUDED' })
}

/** What was postponed from this meeting, and has not been taken up by another one, comes back. */
export async function takeBackPostponed(form: MeetingForm): Promise<void> {
  const postponed = await meetingContentService.getUnattendedAgendaItems(form.meeting._id!)
  if (!postponed.length) return myalert('pop-error', t('MEETING.UNATTENDED_ITEMS_NOT_FOUND'))
  const meeting = meetingRef(form.meeting)
  const items = postponed.map((item): AgendaItem => ({
    ...item,
    relatedMeetingRefs: withMeeting(item.relatedMeetingRefs, meeting),
    state: 'CREATED',
  }))
  const failed = await storeAll(items, (item) => entityService.update(contentAddress, item), form.putItem)
  if (failed.length < items.length) myalert('pop-success', t('MEETING.UNATTENDED_ITEMS_ADDED'))
  tellNotAdded(failed)
}

export function tellNotAdded(names: readonly string[]): void {
  if (names.length) myalert('pop-error', t('MEETING.ITEMS_NOT_ADDED', { names: names.join(', ') }))
}
