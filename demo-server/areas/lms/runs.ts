/*
 * Turns the actions of trainees into enrollments, progress records and audit events. A run is
 * begun or resumed, then each action updates the progress of one item, notes an event and recounts
 * the completed items of the run. The store holds all state, and the time of the last event serves
 * to measure how long a step took. Callers should fetch a run through the ownership check before
 * they change it, since the changing methods don't check who is asking.
 */
import * as lms from '../../../src/features/lms/course/lmsItemModel.ts'
import { getFlattenedItems } from '../../../src/features/lms/playback/frames.ts'
import type { Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { uniqueNameOf } from '../../records/recordTypes.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'

/** What trainees do in courses: from what the client tells, the server derives how far they are. */

export interface Run extends StoredRecord {
  lmsCourseRef: Reference
  traineeRef: Reference
  enrollmentStatus: 'IN_PROGRESS' | 'COMPLETED'
  activeDurationMs: number
}

/**
 * The stored form has the fields of a store record, while an action comes without an id.
 */
type Progress = StoredRecord & Omit<lms.LmsItemProgress, 'ownerId'>
type Action = Omit<lms.LmsItemProgress, '_id'>

interface Trainee {
  ref: Reference
  ownerId?: unknown
}

interface Beginning {
  courseId?: string
  trainingSessionRef?: unknown
  authoringPreview?: boolean
}

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

export const progressOf = (store: Store, runId: string): Progress[] =>
  store.all<Progress>('lms-progress').filter(({ enrollmentRef }) => idOf(enrollmentRef) === runId)

/**
 * Keeps the order of the store, which the time measurement relies on: the last event is taken as
 * the latest.
 */
const eventsOf = (store: Store, runId: string): StoredRecord[] =>
  store.all('lms-audit').filter(({ enrollmentRef }) => idOf(enrollmentRef) === runId)

/** `now` is given for samples only. */
export class Runs {
  constructor(
    private readonly store: Store,
    private readonly now = Date.now,
  ) {}

  /**
   * The extra fields are spread last, so an action can replace the default outcome, such as with a
   * failure.
   */
  private note(run: Run, actionType: string, fields: object = {}): void {
    this.store.put('lms-audit', {
      _id: newRecordId(),
      _class: lms.LmsAuditEvent,
      ownerId: run.ownerId,
      enrollmentRef: refTo('lms-enrollment', run),
      createdByRef: run.traineeRef,
      actionType,
      outcome: 'INFO',
      creationDate: this.now(),
      ...fields,
    })
  }

  /** The trainee goes on with the enrollment that they have; each preview gets one of its own. */
  begin(trainee: Trainee, { courseId = '', trainingSessionRef, authoringPreview = false }: Beginning): Run {
    const course = this.store.get('lms-course', courseId)
    // An unknown course and one of another owner get the same answer. The second test matters when
    // the trainee has no owner either: both sides would be undefined and count as equal.
    if (course?.ownerId !== trainee.ownerId || !course) throw notFound()
    // Takes the latest match. A preview matches nothing, as the condition is false for each run.
    // Two missing training sessions count as equal, so a run outside a session is resumed only
    // outside one.
    const known = this.store
      .all<Run>('lms-enrollment')
      .findLast(
        (run) =>
          !authoringPreview &&
          !run.authoringPreview &&
          run.lmsCourseRef._id === courseId &&
          run.traineeRef._id === trainee.ref._id &&
          idOf(run.trainingSessionRef) === idOf(trainingSessionRef),
      )
    // This comes before the state of the course is checked, so a trainee can finish a run of a
    // revision that has since been archived.
    if (known) {
      this.note(known, 'ENROLLMENT_RESUMED')
      return known
    }
    // Previews pass whatever the state, so a draft can be tried out.
    if (!authoringPreview && (course.state !== 'Published' || course.archived))
      throw new Refusal(409, 'OPERATION_NOT_ALLOWED')
    return this.start(course, trainee, {
      authoringPreview,
      ...(trainingSessionRef ? { trainingSessionRef } : {}),
    })
  }

  start(course: StoredRecord, trainee: Trainee, fields: object = {}): Run {
    const creationDate = this.now()
    const year = new Date(creationDate).getFullYear()
    // The counter is separate for each owner and year, so numbering starts anew with either.
    const number = this.store.next(`${String(course.ownerId)} lms-enrollment ${year}`)
    const run = this.store.put<Run>('lms-enrollment', {
      _id: newRecordId(),
      uniqueName: uniqueNameOf('lms-enrollment', year, number),
      _class: lms.LmsEnrollment,
      name: String(course.name),
      ownerId: course.ownerId,
      lmsCourseRef: refTo('lms-course', course),
      traineeRef: trainee.ref,
      createdByRef: trainee.ref,
      authoringPreview: false,
      enrollmentStatus: 'IN_PROGRESS',
      completedItemCount: 0,
      totalItemCount: getFlattenedItems(course).length,
      activeDurationMs: 0,
      archived: false,
      creationDate,
      ...fields,
    })
    this.note(run, 'ENROLLMENT_STARTED')
    return run
  }

  /** The run, if it is the trainee's own. */
  own(traineeId: string, runId = ''): Run {
    const run = this.store.get<Run>('lms-enrollment', runId)
    if (run?.traineeRef._id !== traineeId) throw notFound()
    return run
  }

  /**
   * Applies one action to one item of the course. The order matters: the progress, with its active
   * time, is worked out before the new event is noted, as that event would otherwise be taken for
   * the previous one and the time would be close to nothing.
   */
  act(run: Run, action: Action): Progress {
    const course = this.store.get('lms-course', run.lmsCourseRef._id)
    const item = getFlattenedItems(course).find((one) => lms.lmsItemIdOf(one) === idOf(action.itemRef))
    const { runtimeActionHint: done = 'STEP_ENTERED', runtimeOutcomeHint: outcome = 'INFO' } = action
    // The item must be part of the course, and the class sent must be the one that belongs to its
    // type. Nothing has been written at this point.
    if (!item || action._class !== lms.lmsItemTypeOf(item)?.progressClass)
      throw new Refusal(400, 'OPERATION_NOT_ALLOWED')

    const itemId = lms.lmsItemIdOf(item)!
    const itemRef = { _id: itemId, _class: item._class, name: item.description ?? undefined }
    const known = progressOf(this.store, run._id).find((one) => idOf(one.itemRef) === itemId)
    const slot = action.runtimePdfPlaybackSlotIndexZeroBasedHint
    // An existing record is kept and only the derived fields are laid over it; otherwise a new one
    // is started. The active time adds up over repeated visits.
    const progress = this.store.put<Progress>('lms-progress', {
      ...(known ?? {
        _id: newRecordId(),
        _class: action._class,
        ownerId: run.ownerId,
        enrollmentRef: refTo('lms-enrollment', run),
        itemRef,
        creationDate: this.now(),
      }),
      ...this.derive(known, done, action),
      activeDurationMs: (known?.activeDurationMs ?? 0) + this.activeSince(run, done),
    })
    // Turns the place in the playback into a page of the file. If the item plays pages [4, 5],
    // slot 1 notes page 5; a slot beyond the list is noted as it is.
    const page = slot == null ? undefined : (lms.lmsPdfPageIndicesOrFirst(item)[slot] ?? slot)
    this.note(run, done, {
      outcome,
      itemRef,
      ...(page == null ? {} : { eventKey: `LMS_PDF_FILE_PAGE=${page}` }),
    })
    // Counting anew instead of adding one lets the number fall again after a rollback and keeps a
    // repeated completion from counting twice.
    const completedItemCount = progressOf(this.store, run._id).filter(
      ({ progressStatus }) => progressStatus === 'COMPLETED',
    ).length
    // The enrollment is read again so that an older run object doesn't overwrite newer fields.
    this.store.put('lms-enrollment', { ...this.store.get('lms-enrollment', run._id)!, completedItemCount })
    return progress
  }

  /**
   * Works out the new status from the old one and the action. A failed check or a rollback undoes
   * a completion, while merely entering a completed item again doesn't.
   */
  private derive(known: Progress | undefined, done: lms.LmsActionType, action: Action): Partial<Progress> {
    const isCompleted = known?.progressStatus === 'COMPLETED'
    if (done === 'CHECKPOINT_FAILED') return { progressStatus: 'FAILED' }
    // That part of the video has to be watched again.
    if (done === 'SEGMENT_ROLLBACK') return { progressStatus: 'IN_PROGRESS' }
    if (done === 'STEP_ENTERED') return { progressStatus: isCompleted ? 'COMPLETED' : 'IN_PROGRESS' }

    const { performedQuizRef } = action
    const quiz = performedQuizRef && this.store.get('quiz', performedQuizRef._id)
    if (performedQuizRef && !quiz) throw notFound()
    // The score comes from the stored quiz, not from the action. Without a quiz there is no score
    // to reach.
    const hasPassed = !quiz || Number(quiz.score) >= Number(quiz.requiredScore)
    const {
      runtimePdfPlaybackSlotIndexZeroBasedHint: slot,
      runtimePdfPlaybackSlotCountTotalHint: slots = 1,
    } = action
    // The furthest slot counts, so going back to an earlier page loses nothing. With 2 slots, slot
    // 0 gives 0 >= 1, still in progress, and slot 1 gives 1 >= 1, completed. Items without slots
    // default to 1 slot and get 0 >= 0, done at once.
    const lastRead = Math.max(slot ?? 0, known?.lastCompletedPdfPlaybackSlotIndex ?? 0)
    const isDone = isCompleted || (hasPassed && lastRead >= slots - 1)
    // The quiz is recorded even if it was failed; the item then stays in progress unless it had
    // been completed before.
    return {
      progressStatus: isDone ? 'COMPLETED' : 'IN_PROGRESS',
      ...(slot == null ? {} : { lastCompletedPdfPlaybackSlotIndex: lastRead }),
      ...(quiz ? { performedQuizRef: { ...refTo('quiz', quiz), uniqueName: String(quiz.uniqueName) } } : {}),
    }
  }

  /** The time since the trainee's last action went into the step that they now leave. */
  private activeSince(run: Run, done: lms.LmsActionType): number {
    const last = eventsOf(this.store, run._id).at(-1)
    // Entering a step adds nothing, as the time before it belongs to no step. For an event at
    // 10,000 ms and a completion at 25,000 ms, 15,000 ms are added. A clock that runs backwards
    // gives 0.
    return done === 'STEP_ENTERED' || !last ? 0 : Math.max(0, this.now() - Number(last.creationDate))
  }

  beat(run: Run, activeMillisIncrement: unknown): Run {
    // Missing, unreadable and negative values all count as 0, so a heartbeat can't lower the time.
    const added = Math.max(0, Number(activeMillisIncrement) || 0)
    return this.store.put('lms-enrollment', { ...run, activeDurationMs: run.activeDurationMs + added })
  }

  complete(run: Run): Run {
    // Completing twice changes nothing and leaves only one event in the trail.
    if (run.enrollmentStatus === 'COMPLETED') return run
    this.note(run, 'ENROLLMENT_COMPLETED')
    return this.store.put('lms-enrollment', { ...run, enrollmentStatus: 'COMPLETED' })
  }
}

/** What belongs to a run goes with it. */
export function removeRecordsOf(store: Store, runId: string): void {
  // The filtered list is an array of its own, so removing records while looping skips none.
  for (const { _id } of progressOf(store, runId)) store.remove('lms-progress', _id)
  for (const { _id } of eventsOf(store, runId)) store.remove('lms-audit', _id)
}
