import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { RequirementStrategy } from '@/features/employees'
import type { TraineeQuizInfo, VideoResource } from '@/features/training-content'
import type { RichContent } from '@/framework/fields/editor/blocks'
import { workingStateOf } from './workingState'

/**
 * The records of courses, and the one table of what an item of a course can be. Each class has the name of
 * its record's type. Nothing here needs a page, so the stand-in server reads it too.
 */

const spec = 'com.halvestor.tulan.model.lms.spec'
const instance = 'com.halvestor.tulan.model.lms.instance'

export const LmsCourse = `${spec}.LmsCourse` as const
export const LmsItemGroup = `${spec}.LmsItemGroup` as const
export const LmsPdfRangeItem = `${spec}.LmsPdfRangeItem` as const
export const LmsImageSlideItem = `${spec}.LmsImageSlideItem` as const
export const LmsHtmlContentItem = `${spec}.LmsHtmlContentItem` as const
export const LmsVideoItem = `${spec}.LmsVideoItem` as const
export const LmsQuizItem = `${spec}.LmsQuizItem` as const
/** The server spells it like this. */
export const UserDataCompareUserAttendenceCheckpointCourseItem =
  `${spec}.UserDataCompareUserAttendenceCheckpointCourseItem` as const
export const QuizUserAttendanceCheckpointCourseItem =
  `${spec}.QuizUserAttendanceCheckpointCourseItem` as const
export const ClickContinueAttendanceCourseItem = `${spec}.ClickContinueAttendanceCourseItem` as const
/** What the progress of any item refers to. */
export const AbstractLmsCourseItem = `${spec}.AbstractLmsCourseItem` as const

export const LmsEnrollment = `${instance}.LmsEnrollment` as const
export const LmsAuditEvent = `${instance}.LmsAuditEvent` as const

export interface LmsCourse extends TulanRecord {
  /** Shown as an introduction before the first section. */
  description?: string | null
  /** "Published" courses can be given to trainees. */
  state?: string
  revisionNumber?: number
  /** The first revision. */
  originalEntityId?: string
  requirementStrategy?: RequirementStrategy
  /** How long a trainee has to be active in all. */
  requiredTotalActiveDurationMs?: number | null
  estimatedMinDurationSec?: number | null
  /** For items without a minimum of their own. */
  defaultMinViewDurationSec?: number | null
  sequentialOnly?: boolean
  /** Only `false` makes every run start at the beginning. */
  allowResume?: boolean
  sections?: LmsCourseSection[]
  /** The server's own list of what is played; never sent. */
  flattenedCourseItems?: (LmsCourseItem | null)[]
  compiledVideos?: LmsCompiledVideo[]
  /** By segment and checkpoint of a compiled video: the item that the server made for it. */
  compiledVideoItemIdPool?: Record<string, string>
}

/** What introduces a section or a group to its trainees, and which of it they don't see. */
interface Introduction {
  title?: string | null
  description?: string | null
  traineeDirections?: string | null
  introFrameHiddenFromTrainee?: boolean
  descriptionHiddenFromTrainee?: boolean
  traineeDirectionsHiddenFromTrainee?: boolean
}

export interface LmsCourseSection extends Introduction {
  sectionId?: string
  order?: number
  contentItems?: LmsContentItem[]
  /** The training that the section covers. */
  contributingSpecRef?: EntityReference | null
  minViewDurationSecOverride?: null
}

interface CommonFields {
  /** Both are the same id. */
  id?: string
  _id?: string
  order?: number
  ownerId?: string
  /** Holds no trainee back. */
  skippable?: boolean
  creationDate?: number
  archived?: boolean
  description?: string | null
  traineeDirections?: string | null
  /** Without one the course's default holds. */
  minViewDurationSec?: number | null
}

export interface LmsItemGroup extends CommonFields, Introduction {
  _class: typeof LmsItemGroup
  items?: LmsContentItem[]
  /** The PDF that the group was made from. */
  sourcePdfResourceRef?: PdfResourceRef | null
  sourcePdfFileName?: string | null
  pageCount?: number | null
  pdfImportDeck?: true | null
}

/** A stored PDF; some answers say how many pages it has. */
export interface PdfResourceRef extends EntityReference {
  fileName?: string
  pageCount?: number | string
  numberOfPages?: number | string
  pdfPageCount?: number | string
}

