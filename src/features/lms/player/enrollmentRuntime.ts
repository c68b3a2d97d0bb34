/*
 * Translates what happens in the player into requests: an intent becomes one request or is skipped
 * with a reason. `submit` first asks `shouldSkip`, then lets `requestOf` choose method, path and
 * body, and puts the path of the channel in front. No state is kept here; context and intent carry
 * what a request needs. Skipping is an ordinary result, whereas an unknown kind or a refusal by
 * the server rejects.
 */
import { rest } from '@/core/http/myrest'
import type { Method } from '@/core/http/types'
import { createReference } from '@/core/records/references'
import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import {
  AbstractLmsCourseItem,
  LmsCourse,
  LmsEnrollment,
  lmsItemTypeOf,
  type LmsActionOutcome,
  type LmsActionType,
  type LmsItemProgress,
} from '../course/lmsItemModel'

/** Who plays what, and how the server is reached. */
export interface LmsRuntimeContext {
  /** Nothing is recorded of a preview that has no enrollment. */
  mode: 'preview' | 'live'
  /**
   * Decides the path: 'token' puts the token in front of it, 'session' adds nothing.
   */
  channel: 'token' | 'session'
  identifierToken: string | null
  enrollmentId: string | null
  lmsCourseId: string | null
  lmsCourse: LmsCourse | null
  trainingSessionId: string | null
}

/**
 * `itemClass` decides which progress record is sent, so an action without a known one is refused.
 * The optional fields are hints that are left out when undefined.
 */
export interface LmsItemAction {
  kind: 'itemAction'
  enrollmentId?: string
  itemId: string | null
  itemClass: string | null
  actionType?: LmsActionType
  outcome?: LmsActionOutcome
  videoCurrentTimeSec?: number
  /** Which of the pages that the item shows, counted from 0, and how many these are. */
  pdfPlaybackSlotIndexZeroBased?: number
  pdfPlaybackSlotCountTotal?: number
  /** After how many seconds a checkpoint was answered. */
  presentWithinSec?: number
  performedQuiz?: TulanRecord & { id?: string }
}

/**
 * `kind` tells the variants apart. A new one needs its case in `requestOf`, and `shouldSkip` will
 * demand an enrollment for it unless told otherwise.
 */
export type LmsRuntimeIntent =
  | { kind: 'startOrResume'; enrollmentId?: string }
  | { kind: 'heartbeat'; enrollmentId?: string; activeMillisIncrement?: number; eventKey?: string }
  | { kind: 'complete'; enrollmentId?: string }
  | LmsItemAction

export type LmsSkipReason =
  | 'missing-ctx'
  | 'preview'
  | 'missing-token'
  | 'missing-course'
  | 'missing-enrollment'

/** What the server answers: an enrollment, or how far the trainee is with an item. */
type Answer = LmsEnrollment & LmsItemProgress & { id?: string; skipped?: undefined }
/**
 * An answer's `skipped` can only be undefined, so testing that field is enough to tell the two
 * apart.
 */
export type LmsRuntimeResult = { skipped: true; reason: LmsSkipReason } | Answer

type Maybe<Value> = Value | null | undefined

/**
 * The first reason that applies is returned, and the order matters to callers: `useDoneSteps`
 * drops a step that was skipped as 'preview' but keeps one that was skipped for want of an
 * enrollment.
 */
export function shouldSkip(
  context: Maybe<LmsRuntimeContext>,
  intent: LmsRuntimeIntent,
): LmsSkipReason | null {
  if (!context) return 'missing-ctx'
  const enrollmentId = intent.enrollmentId || context.enrollmentId
  // A preview is let through as soon as the intent or the context names an enrollment.
  if (context.mode === 'preview' && !enrollmentId) return 'preview'
  if (context.channel === 'token' && !context.identifierToken) return 'missing-token'
  // Has to come before the check below, since this intent is the one that obtains an enrollment.
  // It needs a course instead.
  if (intent.kind === 'startOrResume') return context.lmsCourseId ? null : 'missing-course'
  return enrollmentId ? null : 'missing-enrollment'
}

function enrollmentToStart({ lmsCourse, lmsCourseId, trainingSessionId }: LmsRuntimeContext) {
  // Compared as strings. If the context's course is another record than the id names, a bare
  // reference with that id is sent, so that the enrollment isn't made for the wrong course.
  const isSameCourse = !!lmsCourse && String(lmsCourse._id) === String(lmsCourseId)
  return {
    _class: LmsEnrollment,
    lmsCourseRef: isSameCourse ? createReference(lmsCourse) : { type: LmsCourse, _id: lmsCourseId },
    authoringPreview: false,
    ...(trainingSessionId && {
      trainingSessionRef: {
        _id: trainingSessionId,
        _class: 'com.halvestor.tulan.model.training.TrainingSession',
      },
    }),
  }
}

