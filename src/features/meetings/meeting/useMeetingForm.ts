import { computed, ref, watch } from 'vue'
import { i18nService } from '@/core/i18n/i18nService'
import { type Read, useRead } from '@/core/read/useRead'
import { usePreventivesOf } from '@/features/risk'
import {
  confirm,
  type EntityReference,
  entityService,
  page,
  type RecordScreenProps,
  t,
  type TulanRecord,
  useEntityDetail,
} from '@/framework/recordScreen'
import { type EntityDetail, NotSaved } from '@/framework/records/entityDetail'
import { useFilledIn } from '@/framework/records/useFilledIn'
import { useAttendees } from './attendees/useAttendees'
import {
  type AgendaItem,
  contentAddress,
  type ContentItem,
  decisionOfMeeting,
  itemOfMeeting,
} from './content/contentItem'
import { meetingContentService } from './content/meetingContentService'
import { storeAll } from './content/storeAll'
import { attendingCompanies, type Meeting, meetingRef, readNextMandatoryDate } from './meeting'
import meetingModule from './module'
import type { MeetingForm } from './meetingForm'

export interface MeetingPageProps extends RecordScreenProps {
  /** Is edited in place. */
  meeting: Meeting
  /** Those that the user may invite. */
  companies?: readonly TulanRecord[]
  /** The records that a new meeting is made from. */
  stemmerRefs?: readonly EntityReference[]
}

const idsOf = (references: readonly EntityReference[] = []) => references.map(({ _id }) => _id)

function put<Kind extends TulanRecord>(read: Read<Kind[]>, saved: Kind): void {
  const rows = read.data ?? []
  const index = rows.findIndex(({ _id }) => _id === saved._id)
  read.data = index < 0 ? [...rows, saved] : rows.with(index, saved)
}

function drop(read: Read<TulanRecord[]>, id: string | undefined): void {
  read.data = read.data?.filter(({ _id }) => _id !== id)
}

const update = <Kind extends ContentItem>(item: Kind) => entityService.update(contentAddress, item)

const wantsAnotherTry = (names: string[]) =>
  confirm({
    title: t('MEETING.CONTENT_NOT_SAVED'),
    message: names.join('\n'),
    confirmLabel: t('RECORD.TRY_AGAIN'),
    cancelLabel: t('MEETING.GO_ON_WITHOUT'),
  })