export interface LmsPdfRangeItem extends CommonFields {
  _class: typeof LmsPdfRangeItem
  pdfResourceRef?: PdfResourceRef | null
  /** Counted from 0, in the order in which they are shown; [0] alone is the whole document. */
  pdfPageIndices?: number[]
  pdfDocumentPageCount?: number | null
  thumbnailResourceRef?: EntityReference | null
}

export interface LmsImageSlideItem extends CommonFields {
  _class: typeof LmsImageSlideItem
  imageResourceRef?: EntityReference | null
}

export interface LmsHtmlContentItem extends CommonFields {
  _class: typeof LmsHtmlContentItem
  content?: RichContent | null
}

/** A chosen video; its reference may say how long it is. */
export type VideoRef = EntityReference & Partial<VideoResource>

export interface LmsVideoItem extends CommonFields {
  _class: typeof LmsVideoItem
  videoRef?: VideoRef | null
  /** Without both it is the whole video. */
  segmentStartSec?: number | null
  segmentEndSec?: number | null
  /** Seconds between attendance checkpoints. */
  attendanceIntervalSec?: number | null
  /** One for each boundary within the video; nothing where no checkpoint stands. */
  attendanceGateSpecs?: (AttendanceCheckpointSpec | null)[]
  compiledVideoLogicalKey?: string | null
}

export type QuizInfo = { [Field in keyof TraineeQuizInfo]?: TraineeQuizInfo[Field] | null }

export interface LmsQuizItem extends CommonFields {
  _class: typeof LmsQuizItem
  quizInfo?: QuizInfo | null
}

/** What a checkpoint asks, wherever it stands. */
interface CheckpointFields {
  /** Seconds to answer. */
  presentWithinSec?: number | null
}

interface DataCompareFields extends CheckpointFields {
  _class: typeof UserDataCompareUserAttendenceCheckpointCourseItem
  validationField?: LmsAttendanceValidationField
}
interface AttendanceQuizFields extends CheckpointFields {
  _class: typeof QuizUserAttendanceCheckpointCourseItem
  quizInfo?: QuizInfo | null
}
interface ClickContinueFields extends CheckpointFields {
  _class: typeof ClickContinueAttendanceCourseItem
}

export interface UserDataCompareUserAttendenceCheckpointCourseItem extends CommonFields, DataCompareFields {}
export interface QuizUserAttendanceCheckpointCourseItem extends CommonFields, AttendanceQuizFields {}
export interface ClickContinueAttendanceCourseItem extends CommonFields, ClickContinueFields {}

export type LmsAttendanceCheckpointItem =
  | UserDataCompareUserAttendenceCheckpointCourseItem
  | QuizUserAttendanceCheckpointCourseItem
  | ClickContinueAttendanceCourseItem

/** A checkpoint within a video; it becomes an item when the server compiles the video. */
export type AttendanceCheckpointSpec = (DataCompareFields | AttendanceQuizFields | ClickContinueFields) & {
  /** Stays the same when the boundaries move. */
  logicalKey?: string
  skippable?: boolean
}

/** What the course keeps of a video that is played in segments with checkpoints between them. */
export interface LmsCompiledVideo extends Pick<
  CommonFields,
  'minViewDurationSec' | 'skippable' | 'description' | 'traineeDirections' | 'ownerId'
> {
  compiledVideoLogicalKey?: string
  sectionId?: string
  parentGroupId?: string | null
  /** Its place in the list of the section or group. */
  slotOrder?: number
  videoRef?: VideoRef | null
  attendanceIntervalSec?: number | null
  gateSpecs?: (AttendanceCheckpointSpec | null)[]
  /** Older records have the checkpoints here. */
  attendanceGateSpecs?: (AttendanceCheckpointSpec | null)[]
}

export type LmsCourseItem =
  | LmsPdfRangeItem
  | LmsImageSlideItem
  | LmsHtmlContentItem
  | LmsVideoItem
  | LmsQuizItem
  | LmsAttendanceCheckpointItem

/** What stands in the lists of sections and groups. */
export type LmsContentItem = LmsCourseItem | LmsItemGroup
export type LmsItemClass = LmsCourseItem['_class']

export interface LmsEnrollment extends TulanRecord {
  lmsCourseRef?: EntityReference
  traineeRef?: EntityReference
  trainingSessionRef?: EntityReference
  /** Made by the preview of an author. */
  authoringPreview?: boolean
  enrollmentStatus?: string
  completedItemCount?: number
  totalItemCount?: number
}

