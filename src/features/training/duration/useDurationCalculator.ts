import { reactive } from 'vue'
import { myalert, t } from '@/framework/recordScreen'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { type SessionForm, useTrainingSession } from '../training/sessionForm'
import type { TrainingSession } from '../training/trainingSession'
import { calendarService, type WorkingHours } from './calendarService'
import { minutesFromMilliseconds, sumSpecDurationsMinutes } from './durations'
import { type Change, recalculate, type RecalculateTrigger } from './recalculate'

interface DurationCalculator {
  /** An early start moves them for as long as the page is open. */
  readonly workingHours: WorkingHours
  /** Brings minutes and dates in line with a change, and tells when that changed the session's total. */
  recalculate(trigger: RecalculateTrigger, change?: Change): void
}

function createCalculator(form: SessionForm): DurationCalculator {
  const workingHours = reactive(calendarService.createDefaultWorkingHours())
  function countAnew(session: TrainingSession, trigger: RecalculateTrigger, change?: Change): void {
    // A colleague may have added a training that this page hasn't chosen.
    const specs = [...form.allTrainingSpecs, ...form.selectedTrainingSpecs]
    recalculate({ session, specs, isNew: false, workingHours }, trigger, change)
  }
  form.screen.countFrom(['dueDate', 'endDate', 'durationInMilliseconds'], (session) =>
    countAnew(session, 'DUE_DATE'),
  )
  form.screen.countFrom(['specDurations', 'durationInMilliseconds'], (session) => {
    const minutes = minutesFromMilliseconds(session.durationInMilliseconds)
    if (sumSpecDurationsMinutes(session) === minutes) return
    session.specDurations = copyOf(session.specDurations)
    countAnew(session, 'SESSION_TOTAL', { minutes })
  })
  return {
    workingHours,
    recalculate(trigger, change) {
      const { trainingSession: session, selectedTrainingSpecs: specs, isNew } = form
      const newTotal = recalculate({ session, specs, isNew, workingHours }, trigger, change)
      if (newTotal !== undefined) myalert('pop-info', `${t('FORMS.TRAINING_DURATION_CHANGE')} ${newTotal}`)
    },
  }
}

const calculators = new WeakMap<SessionForm, DurationCalculator>()

/** The calculator that the sections of a session's page share. */
export function useDurationCalculator(): DurationCalculator {
  const form = useTrainingSession()
  const calculator = calculators.get(form) ?? createCalculator(form)
  calculators.set(form, calculator)
  return calculator
}
