/*
 * Holds the trainings chosen for a session and keeps the session's references, minutes and report
 * state in step with them. Every choice, also one taken over from another session, runs through
 * choose, which updates the session first and tells the listeners last. keep takes the snapshot
 * that the other functions compare with or return to, so it has to run before putBack and report,
 * and before choose on a stored session.
 */
import { shallowRef } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import { milliToMinute } from '@/framework/formats'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import type { SpecsChange } from './sessionForm'
import {
  fixedMinutesOf,
  sendStateFor,
  type SessionSpec,
  specRefsOf,
  type TrainingSession,
} from './trainingSession'

const minute = 60_000

/**
 * Order doesn't matter, and a missing list counts as empty. Neither list may name an id twice,
 * since only the lengths and one direction are compared.
 */
export const hasSameIds = (some: readonly TulanRecord[] = [], others: readonly TulanRecord[] = []) =>
  some.length === others.length && some.every(({ _id }) => others.some((other) => other._id === _id))

/**
 * Compares ids and not objects, so references can take out full records.
 */
export const without = <Kind extends TulanRecord>(
  all: readonly Kind[],
  taken: readonly TulanRecord[],
): Kind[] => all.filter(({ _id }) => !taken.some((one) => one._id === _id))

/** What the session can't be given with is refused; what takes longer than the session is only told. */
function isChoosable(spec: SessionSpec, session: TrainingSession): boolean {
  if (session.remoteTrainingInfo?.remoteTraining && !spec.remoteApplicable) {
    myalert('pop-error', t('FORMS.TRAINING.CANNOT_REMOTE'))
    return false
  }
  // With a minimum of 60, a session of 2,400,000 milliseconds (40 minutes) brings the message, yet
  // the training is accepted.
  const minDuration = fixedMinutesOf(spec)
  if (minDuration && (session.durationInMilliseconds ?? 0) < minDuration * minute)
    myalert('pop-error', t('FORMS.TRAINING.MIN_DURATION_NOT_SATISFIED_SIMPLE', { minDuration }))
  return true
}

/** The trainings that a session is to give; the session follows each choice. */
export function specChoice(session: TrainingSession, initial: readonly SessionSpec[]) {
  // Shallow: only a new list is noticed, so the list is replaced and never changed in place.
  const specs = shallowRef(initial)
  const listeners = new Set<(change: SpecsChange) => void>()
  /** As it was before the user began. */
  let kept: Pick<TrainingSession, 'specRefs' | 'ministerySendState'> & { specs: readonly SessionSpec[] }

  function choose(wanted: readonly SessionSpec[], keepsDurations = false): void {
    const before = specs.value
    // Only newcomers are checked. From a and b to b, c and d, with d refused, b and c are chosen,
    // a is removed and c is added.
    const refused = without(wanted, before).filter((spec) => !isChoosable(spec, session))
    const chosen = without(wanted, refused)
    const removed = without(before, chosen)
    // Refused trainings lose their minutes too, because chooseAsIn writes them before the choice
    // is checked.
    for (const { _id } of [...removed, ...refused]) delete session.specDurations?.[_id!]
    specs.value = chosen
    session.specRefs = specRefsOf(chosen)
    // Another choice of trainings is another thing to report.
    const isAsStored = !!session._id && hasSameIds(chosen, kept.specRefs)
    // Going back to the stored trainings brings back the stored state. A session without an _id
    // has nothing stored and gets its state from the choice.
    session.ministerySendState = isAsStored ? kept.ministerySendState : sendStateFor(chosen)
    const change = { added: without(chosen, before), removed, keepsDurations }
    // Runs over a copy, so that a listener may end its own or another subscription meanwhile.
    for (const listener of [...listeners]) listener(change)
  }

  return {
    specs,
    choose,

    /** With the minutes of the other session. Who gives its trainings is chosen anew. */
    chooseAsIn(
      { specRefs, specDurations, durationInMilliseconds }: TrainingSession,
      offered: readonly SessionSpec[],
    ): void {
      const chosen = offered.filter(({ _id }) => specRefs?.some((one) => one._id === _id))
      const entries = chosen.flatMap(({ _id = '' }) => {
        const { assigneeRef: _trainer, externalAssigneeInfo: _info, ...minutes } = specDurations?.[_id] ?? {}
        // A training without a stored duration gets no entry at all.
        return 'duration' in minutes ? [[_id, copyOf(minutes)]] : []
      })
      // Has to come before choose, which measures the trainings against the new length of the
      // session.
      Object.assign(session, {
        durationInMilliseconds,
        durationInMinutes: milliToMinute(durationInMilliseconds ?? 0),
        specDurations: Object.fromEntries(entries),
      })
      choose(chosen, true)
    },

    onChosen(listener: (change: SpecsChange) => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },

    keep(): void {
      const { specRefs, ministerySendState } = session
      kept = { specs: specs.value, specRefs, ministerySendState }
    },
    putBack(): void {
      // Listeners hear nothing of this, and the session's specRefs and specDurations aren't
      // touched here.
      specs.value = kept.specs
      session.ministerySendState = kept.ministerySendState
    },
    /** The server knows a newer state; a choice that was made since stays. */
    report(state: string | undefined): void {
      // Compared before kept is overwritten. If a choice has already changed the state, only kept
      // moves on, and putBack later gives the newer state.
      if (session.ministerySendState === kept.ministerySendState) session.ministerySendState = state
      kept.ministerySendState = state
    },
  }
}