export type LmsProgressStatus = 'NOT_STARTED' | 'IN_PROGRESS' | 'COMPLETED' | 'FAILED' | 'SKIPPED'
export type LmsActionType = 'STEP_ENTERED' | 'STEP_COMPLETED' | 'CHECKPOINT_FAILED' | 'SEGMENT_ROLLBACK'
export type LmsActionOutcome = 'INFO' | 'FAILURE'

export interface LmsItemProgress extends TulanRecord {
  enrollmentRef?: EntityReference
  itemRef?: EntityReference
  progressStatus?: LmsProgressStatus
  /** Counted from 0, of the pages that the item shows. */
  lastCompletedPdfPlaybackSlotIndex?: number
  activeDurationMs?: number
  performedQuizRef?: EntityReference
  /** What the trainee did, for the server to derive the rest from. */
  runtimeActionHint?: LmsActionType
  runtimeOutcomeHint?: LmsActionOutcome
  runtimeVideoCurrentTimeSecHint?: number
  runtimePdfPlaybackSlotIndexZeroBasedHint?: number
  runtimePdfPlaybackSlotCountTotalHint?: number
  runtimePresentWithinSecHint?: number
}

export interface LmsAuditEvent extends TulanRecord {
  enrollmentRef?: EntityReference
  itemRef?: EntityReference
  /** One that the client reports, or another of the server's. */
  actionType?: string
  outcome?: string
  /** "LMS_PDF_FILE_PAGE=<page from 0>" for the pages of a PDF. */
  eventKey?: string
}

/** What a trainee is asked for to prove that they are there. */
export const LMS_ATTENDANCE_VALIDATION_FIELDS = [
  'BUSINESS_UNIQUE_NAME',
  'UNIQUE_NAME',
  'CELLPHONE',
  'SURNAME',
] as const
export type LmsAttendanceValidationField = (typeof LMS_ATTENDANCE_VALIDATION_FIELDS)[number]

export const DEFAULT_PRESENT_WITHIN_SEC = 60

/** Seconds that a trainee has to answer a checkpoint. */
export function presentWithinSecOf(checkpoint: object | null | undefined): number {
  const seconds = Number((checkpoint as CheckpointFields | null | undefined)?.presentWithinSec)
  return seconds > 0 ? seconds : DEFAULT_PRESENT_WITHIN_SEC
}

export type LmsItemKind =
  | 'pdfRange'
  | 'slide'
  | 'htmlContent'
  | 'video'
  | 'quiz'
  | 'attendanceDataCompareCheckpoint'
  | 'attendanceQuiz'
  | 'attendanceClickContinue'

/** Names a step of the player, and the gate with which it holds its trainee. */
export type LmsGateSource =
  | 'lmsPdfScroll'
  | 'lmsSlideTime'
  | 'lmsHtmlScroll'
  | 'lmsVideoWatch'
  | 'lmsQuiz'
  | 'lmsAttendanceDataCompare'
  | 'lmsAttendanceClickContinue'

/** A part of an item's form. Description, directions and "skippable" belong to every item. */
export type LmsAuthoringField =
  | 'checkpointType'
  | 'validationField'
  | 'quiz'
  | 'presentWithin'
  | 'image'
  | 'html'
  | 'pdf'
  | 'video'
  | 'minViewDuration'

/** What keeps an item from being complete: the key of its message, and whether the author has seen to it. */
interface RequiredInput<Item> {
  message: string
  isGiven(item: Item): boolean
}

export interface LmsItemType<Item = LmsCourseItem> {
  kind: LmsItemKind
  icon: string
  label: string
  /** Of the records that say how far a trainee is. */
  progressClass: string
  isCheckpoint: boolean
  /** What a new item has beside the fields of every item. */
  defaults(): Partial<Item>
  /** The first one missing is the one to tell. */
  required: readonly RequiredInput<Item>[]
  /** How long it takes: its minimum view time, a video's length when that is longer, the time to answer, or nothing. */
  seconds: 'minimum' | 'video' | 'presentWithin' | 'none'
  step: LmsGateSource
  /** In the order of the form. */
  fields: readonly LmsAuthoringField[]
  /** The chosen record, after which the item is named. */
  chosen(item: Item): EntityReference | null | undefined
}

