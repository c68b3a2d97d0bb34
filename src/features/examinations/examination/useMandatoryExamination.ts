/*
 * Sets up the state behind the form: one reactive record is shared by the health record logic, the
 * questionnaire and several background reads. Earlier answers, the last result, the next date and
 * the permits arrive in no fixed order, so watchers carry each into the record when it comes.
 * Guards on new, stored, continued and edited records decide what may be filled in, so that
 * entered values aren't replaced by late replies. The caller gets the reads back together with the
 * switch between earlier answers and a blank questionnaire.
 */
import { reactive, ref, watch } from 'vue'
import { dayOf, withoutHourOf } from '@/core/days'
import { once } from '@/core/once'
import { fillIn } from '@/core/records/fillIn'
import { createReference } from '@/core/records/references'
import { referenceService } from '@/core/records/referenceService'
import { get, ifRefused, post } from '@/core/records/requests'
import { editEmployee } from '@/features/employees'
import { entityService, useRead } from '@/framework/recordScreen'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { isGranted } from '@/framework/table/columns'
import type { AssessmentResult } from '../healthRecord/healthRules'
import { useHealthRecord } from '../healthRecord/useHealthRecord'
import { answersIn, type Measured, renewAnswers } from '../healthVital/healthVital'
import { readVitals } from '../healthVital/useEmployeeVitals'
import { decisionConditionFor, decisionFor, thoughtsTemplate, withResult } from './decision'
import {
  admittanceExaminationClass,
  type Examination,
  kindOf,
  type ObservationGroup,
  periodicExaminationClass,
} from './examination'
import { type ExaminationFormProps, examinationPath, examinationToSend } from './examinationForm'
import { forNewExamination, forStoredExamination, withoutUnusedPeriods } from './questionnaire/questionnaire'

interface NextExamination {
  nextMandatoryDate?: number
  reason?: string
}

const nothingMeasured: Measured = { vitals: [], answered: 0 }