/** The life cycle of a meeting, with what is saved after it. */
export function useMeetingForm(props: MeetingPageProps) {
  const isNew = !!props.isNew
  if (props.stemmerRefs?.length) Object.assign(props.meeting, { stemmingEntityRefs: [...props.stemmerRefs] })

  const home = (props.meeting.companyRefs ?? []).slice(0, 1)
  const screen: EntityDetail<Meeting> = useEntityDetail<Meeting>({
    module: meetingModule,
    props,
    record: () => props.meeting,
    relatedRecords: ['ncr'],
    needsConnection: true,
    after: {
      cancelNew: ({ companyRefs }) => {
        const companyId = (companyRefs?.[0] ?? home[0])?._id
        return companyId ? { state: 'company.list.meetings', params: { companyId } } : { state: 'meetings' }
      },
    },
    replace: ({ performActualSave }) => ({
      performActualSave(isCreation) {
        // By now the record has the date to which a colleague may have moved it.
        const start = record.dueDate && i18nService.getMoment(record.dueDate)
        if (start) record.name = `${start.format('DD-MM-YYYY HH:mm')} ${t('FORMS.DATED_MEETING')}`
        return performActualSave(isCreation)
      },
    }),
    async postSave() {
      attendees.follow()
      await storeContent()
    },
    postCancel: () => attendees.restore(),
  })
  const { record } = screen
  const propose = useFilledIn(screen)
  const selectedCompanies = ref<EntityReference[]>(record.companyRefs ?? [])
  const attendees = useAttendees(screen, isNew)
  screen.needs(attendees.read, () => isNew)

  const agenda = useRead(
    // With no company chosen, the home company meets. A query without companies would find all items there are.
    () =>
      isNew
        ? { companyIds: idsOf(selectedCompanies.value.length ? selectedCompanies.value : record.companyRefs) }
        : { id: record._id! },
    (source) =>
      'id' in source
        ? meetingContentService.getRelatedAgendaItems(source.id!)
        : meetingContentService.getAvailableAgendaItems(source.companyIds!),
  )
  const decided = useRead(
    () => !isNew && record._id,
    (_id) => meetingContentService.getDecisions({ _id }),
  )
  const preventives = usePreventivesOf(
    () => !isNew && page.user?.hasPermission('PREVENTIVE_LIST') && record._id,
  )

  const form: MeetingForm = {
    screen,
    meeting: record,
    attendees,
    agenda,
    decided,
    preventives,
    get companyRefs() {
      return record.companyRefs ?? []
    },
    get agendaItems() {
      return agenda.data ?? []
    },
    get decisions() {
      return decided.data ?? []
    },
    putItem: (saved) => put(agenda, saved),
    dropItem: (id) => drop(agenda, id),
    putDecision: (saved) => put(decided, saved),
    dropDecision: (id) => drop(decided, id),
    refreshAgendaItems: () => agenda.reload(),
  }

  /** As the server has it now: somebody may have decided or concluded an item since the page was opened. */
  async function readListedItems(): Promise<AgendaItem[]> {
    if (!isNew) return meetingContentService.getRelatedAgendaItems(record._id!)
    if (!agenda.data) await agenda.reload()
    if (!agenda.data) throw new NotSaved('The agenda could not be read')
    return meetingContentService.getAgendaItemsByIds(agenda.data.map(({ _id }) => _id!))
  }

  async function storeAgenda(meeting: EntityReference): Promise<string[]> {
    const items = await readListedItems()
    const changed = items.filter(({ state }) => state).map((item) => itemOfMeeting(item, meeting, isNew))
    return storeAll(changed, update, form.putItem)
  }

  async function storeDecisions(meeting: EntityReference): Promise<string[]> {
    const decisions = isNew ? [] : await meetingContentService.getDecisions(record)
    return storeAll(
      decisions.map((decision) => decisionOfMeeting(decision, meeting)),
      update,
      form.putDecision,
    )
  }

  /** Both steps run to their end, also after a failure. */
  async function tieContent(): Promise<string[]> {
    const meeting = meetingRef(record)
    return [
      ...(await storeAgenda(meeting).catch(() => [t('MEETING.AGENDA')])),
      ...(await storeDecisions(meeting).catch(() => [t('MEETING.DECISIONS')])),
    ]
  }

  /** Ties agenda and decisions to the saved meeting. The next page would not know what is missing. */
  async function storeContent(): Promise<void> {
    let failed: string[]
    do failed = await tieContent()
    while (failed.length && (await wantsAnotherTry(failed)))
  }

  let lastStart = record.dueDate
  // A colleague may have moved the meeting, or given it to others.
  watch(
    () => !screen.isNew && screen.stored,
    () => {
      lastStart = record.dueDate
      selectedCompanies.value = record.companyRefs ?? []
    },
  )

  return {
    form,
    selectedCompanies: computed<EntityReference[] | undefined>({
      get: () => (screen.beingEdited ? selectedCompanies.value : record.companyRefs),
      set(chosen = []) {
        selectedCompanies.value = chosen
        record.companyRefs = attendingCompanies(home, chosen)
      },
    }),
    /** A new start moves the end, and the date by which the committee has to meet again. */
    startChanged(start: number | null | undefined): void {
      if (!start) return
      if (lastStart && record.endDate && record.endDate > lastStart) record.endDate += start - lastStart
      lastStart = start
      void propose(({ dueDate }) => (dueDate ? readNextMandatoryDate(home[0]?._id, dueDate) : undefined))
    },
  }
}