type Given<Item> = RequiredInput<Item>['isGiven']
const duration: RequiredInput<CommonFields> = {
  message: 'LMS_COURSE.ITEM_AUTHORING_DURATION_REQUIRED',
  isGiven: ({ minViewDurationSec }) => Number(minViewDurationSec) > 0,
}
const quiz = {
  message: 'LMS_COURSE.ITEM_AUTHORING_QUIZ_REQUIRED',
  isGiven: ({ quizInfo }: Pick<LmsQuizItem, 'quizInfo'>) => !!quizInfo?.quizSpecRef?._id,
}
const input = <Item>(message: string, isGiven: Given<Item>): RequiredInput<Item> => ({ message, isGiven })
const progress = (name: string) => `${instance}.${name}Progress`
const presentWithinSec = DEFAULT_PRESENT_WITHIN_SEC

/** Everything that differs between the types of items. */
export const lmsItemTypes: {
  readonly [Class in LmsItemClass]: LmsItemType<Extract<LmsCourseItem, { _class: Class }>>
} = {
  [LmsVideoItem]: {
    kind: 'video',
    icon: 'fa-video',
    label: 'LMS_COURSE.ITEM_TYPE_VIDEO',
    progressClass: progress('LmsVideoItem'),
    isCheckpoint: false,
    defaults: () => ({ videoRef: null }),
    required: [
      input('LMS_COURSE.ITEM_AUTHORING_VIDEO_REQUIRED', ({ videoRef }) => !!videoRef?._id),
      duration,
    ],
    seconds: 'video',
    step: 'lmsVideoWatch',
    fields: ['video', 'minViewDuration'],
    chosen: ({ videoRef }) => videoRef,
  },
  [LmsPdfRangeItem]: {
    kind: 'pdfRange',
    icon: 'fa-file-pdf',
    label: 'LMS_COURSE.ITEM_TYPE_PDF_RANGE',
    progressClass: progress('LmsPdfRangeItem'),
    isCheckpoint: false,
    defaults: () => ({ pdfResourceRef: null, pdfPageIndices: [0], thumbnailResourceRef: null }),
    required: [
      input('LMS_COURSE.ITEM_AUTHORING_PDF_REQUIRED', ({ pdfResourceRef }) => !!pdfResourceRef?._id),
      input(
        'LMS_COURSE.PDF_SELECTION_INVALID_GENERIC',
        (item) => !workingStateOf(item).pdfPageSelectionInvalid,
      ),
      duration,
    ],
    seconds: 'minimum',
    step: 'lmsPdfScroll',
    fields: ['pdf', 'minViewDuration'],
    chosen: ({ pdfResourceRef }) => pdfResourceRef,
  },
  [LmsImageSlideItem]: {
    kind: 'slide',
    icon: 'fa-image',
    label: 'LMS_COURSE.ITEM_TYPE_IMAGE',
    progressClass: progress('LmsImageSlideItem'),
    isCheckpoint: false,
    defaults: () => ({}),
    required: [
      input('LMS_COURSE.ITEM_AUTHORING_IMAGE_REQUIRED', ({ imageResourceRef }) => !!imageResourceRef?._id),
      duration,
    ],
    seconds: 'minimum',
    step: 'lmsSlideTime',
    fields: ['minViewDuration', 'image'],
    chosen: ({ imageResourceRef }) => imageResourceRef,
  },
  [LmsHtmlContentItem]: {
    kind: 'htmlContent',
    icon: 'fa-highlighter',
    label: 'LMS_COURSE.ITEM_TYPE_HTML_CONTENT',
    progressClass: progress('LmsHtmlContentItem'),
    isCheckpoint: false,
    defaults: () => ({
      content: { _class: 'com.halvestor.model.content.editorjs.EditorJsRichContent', blocks: [] },
    }),
    required: [
      input('LMS_COURSE.ITEM_AUTHORING_HTML_REQUIRED', ({ content }) => !!content?.blocks?.length),
      duration,
    ],
    seconds: 'minimum',
    step: 'lmsHtmlScroll',
    fields: ['minViewDuration', 'html'],
    chosen: () => undefined,
  },
  [LmsQuizItem]: {
    kind: 'quiz',
    icon: 'fa-list-ul',
    label: 'LMS_COURSE.ITEM_TYPE_QUIZ',
    progressClass: progress('LmsQuizItem'),
    isCheckpoint: false,
    defaults: () => ({}),
    required: [quiz],
    seconds: 'none',
    step: 'lmsQuiz',
    fields: ['quiz'],
    chosen: ({ quizInfo }) => quizInfo?.quizSpecRef,
  },
  [ClickContinueAttendanceCourseItem]: {
    kind: 'attendanceClickContinue',
    icon: 'fa-hand-pointer',
    label: 'LMS_COURSE.ITEM_TYPE_ATTENDANCE_CLICK_CONTINUE',
    progressClass: progress('LmsClickContinueAttendanceItem'),
    isCheckpoint: true,
    defaults: () => ({ presentWithinSec }),
    required: [],
    seconds: 'presentWithin',
    step: 'lmsAttendanceClickContinue',
    fields: ['checkpointType', 'presentWithin'],
    chosen: () => undefined,
  },
  [UserDataCompareUserAttendenceCheckpointCourseItem]: {
    kind: 'attendanceDataCompareCheckpoint',
    icon: 'fa-user-check',
    label: 'LMS_COURSE.ITEM_TYPE_ATTENDANCE_DATA_COMPARE_CHECKPOINT',
    progressClass: progress('LmsUserDataCompareAttendanceCheckpointItem'),
    isCheckpoint: true,
    defaults: () => ({ validationField: 'SURNAME', presentWithinSec }),
    required: [],
    seconds: 'presentWithin',
    step: 'lmsAttendanceDataCompare',
    fields: ['checkpointType', 'validationField', 'presentWithin'],
    chosen: () => undefined,
  },
  [QuizUserAttendanceCheckpointCourseItem]: {
    kind: 'attendanceQuiz',
    icon: 'fa-list-alt',
    label: 'LMS_COURSE.ITEM_TYPE_ATTENDANCE_QUIZ',
    progressClass: progress('LmsQuizUserAttendanceCheckpointItem'),
    isCheckpoint: true,
    defaults: () => ({
      quizInfo: { quizSpecRef: null, numberOfQuestion: 1, requiredScore: 100 },
      presentWithinSec,
    }),
    required: [quiz],
    seconds: 'presentWithin',
    step: 'lmsQuiz',
    fields: ['checkpointType', 'quiz', 'presentWithin'],
    chosen: ({ quizInfo }) => quizInfo?.quizSpecRef,
  },
}