/** A periodic or an admittance examination with what is filled in from the employee's last one. */
export function useMandatoryExamination(props: ExaminationFormProps) {
  const { employee, isContinued } = props
  const employeeId = employee._id!
  // `reactive` wraps the object without copying it, so every change made here also reaches the
  // examination in `props`.
  const examination = reactive(props.examination)
  // Read once at setup: it stays false for an examination that gets its id later.
  const isStored = !!examination._id
  const isAdmittance = kindOf(examination) === 'admittance'

  const page = ({ _id }: Examination) => ({
    state: `employee.examination.mandatory.${kindOf(examination)}`,
    params: { employeeId, examinationId: _id, justSaved: 'true' },
  })
  const health = useHealthRecord<Examination>({
    address: 'examination',
    record: () => examination,
    props,
    employee: () => employee,
    completionRight: 'MANDATORY_EXAMINATION_COMPLETE',
    parts: ['tests', 'permits', 'exposure', 'referral', 'vitals', 'permitCheck'],
    draft: { prefix: props.draftPrefix, isContinued },
    after: {
      create: page,
      update: page,
      cancelNew: () => ({ state: 'employee.main', params: { employeeId } }),
      delete: () => ({ state: 'employee.main', params: { employeeId } }),
    },
    // A stored examination with answers of its own is completed without earlier ones, hence the
    // empty list. A dummy or an empty one is left to the read of the last answers below.
    prepare(record) {
      if (record._id && record.observations?.length && !record.dummy)
        record.observations = forStoredExamination(record, [])
    },
    toSend: (record) => ({
      ...examinationToSend(record, employee),
      observations: withoutUnusedPeriods(record.observations ?? []),
    }),
    isWhole: ({ startTime, result }) => !!startTime && !!result,
    decided,
  })
  const { record, screen } = health

  // Hoisted, so it can be handed to `useHealthRecord` above. It reads `record`, which exists only
  // after that call has returned, so it must not run during it.
  function decided(result: AssessmentResult | undefined): void {
    record.decision = withResult(record.decision, result, employee)
  }

  /** The conclusion names the employee's job. */
  async function changeEmployeeInfo(): Promise<void> {
    const { result } = record
    // Worded before the dialog opens, because the same employee object is used for the new wording
    // afterwards.
    const before = result && decisionFor(result, employee)
    await editEmployee(employee)
    // Only the first exact match is replaced: a sentence that the user has reworded stays. The
    // replacement is a function because `$` signs in a plain string would be read as patterns.
    if (before) record.decision = record.decision?.replace(before, () => decisionFor(result, employee))
  }

  const readEarlier = once(() =>
    entityService.queryList<Examination>('examination', { employeeIds: [employeeId], includeDummies: true }),
  )
  async function readMeasured(): Promise<Measured> {
    if (!isGranted({ module: 'HEALTH_VITALS', permission: 'HEALTH_VITAL_LIST' })) return nothingMeasured
    const [earlier, vitals] = await Promise.all([readEarlier(), readVitals(employeeId)])
    const last = earlier.filter((one) => !one.dummy && kindOf(one) !== 'walkIn')
    // The latest moment of an earlier examination, by its end or else its start. With one that
    // ended at 500 and one that only started at 700 it is 700; with none it is 0.
    return {
      vitals,
      answered: Math.max(0, ...last.map(({ startTime, endTime }) => endTime ?? startTime ?? 0)),
    }
  }

  /** The answers of the last examination, where this one has none of its own, with what was measured since. */
  const wantsLast = ref(isStored ? !!examination.dummy || !examination.observations?.length : !isContinued)
  // Both requests run together. A refused read of the measurements falls back to
  // `nothingMeasured`, while a failure of the answers fails the whole read. A stored examination
  // asks for no measurements.
  const last = useRead(
    () => wantsLast.value,
    async () => {
      const [observations, measured] = await Promise.all([
        get<ObservationGroup[] | null>([examinationPath, employeeId, 'lastObservations']),
        isStored ? nothingMeasured : readMeasured().catch(ifRefused(nothingMeasured)),
      ])
      return { observations: Array.isArray(observations) ? observations : [], ...measured }
    },
  )
  // Works on a copy, since the same `last.data` is used again when the day changes or the user
  // returns to the earlier answers. Call it only once `last.data` is there.
  function lastAnswers(): ObservationGroup[] {
    const { observations: found, ...measured } = last.data!
    const observations = copyOf(found)
    renewAnswers({ observations }, measured, record.startTime)
    return isStored ? forStoredExamination(record, observations) : forNewExamination(observations)
  }
  screen.needs(last, () => !source.isBlank)
  function begin(observations: ObservationGroup[]): void {
    record.observations = observations
    health.givenAnswers = answersIn(record)
  }
  // Not immediate, so the callback can't run before `source` is declared further down.
  watch(
    () => last.data,
    (found) => found && !source.isBlank && begin(lastAnswers()),
  )
  // Another day can change which measurements are carried over. Only the answers to compare with
  // are worked out anew; the questionnaire in the record isn't touched. A new hour on the same day
  // does nothing.
  watch(
    () => dayOf(Number(record.startTime)),
    () => {
      if (screen.isNew && last.data && !source.isBlank)
        health.givenAnswers = answersIn({ observations: lastAnswers() })
    },
  )

  const lastResult = useRead(
    () => !isStored && !isContinued,
    async () =>
      (await get<AssessmentResult | null>([examinationPath, employeeId, 'lastExamResult'])) || undefined,
  )
  screen.needs(lastResult, () => !record.result)
  // A result that was chosen while the request was running wins over the last one.
  watch(
    () => lastResult.data,
    (result) => result && !record.result && health.decide(result),
  )
  // `??=` fills in only null or undefined, so a text that was emptied to '' stays empty.
  if (!isStored) record.thoughts ??= thoughtsTemplate

  /** A copy: the next employee's questionnaire is made from the same list. */
  let blank: ObservationGroup[] | undefined
  /** Whether the questionnaire began with answers that the user may not want. */
  const source = reactive({
    hasEarlier: useRead(
      () => !isStored,
      async () => (await readEarlier()).length > 0,
    ),
    isBlank: false,
    async takeBlank() {
      blank ??= copyOf(await referenceService.getList<ObservationGroup[]>('examination-observation-template'))
      begin(forNewExamination(blank))
      // Set after the template has arrived: if that request fails, the earlier answers remain in
      // force.
      source.isBlank = true
    },
    takeLast() {
      source.isBlank = false
      // Three cases: answers that are there are used at once, a read that was wanted but has no
      // data is started again, and one never wanted is switched on. The watcher on `last.data`
      // does the rest.
      if (last.data) begin(lastAnswers())
      // They are taken when they arrive.
      else if (wantsLast.value) void last.reload()
      else wantsLast.value = true
    },
  })

  const others = useRead(() =>
    entityService.queryList<Examination>('examination', {
      employeeIds: [employeeId],
      includeDummies: true,
      classes: [isAdmittance ? admittanceExaminationClass : periodicExaminationClass],
    }),
  )

  const next = useRead(
    () => record.startTime,
    async (startTime) => {
      const path = [examinationPath, employeeId, 'getNextExamDate'] as const
      const found = await post<NextExamination | null>(path, { data: startTime })
      const { nextMandatoryDate: date } = found ?? {}
      // Spreading null adds nothing, so an empty reply gives an object whose date is undefined.
      return { ...found, nextMandatoryDate: date && withoutHourOf(startTime, date) }
    },
  )
  // One that is on its way is waited for; one that can't be read is missed only where there is no date.
  screen.needs(next, () => next.isLoading || !record.nextMandatoryExaminationDate)
  /** For the admission as it was before. A stored examination keeps its date. */
  let proposed: Partial<Examination> = {}
  // Watches the editing state too: a date that arrives while the record is only being viewed is
  // proposed once editing begins.
  watch(
    () => [next.data, screen.beingEdited] as const,
    ([found, isEdited]) => {
      if (!found?.nextMandatoryDate || !isEdited) return
      const proposal = { nextMandatoryExaminationDate: found.nextMandatoryDate }
      fillIn(record, proposal, screen.isNew ? proposed : {})
      proposed = proposal
    },
  )

  /** The conditions as the permits gave them. Those of a draft may have been typed, or emptied. */
  let derived: Partial<Examination> | undefined = isContinued ? undefined : {}
  /** Those of a stored examination decide once somebody changes them: its conclusion must not contradict them. */
  let decides = !isStored
  // For a stored examination the first permits only set the baseline, and the second ones may
  // change its result. A new one reacts to the first. In a continued draft the first permits may
  // restrict the result but leave the conditions alone, as `derived` is still undefined; from the
  // second on, conditions are filled in too.
  watch(
    () => health.permits,
    (permits) => {
      const conditions = { decisionCondition: decisionConditionFor(permits) }
      if (decides && screen.beingEdited) {
        health.decideByPermits(permits)
        if (derived) fillIn(record, conditions, derived)
      }
      // Updated even when nothing was applied, so the next change is compared with the latest
      // permits.
      decides = true
      derived = conditions
    },
  )

  return {
    health,
    source,
    last,
    others,
    next,
    changeEmployeeInfo,
    sameStart: isAdmittance
      ? 'FORMS.COULD_NOT_BE_THE_SAME_ADMITTENCE_EXAM'
      : 'FORMS.COULD_NOT_BE_THE_SAME_PERIODIC_EXAM',
    employeeRef: createReference(employee, 'EMPLOYEE'),
  }
}
