import { page } from '@/core/page'
import { attempt } from '@/ui/attempt'
import { t } from '@/ui/translate'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { openRecord } from '@/framework/records/recordDialog'
import { meetingRef } from '../meeting'
import type { MeetingForm } from '../meetingForm'
import type { AgendaItem, Decision } from './contentItem'

const common = ({ companyRefs, meeting }: MeetingForm) => ({
  companyRefs,
  stemmingEntityRefs: [meetingRef(meeting)],
  relatedMeetingRefs: [meetingRef(meeting)],
})

export const newItem = (form: MeetingForm): AgendaItem => ({
  _class: '.MeetingAgendaItem',
  state: 'CREATED',
  ...common(form),
})

const newDecision = (form: MeetingForm): Decision => ({
  _class: '.MeetingDecision',
  assigneeRefs: [],
  ...common(form),
})

/** Shows an agenda item of the meeting, or takes a new one, and keeps the agenda right. */
export const openAgendaItem = (form: MeetingForm, item?: AgendaItem): Promise<void> =>
  attempt(async () => {
    const saved = await openRecord<AgendaItem>({
      title: t('FORMS.AGENDA_ITEM'),
      screen: () => import('./AgendaItemForm.vue'),
      props: { item: copyOf(item ?? newItem(form)), form },
      size: 'medium',
      escape: true,
      isForViewing: !!item,
      afterDelete: () => form.dropItem(item?._id),
    })
    if (saved) form.putItem(saved)
  })

/** Shows a decision of the meeting, or takes a new one, and keeps the page's lists right. */
export const openDecision = (form: MeetingForm, decision?: Decision): Promise<void> =>
  attempt(async () => {
    const saved = await openRecord<Decision>({
      title: t('MEETING.DECISION'),
      screen: () => import('./DecisionForm.vue'),
      props: { decision: copyOf(decision ?? newDecision(form)), form },
      escape: true,
      isForViewing: !!decision,
      afterDelete: () => form.dropDecision(decision?._id),
    })
    if (!saved) return
    // An agenda item may also show what other meetings have decided about it.
    if (!decision || form.decisions.some(({ _id }) => _id === saved._id)) form.putDecision(saved)
    await Promise.all([form.refreshAgendaItems(), page.user && form.preventives.reload()])
  })