/** Stored items may be older than the model: some say their class in `type`, some nowhere. */
type AnyItem = object | null | undefined
const fieldsOf = (item: AnyItem) => (item ?? {}) as Record<string, unknown>

export function lmsItemClassOf(item: AnyItem): string | null {
  const { _class, type } = fieldsOf(item)
  return (_class || type || null) as string | null
}

export function lmsItemIdOf(item: AnyItem): string | null {
  const { id, _id } = fieldsOf(item)
  return String(id ?? '').trim() || String(_id ?? '').trim() || null
}

/** What the table says of the item; nothing for groups and unknown classes. */
export function lmsItemTypeOf(item: AnyItem): LmsItemType | undefined {
  const itemClass = lmsItemClassOf(item)
  // Its functions get the very item that they were looked up for.
  return itemClass && Object.hasOwn(lmsItemTypes, itemClass)
    ? (lmsItemTypes[itemClass as LmsItemClass] as unknown as LmsItemType)
    : undefined
}

export const lmsItemKindOf = (item: AnyItem): LmsItemKind | 'unknown' =>
  lmsItemTypeOf(item)?.kind ?? 'unknown'

export const isLmsItemGroup = (item: AnyItem): item is LmsItemGroup => lmsItemClassOf(item) === LmsItemGroup

export const isLmsAttendanceCheckpointItem = (item: AnyItem): item is LmsAttendanceCheckpointItem =>
  !!lmsItemTypeOf(item)?.isCheckpoint

/** A video item that plays a part of its video; 0 is a bound too. */
export function isRangedLmsVideoItem(item: AnyItem): item is LmsVideoItem {
  const { segmentStartSec, segmentEndSec } = fieldsOf(item)
  return lmsItemClassOf(item) === LmsVideoItem && (segmentStartSec != null || segmentEndSec != null)
}

/** The pages that an item shows, counted from 0; [0] when it names none. */
export function lmsPdfPageIndicesOrFirst(item: AnyItem): number[] {
  const { pdfPageIndices } = fieldsOf(item)
  const pages = (Array.isArray(pdfPageIndices) ? pdfPageIndices : [])
    .map((page) => Number.parseInt(String(page), 10))
    .filter((page) => page >= 0)
  return pages.length ? pages : [0]
}
