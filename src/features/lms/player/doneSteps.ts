import { onScopeDispose } from 'vue'
import { stored } from '@/core/storage'
import { events } from '@/ui/events'
import type { LmsItemAction, LmsRuntimeResult } from './enrollmentRuntime'
import { isOutOfReach } from './outOfReach'

interface Run {
  enrollmentId(): string | null
  submit(step: LmsItemAction): Promise<LmsRuntimeResult>
}

/** No answer came, or the session has ended: the same request may succeed later. */
export const mayFollow = (failure: unknown): boolean =>
  isOutOfReach(failure) || (failure as { status?: number }).status === 401

/**
 * The steps that a trainee has done, until the server has said that it knows of them. They are sent again as soon
 * as it answers, and the device keeps them for the next visit: a line may break and a page be closed at any time.
 */
export function useDoneSteps({ enrollmentId, submit }: Run) {
  const unsent = new Set<LmsItemAction>()
  const sending = new Map<LmsItemAction, Promise<LmsRuntimeResult>>()

  const onDevice = (id = enrollmentId()) => (id ? stored<LmsItemAction[]>(`lmsDoneSteps.${id}`) : undefined)
  function keep(...more: LmsItemAction[]): void {
    const steps = [...unsent, ...more]
    if (steps.length) onDevice()?.save(steps)
    else onDevice()?.purge()
  }

  async function submitStep(step: LmsItemAction): Promise<LmsRuntimeResult> {
    try {
      const answer = await submit(step)
      // Without an enrollment it waits for one.
      if (!answer.skipped || answer.reason === 'preview') unsent.delete(step)
      return answer
    } catch (failure) {
      if (!mayFollow(failure)) unsent.delete(step)
      throw failure
    } finally {
      sending.delete(step)
      keep()
    }
  }

  function send(step: LmsItemAction): Promise<LmsRuntimeResult> {
    const sent = sending.get(step) ?? submitStep(step)
    sending.set(step, sent)
    return sent
  }

  /** Whether the server now knows all that the trainee has done. */
  async function sendAll(): Promise<boolean> {
    for (const step of unsent) {
      await send(step).catch(() => {})
      if (unsent.has(step)) return false
    }
    return true
  }

  let isLeft = false
  onScopeDispose(() => (isLeft = true))
  const stopListening = events.on('serviceAnswered', async () => {
    if ((await sendAll()) && isLeft) stopListening()
  })

  /** Should the enrollment be another one by the time that it is sent. */
  const named = (step: LmsItemAction): LmsItemAction => ({
    ...step,
    enrollmentId: step.enrollmentId || enrollmentId() || undefined,
  })

  let recalled: string | null = null
  return {
    record(done: LmsItemAction): Promise<LmsRuntimeResult> {
      const step = named(done)
      unsent.add(step)
      keep()
      return send(step)
    },
    /** A step that is done and not left yet. */
    keepForNextVisit: (done: LmsItemAction) => keep(named(done)),
    /** With those of an earlier visit. */
    sendAll(): Promise<boolean> {
      const id = enrollmentId()
      if (id && id !== recalled) for (const step of onDevice()?.load() ?? []) unsent.add(step)
      recalled = id
      return sendAll()
    },
  }
}