/** What the trainee did, from which the server derives how far they are. */
function itemProgress(action: LmsItemAction, enrollmentId: Maybe<string>) {
  const { itemClass, itemId, performedQuiz } = action
  const progressClass = lmsItemTypeOf({ _class: itemClass })?.progressClass
  // Thrown while the body is being built, before any request has gone out.
  if (!progressClass) throw new Error(`No LMS progress class mapped for item class: ${itemClass}`)
  return {
    _class: progressClass,
    enrollmentRef: { _id: enrollmentId, _class: LmsEnrollment },
    itemRef: { _id: itemId, _class: AbstractLmsCourseItem },
    runtimeActionHint: action.actionType ?? 'STEP_ENTERED',
    runtimeOutcomeHint: action.outcome ?? 'INFO',
    // What is undefined isn't sent.
    runtimeVideoCurrentTimeSecHint: action.videoCurrentTimeSec,
    runtimePdfPlaybackSlotIndexZeroBasedHint: action.pdfPlaybackSlotIndexZeroBased,
    runtimePdfPlaybackSlotCountTotalHint: action.pdfPlaybackSlotCountTotal,
    runtimePresentWithinSecHint: action.presentWithinSec,
    performedQuizRef:
      performedQuiz?._id || performedQuiz?.id
        ? createReference({ ...performedQuiz, _id: performedQuiz._id || performedQuiz.id })
        : undefined,
  }
}

/**
 * The path is still without the prefix of the channel, which `submit` adds.
 */
type Request = [method: Method, path: string[], body: object]

/**
 * Relies on `shouldSkip` having found no reason, so that the ids which the bodies need are there.
 */
function requestOf(context: LmsRuntimeContext, intent: LmsRuntimeIntent): Request {
  // The same precedence as in `shouldSkip`. If the two differed, one id would be checked and
  // another one sent.
  const enrollmentId = intent.enrollmentId || context.enrollmentId
  switch (intent.kind) {
    case 'startOrResume':
      return ['POST', ['lms-enrollment'], enrollmentToStart(context)]
    // Without a measured time the increment is 0: the trainee is there, but no active time is
    // added. An empty event key becomes undefined and is left out.
    case 'heartbeat':
      return [
        'POST',
        ['lms-enrollment', 'heartbeat'],
        {
          enrollmentId,
          activeMillisIncrement: intent.activeMillisIncrement ?? 0,
          eventKey: intent.eventKey || undefined,
        },
      ]
    case 'itemAction':
      return ['POST', ['lms-progress'], itemProgress(intent, enrollmentId)]
    case 'complete':
      return [
        'PUT',
        ['lms-enrollment'],
        { _class: LmsEnrollment, _id: enrollmentId, enrollmentStatus: 'COMPLETED' },
      ]
    // The types leave no kind for this branch. It gives a clear message for a value that got past
    // them, where `submit` would otherwise fail on taking undefined apart.
    default:
      throw new Error(`Unknown LMS runtime intent kind: ${(intent as { kind: string }).kind}`)
  }
}

/**
 * For a token `T` a heartbeat goes to the segments `tokened-content`, `T`, `lms-enrollment`,
 * `heartbeat`; in a session only the last two remain.
 */
const channelPath = ({ channel, identifierToken }: LmsRuntimeContext) =>
  channel === 'token' ? ['tokened-content', identifierToken!] : []

export const lmsEnrollmentRuntimeService = {
  /** Rejects when the server refuses; the request layer has told of it. */
  async submit(context: Maybe<LmsRuntimeContext>, intent: LmsRuntimeIntent): Promise<LmsRuntimeResult> {
    if (!intent?.kind) throw new Error('lmsEnrollmentRuntimeService.submit: intent.kind is required')
    const reason = shouldSkip(context, intent)
    // A missing context already has its reason; testing it again tells the type checker that it is
    // present from here on.
    if (reason || !context) return { skipped: true, reason: reason ?? 'missing-ctx' }
    const [method, path, data] = requestOf(context, intent)
    const segments = [...channelPath(context), ...path]
    return rest<Answer>({ method, root: 'tulan', segments, data, unattended: true })
  },

  /** How far the trainee is with each item that they have opened. */
  async listItemProgressForEnrollment(context: LmsRuntimeContext): Promise<LmsItemProgress[]> {
    const { enrollmentId, channel } = context
    // Without an enrollment there can be no progress, so the empty list is given without a
    // request.
    if (!enrollmentId) return []
    // A session asks through the general query for records, which takes a list of enrollments. The
    // token channel has an address of its own for a single one, and its answer isn't cached
    // because progress changes while the trainee plays.
    if (channel === 'session')
      return entityService.queryList<LmsItemProgress>('lms-progress', { enrollmentIds: [enrollmentId] })
    return rest<LmsItemProgress[]>({
      method: 'GET',
      root: 'tulan',
      segments: [...channelPath(context), 'lms-progress', 'by-enrollment', enrollmentId],
      cacheable: false,
    })
  },
}
