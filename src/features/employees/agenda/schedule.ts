import type { RecordAddress, RightId } from '@/catalog'
import { get, post, put } from '@/core/records/requests'
import type { EntityQuery, EntityReference, TulanRecord } from '@/core/records/types'
import { demandMerged, inTurn, readNewest } from '@/framework/records/lifeCycle/newest'

export const visitClass = 'com.halvestor.tulan.model.visit.Visit'
export const appointmentClass = 'com.halvestor.tulan.model.health.Appointment'

export type ScheduleKind = 'VISIT' | 'APPOINTMENT'
/** Whose schedule: the companies' of the query, the signed-in user's, one user's, or everybody's. */
export type ScheduleConcept = 'COMPANY' | 'LOGGEDINUSER' | 'USER' | 'ALL'

/** A visit or an appointment. Without a `dueDate` it waits to be planned. */
export interface Schedulable extends TulanRecord {
  dueDate?: number
  durationInMilliseconds?: number
  assigneeRefs?: EntityReference[]
  /** Who is examined. */
  employeeRef?: EntityReference
  appointmentType?: string
  completed?: boolean
}

export type Planned = Schedulable & { dueDate: number }
export const isPlanned = (item: Schedulable): item is Planned => !!item.dueDate

/** Where something stands on the calendar. */
export interface Placement {
  dueDate: number
  durationInMilliseconds: number
}

export interface Period {
  begin: number
  end: number
}

/** What an agenda shows; the page that holds it may change all of it at any time. */
export interface AgendaSettings {
  context?: {
    concept?: ScheduleConcept
    scheduleable?: ScheduleKind
    /** Only what these users do. */
    userIds?: string[]
    pageSize?: number
    /** Only employees of this department. */
    department?: string
    /** The time of the last change that the agenda can't know of; a new one makes it read again. */
    refresh?: number
  }
  /** What takes this long whatever was planned for it. */
  unscheduledDefaultDurationInMins?: number
}

/** Lists repeat their name in the address. What waits to be planned belongs to every period. */
export interface ScheduleParams extends Period {
  companyIds?: string[]
  assigneeIds?: string[]
  classes?: string[]
  userIds?: string[]
  departmentId?: string
  /** Whose schedule it is, with the concept "USER". */
  userId?: string
  pageSize?: number
}

export interface ScheduleRequest {
  kind: ScheduleKind
  concept: ScheduleConcept
  params: ScheduleParams
}

const kinds: Record<ScheduleKind, { class: string; address: RecordAddress; changeRight: RightId }> = {
  VISIT: { class: visitClass, address: 'visit', changeRight: 'VISIT_PLAN_CREATE' },
  APPOINTMENT: { class: appointmentClass, address: 'appointment', changeRight: 'APPOINTMENT_CREATE' },
}

const kindOf = ({ _class }: Pick<Schedulable, '_class'>): ScheduleKind =>
  _class === appointmentClass ? 'APPOINTMENT' : 'VISIT'

/** The right to plan, move and resize it. */
export const changeRightOf = (item: Schedulable): RightId => kinds[kindOf(item)].changeRight

/** The schedules that an agenda has to read; without settings and classes it shows all that the user may see. */
export function schedulesWanted(
  { context = {} }: AgendaSettings,
  { companyIds, assigneeIds, classes }: EntityQuery,
  period: Period,
  readableKinds: ScheduleKind[],
): ScheduleRequest[] {
  const { concept, scheduleable, userIds, department, pageSize } = context
  const narrowing = { companyIds, assigneeIds, userIds } as Pick<
    ScheduleParams,
    'companyIds' | 'assigneeIds' | 'userIds'
  >
  // Nobody is meant by an empty list, while the server would take it for everybody.
  if (Object.values(narrowing).some((ids) => ids?.length === 0)) return []
  const named = (classes ?? []) as string[]
  const wanted = scheduleable
    ? [scheduleable]
    : readableKinds.filter((kind) => !named.length || named.includes(kinds[kind].class))
  return wanted.map((kind) => ({
    kind,
    concept: concept ?? (companyIds ? 'COMPANY' : 'ALL'),
    params: {
      ...period,
      ...narrowing,
      classes: [kinds[kind].class],
      userId: concept === 'USER' ? userIds?.[0] : undefined,
      departmentId: department,
      pageSize,
    },
  }))
}

const minute = 60_000

/** The time that something gets when it is put on the calendar. */
export function durationFor(
  { durationInMilliseconds }: Schedulable,
  { unscheduledDefaultDurationInMins: minutes }: AgendaSettings,
): number {
  return minutes ? minutes * minute : durationInMilliseconds || 60 * minute
}

/** What waits comes with every period, and may fill a page: what is planned would be missing behind it. */
async function readWhole(
  { kind, concept, params }: ScheduleRequest,
  options?: { showError?: boolean },
): Promise<Schedulable[]> {
  const answer = await get<{ list?: Schedulable[] } | null>(['scheduleable', kind, concept], {
    params,
    cacheable: false,
    ...options,
  })
  const list = answer?.list ?? []
  if (!params.pageSize || list.length !== params.pageSize) return list
  return readWhole({ kind, concept, params: { ...params, pageSize: 10 * params.pageSize } }, options)
}

/** Somebody else may have planned the same meanwhile: that is replaced only after a question. */
function change(
  item: Schedulable,
  send: (data: Pick<Schedulable, '_class' | '_id'>) => Promise<Schedulable | null>,
  dueDate?: number,
): Promise<Schedulable | null> {
  const { address } = kinds[kindOf(item)]
  return inTurn(address, item, async () => {
    const newest = await readNewest(address, item)
    const isExpected = !newest || newest.dueDate === item.dueDate || newest.dueDate === dueDate
    await demandMerged({ record: newest, conflicts: isExpected ? [] : ['dueDate'] })
    // Named by class and id, so that the server keeps the rest of it.
    return send({ _class: item._class, _id: item._id })
  })
}

export const scheduleService = {
  read: async (
    requests: readonly ScheduleRequest[],
    options?: { showError?: boolean },
  ): Promise<Schedulable[]> =>
    (await Promise.all(requests.map((request) => readWhole(request, options)))).flat(),

  /** Puts something on the calendar, or moves or resizes it; answers with the stored record, or with nothing. */
  place: (item: Schedulable, placement: Placement) =>
    change(item, (name) => post('scheduleable', { data: { ...name, ...placement } }), placement.dueDate),

  /** Takes it off the calendar; it waits to be planned again. */
  unschedule: (item: Schedulable) => change(item, (data) => put('scheduleable/unschedule', { data })),
}
