/*
 * Ties a course that is being played to its enrollment on the server: finds or begins the
 * enrollment, sends what the trainee does and keeps the answers as progress by item. Intents pass
 * through `submit`, which first sees to an enrollment; completed steps go through `useDoneSteps`
 * before that, so that they outlast a failed request. Reading the progress sends the waiting steps
 * first, and `progressOf` waits for the latest reading.
 */
import { computed, reactive, ref, shallowReactive } from 'vue'
import { lmsItemIdOf, type LmsCourse, type LmsCourseItem, type LmsEnrollment } from '../course/lmsItemModel'
import { mayFollow, useDoneSteps } from './doneSteps'
import {
  lmsEnrollmentRuntimeService,
  type LmsRuntimeContext,
  type LmsRuntimeIntent,
  type LmsRuntimeResult,
} from './enrollmentRuntime'
import type { ProgressByItem } from './progress'

/** The enrollment that an author's preview was made. */
export interface PreviewEnrollment extends Omit<LmsEnrollment, '_id'> {
  _id?: string
  id?: string
  enrollmentId?: string
  seededItemProgressCount?: number
}

export interface RunSettings {
  relatedLmsCourse: LmsCourse
  preview: boolean
  /** False keeps a preview from being recorded although it has an enrollment. */
  persistPreviewToServer?: boolean
  previewEnrollmentBootstrap?: PreviewEnrollment | null
  identifierToken?: string
  trainingSessionId?: string
  lmsEnrollment?: (LmsEnrollment & { id?: string }) | null
}

/**
 * Only an explicit false forbids recording; a setting or mark that is left out permits it. The id
 * may stand in any of three fields, and the first that is filled counts.
 */
const previewIdOf = ({ previewEnrollmentBootstrap: made, persistPreviewToServer }: RunSettings) =>
  persistPreviewToServer === false || !made || made.authoringPreview === false
    ? null
    : made.enrollmentId || made._id || made.id || null

/** One trainee's way through a course, as the server keeps it. `settings` may change while it runs. */
export function useEnrollmentRun(settings: RunSettings) {
  /** For which course the server has begun an enrollment, and its id. */
  const started = ref<{ courseId: string; id: string }>()
  // Shallow, so only replacing `byItem` is noticed. A change within the object would not update
  // what depends on it.
  const progress = shallowReactive<{ byItem: ProgressByItem }>({ byItem: {} })
  let starting: Promise<void> | undefined
  let reading: Promise<void> = Promise.resolve()

  const enrollmentId = computed(() => {
    if (settings.preview) return previewIdOf(settings)
    const { lmsEnrollment, relatedLmsCourse } = settings
    // An enrollment begun here counts only for its own course. After a change to another course
    // the id is ignored, and a new enrollment can be begun.
    const own = started.value?.courseId === relatedLmsCourse._id ? started.value?.id : undefined
    return lmsEnrollment?._id || lmsEnrollment?.id || own || null
  })
  /** Nothing of it reaches the server. */
  const isUnrecorded = computed(() => settings.preview && !enrollmentId.value)

  function context(): LmsRuntimeContext {
    const { relatedLmsCourse: course, identifierToken, trainingSessionId } = settings
    // A preview that has an enrollment goes out as 'live', since its steps are recorded like any
    // others.
    return {
      mode: isUnrecorded.value ? 'preview' : 'live',
      channel: identifierToken ? 'token' : 'session',
      identifierToken: identifierToken ?? null,
      enrollmentId: enrollmentId.value,
      lmsCourseId: course._id ?? null,
      lmsCourse: course,
      trainingSessionId: trainingSessionId ?? null,
    }
  }

  async function begin(): Promise<void> {
    // Taken before waiting: should the course change meanwhile, the id is still filed under the
    // course that it was asked for.
    const courseId = settings.relatedLmsCourse._id!
    const answer = await lmsEnrollmentRuntimeService.submit(context(), { kind: 'startOrResume' })
    const id = answer.skipped ? undefined : answer._id || answer.id
    // A skipped answer or one without id changes nothing, so that a later call begins again.
    if (id) started.value = { courseId, id }
  }

  /** Never rejects: the trainee goes on without an enrollment, and the next record tries again. */
  async function ensureEnrollment(): Promise<void> {
    if (settings.preview || enrollmentId.value || !settings.relatedLmsCourse._id) return
    // Calls that come while a request is under way wait for that same one; otherwise each would
    // begin an enrollment. It is cleared at the end, also after a failure, which makes another try
    // possible.
    starting ??= begin()
      .catch(() => {})
      .finally(() => (starting = undefined))
    await starting
  }

  async function submit(intent: LmsRuntimeIntent): Promise<LmsRuntimeResult> {
    await ensureEnrollment()
    // The intent's own enrollment goes first: a step that is sent late belongs to the enrollment
    // under which it was done.
    const answer = await lmsEnrollmentRuntimeService.submit(context(), {
      ...intent,
      enrollmentId: intent.enrollmentId || enrollmentId.value || undefined,
    })
    // False for other kinds of intent, whose answers tell nothing of an item.
    const itemId = !answer.skipped && intent.kind === 'itemAction' && lmsItemIdOf(answer.itemRef)
    if (itemId) progress.byItem = { ...progress.byItem, [itemId]: answer }
    return answer
  }

  const doneSteps = useDoneSteps({ enrollmentId: () => enrollmentId.value, submit })

  async function readItems(): Promise<void> {
    // Sent before the list is read, so that the list can already contain them. A step that fails
    // here stops the sending but not the reading.
    await doneSteps.sendAll()
    const list = isUnrecorded.value
      ? []
      : await lmsEnrollmentRuntimeService.listItemProgressForEnrollment(context()).catch((failure) => {
          // Passing the failure on leaves the known progress as it is. For other refusals the
          // empty list below replaces it.
          if (mayFollow(failure)) throw failure
          return []
        })
    const entries = list.map((one) => [lmsItemIdOf(one.itemRef), one] as const).filter(([id]) => id)
    progress.byItem = Object.fromEntries(entries) as ProgressByItem
  }

  return reactive({
    enrollmentId,
    isUnrecorded,
    progress,
    ensureEnrollment,
    doneSteps,

    /** Rejects without an answer; what the server refuses to tell counts as not begun. */
    readProgress: () => (reading = readItems()),
    // After a failed reading it answers from what is known so far. An item without progress gives
    // undefined.
    async progressOf(item: LmsCourseItem) {
      await reading.catch(() => {})
      return progress.byItem[lmsItemIdOf(item) ?? '']
    },

    // Only completed steps are kept and sent again. Anything else, such as a heartbeat, is sent
    // once, and its failure goes to the caller.
    record: (intent: LmsRuntimeIntent): Promise<LmsRuntimeResult> =>
      intent.kind === 'itemAction' && intent.actionType === 'STEP_COMPLETED'
        ? doneSteps.record(intent)
        : submit(intent),
  })
}
