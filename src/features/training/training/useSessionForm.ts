import { effectScope, type InjectionKey, nextTick, onScopeDispose, reactive, shallowReactive } from 'vue'
import { type Company, type CompanyRecord, instrumentCompany } from '@/core/companies/company'
import type { Job } from '@/core/companies/job'
import { clearCache } from '@/core/http/myrest'
import { useRead } from '@/core/read/useRead'
import { createReferencesFromArray } from '@/core/records/references'
import type { EntityReference } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import {
  attempt,
  events,
  myalert,
  type NextStep,
  page,
  type RecordScreenProps,
  t,
  useEntityDetail,
} from '@/framework/recordScreen'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { forgetParams } from '@/framework/router/router'
import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs/dialogs'
import { keepInView } from '@/ui/keepInView'
import { trainerOf } from '../trainers/trainers'
import trainingModule from './module'
import { completionText } from './sessionCertificates'
import type { SessionForm, SessionStep, SessionWriter, Trainer } from './sessionForm'
import { completedFrom, employeesOf } from './sessionReads'
import { hasSameIds, specChoice, without } from './specChoice'
import {
  fixedMinutesOf,
  isEndDateInPast,
  isOnLaterDay,
  type SessionSpec,
  type TrainingSession,
} from './trainingSession'
import { trainingService } from './trainingService'

export interface SessionPageProps extends RecordScreenProps {
  training: TrainingSession
  /** Missing for a session that names none. */
  company?: Company | null
  companies: CompanyRecord[]
  allTrainingSpecs: SessionSpec[]
  selectedTrainingSpecs: SessionSpec[]
  attendingEmployees: Employee[]
  successfulEmployees: Employee[]
}

/** The ministry takes a while to look at what it was sent. */
const later = 10_000
const leastMinutes = 10
const noCompany = instrumentCompany<CompanyRecord>({})

const confirmAllFailed = () =>
  confirm({
    title: t('BOOTBOX.TRAINING_SESSION.SUCCESSFUL_EMPLOYEE_WARNING'),
    message: t('BOOTBOX.TRAINING_SESSION.SUCCESSFUL_EMPLOYEE_MESSAGE'),
    confirmLabel: t('BOOTBOX.ACTIONS.ALL_IS_UNSUCCESSFUL'),
    confirmStyle: 'danger',
    cancelLabel: t('BOOTBOX.ACTIONS.FIX'),
    cancelStyle: 'success',
  })

/** Gives a training session's page its one form, in which the sections of the page meet. */
export function useSessionForm(props: SessionPageProps): SessionForm {
  /** What is chosen beside the record, and written into it when it is saved. */
  const choices = reactive({
    attendees: [...props.attendingEmployees],
    successful: [...props.successfulEmployees],
    trainers: (props.training.assigneeRefs ?? []).map(trainerOf) as Trainer[],
    assigneeRefs: [...(props.training.assigneeRefs ?? [])],
  })
  const state = shallowReactive({ isBeingCompleted: false, justCompleted: false })
  const openSteps = shallowReactive(new Set<SessionStep>(props.isNew ? ['session'] : []))
  const steps = new Map<SessionStep, () => Promise<boolean>>()
  const writers = new Set<SessionWriter>()
  const offered = shallowReactive<(() => NextStep[])[]>([])
  const shared = new Map<InjectionKey<unknown>, unknown>()
  const scope = effectScope()

  /** As they were before the user began. */
  let kept: typeof choices & { specs: readonly SessionSpec[] }
  function keep(): void {
    kept = { ...copyOf(choices), specs: content.specs.value }
    content.keepReported()
  }
  function putBack(): void {
    const { specs, ...others } = kept
    Object.assign(choices, copyOf(others))
    content.specs.value = specs
    record.ministerySendState = content.reportedState()
    state.isBeingCompleted = false
  }

  /** What the choices have written; the saved session may have more, from others. */
  let written: TrainingSession = {}
  async function writeChoices(): Promise<void> {
    for (const { write } of [...writers].toSorted((one, other) => one.order - other.order))
      await write(screen.record)
    written = { ...record }
  }
  async function showOthersChoices(): Promise<void> {
    const { attendeeRefs, result, specRefs, assigneeRefs } = record
    if (!hasSameIds(attendeeRefs, written.attendeeRefs)) choices.attendees = await employeesOf(attendeeRefs)
    const passed = result?.successfulEmployeeRefs
    if (!hasSameIds(passed, written.result?.successfulEmployeeRefs))
      choices.successful = completedFrom(passed, choices.attendees)
    if (!hasSameIds(specRefs, written.specRefs))
      content.specs.value = completedFrom(specRefs, props.allTrainingSpecs)
    if (hasSameIds(assigneeRefs, written.assigneeRefs)) return
    choices.trainers = (assigneeRefs ?? []).map(trainerOf)
    choices.assigneeRefs = [...(assigneeRefs ?? [])]
  }

  let wasCreated = false
  const screen: EntityDetail<TrainingSession> = useEntityDetail<TrainingSession>({
    module: trainingModule,
    props,
    record: () => props.training,
    rights: {
      modifyOthers: 'TRAINING_MODIFY_CREATEDBY_ALL',
      deleteOthers: 'TRAINING_DELETE_CREATEDBY_ALL',
    },
    prepare(record) {
      record.remoteTrainingInfo ??= {}
      // The server keeps it in line with the companies, which the user may still change.
      if (!record._id) delete record.companyRef
    },
    preEdit() {
      keep()
      if (!openSteps.size) openSteps.add('session')
    },
    preSave: writeChoices,
    async postSave(saved) {
      await showOthersChoices()
      keep()
      state.isBeingCompleted &&= form.trainingEndDateIsInPast
      if (state.isBeingCompleted && !choices.successful.length) await form.beginCompleteSession()
      if (wasCreated) await attempt(() => completeIfOver(saved))
      wasCreated = false
    },
    postCancel: putBack,
    after: {
      create: ({ _id, completed }) => ({
        state: 'training',
        params: { trainingId: _id, justSaved: completed ? undefined : 'true' },
      }),
      cancelNew: ({ companyRefs }) => ({
        state: 'company.trainings',
        params: { companyId: companyRefs?.[0]?._id },
      }),
    },
    replace: () => ({
      async performActualSave(isNew) {
        if (!isNew) return trainingService.updateTrainingSession(screen.record)
        const created = await trainingService.createTrainingSession(screen.record)
        wasCreated = true
        return created
      },
    }),
  })
  const { record } = screen
  const content = specChoice(record, props.selectedTrainingSpecs)

  /** Whatever the user answers, and whatever becomes of it: the page of the stored session follows. */
  async function completeIfOver(session: TrainingSession): Promise<void> {
    const completed = await trainingService.handlePastDateSessionCreation(session)
    if (!completed) return
    Object.assign(record, completed, { completed: true })
    myalert('pop-success', await completionText(session._id!))
  }

  async function end(completed: TrainingSession): Promise<void> {
    Object.assign(record, completed, { completed: true })
    await showOthersChoices()
    choices.successful = completedFrom(record.result?.successfulEmployeeRefs, choices.attendees)
    Object.assign(state, { isBeingCompleted: false, justCompleted: true })
    keep()
    forgetParams('justSaved')
    window.scrollTo({ top: 0, behavior: 'smooth' })
  }

  const classification = useRead(
    () =>
      screen.beingEdited && {
        companyRefs: record.companyRefs,
        specRefs: record.specRefs,
        dueDate: record.dueDate,
      },
    ({ dueDate, ...session }) => trainingService.getEmployeeTrainingClassificationMap(session, dueDate),
  )

  const form: SessionForm = {
    screen,
    trainingSession: record,
    get company() {
      return props.company ?? noCompany
    },
    get companies() {
      return props.companies
    },
    get relatedJob() {
      const jobs = form.company
        .getJobsRelatedToConcept('TRAINING')
        .filter(({ jobAssignments }) => jobAssignments?.length)
      const isOwn = ({ jobAssignments }: Job) =>
        jobAssignments?.some(({ userRef }) => userRef?._id === page.user?._id)
      return jobs.find(isOwn) ?? jobs[0]
    },

    get isNew() {
      return screen.isNew
    },
    get beingEdited() {
      return screen.beingEdited
    },
    get isBeingCompleted() {
      return state.isBeingCompleted
    },
    get justCompleted() {
      return state.justCompleted
    },
    get trainingEndDateIsInPast() {
      return isEndDateInPast(record, clock.now())
    },
    get isOfFutureDate() {
      return isOnLaterDay(record.dueDate, clock.now())
    },

    get allTrainingSpecs() {
      return props.allTrainingSpecs
    },
    get selectableTrainingSpecs() {
      const { endDate = 0 } = record
      return props.allTrainingSpecs.filter(
        ({ obsoleteAfterDate }) => !obsoleteAfterDate || obsoleteAfterDate > endDate,
      )
    },
    get selectedTrainingSpecs() {
      return content.specs.value
    },
    chooseSpecs: (specs) => content.choose(specs),
    chooseAsIn: (session) => content.chooseAsIn(session, form.selectableTrainingSpecs),
    onSpecsChosen: content.onChosen,
    get minTrainingDurationInMinutesForAlert() {
      return Math.max(leastMinutes, ...content.specs.value.map((spec) => fixedMinutesOf(spec) ?? 0))
    },

    get selectedEmployees() {
      return choices.attendees
    },
    set selectedEmployees(employees) {
      choices.attendees = [...employees]
      choices.successful = choices.successful.filter(({ _id }) => employees.some((one) => one._id === _id))
    },
    get successfulEmployees() {
      return choices.successful
    },
    set successfulEmployees(employees) {
      choices.successful = [...employees]
    },
    get failedEmployees() {
      return without(choices.attendees, choices.successful)
    },
    employeeTrainingClassificationMap: classification,
    async chooseAttendees() {
      if (!screen.beingEdited) await screen.edit()
      await form.open('attendees')
    },
    async beginCompleteSession() {
      if (!screen.beingEdited) keep()
      choices.successful = []
      state.isBeingCompleted = true
      await (choices.attendees.length ? form.open('successfulAttendees') : form.chooseAttendees())
    },
    async completeSession() {
      await writeChoices()
      if (!choices.successful.length && !(await confirmAllFailed())) return
      await end(await screen.sendRecord(() => trainingService.completeTrainingSession(record)))
    },
    async completeAllSuccessful() {
      await end(await screen.sendRecord(() => trainingService.completePrematureTrainingSession(record)))
    },

    get trainers() {
      return choices.trainers
    },
    get assigneeRefs() {
      return choices.assigneeRefs
    },
    set assigneeRefs(references) {
      choices.assigneeRefs = [...references]
    },

    isOpen: (step) => openSteps.has(step),
    async open(step) {
      openSteps.add(step)
      await nextTick()
      const element = document.getElementById(stepId(step))
      // What is in the step may still be on its way, and the page too short to reach it.
      if (element) keepInView(element)
    },
    close: (step) => void openSteps.delete(step),
    registerStep: (step, isComplete) => void steps.set(step, isComplete),
    isComplete: async (step) => (await steps.get(step)?.()) ?? true,

    joinSave(writer) {
      writers.add(writer)
      return () => writers.delete(writer)
    },
    share<Value>(key: InjectionKey<Value>, create: () => Value): Value {
      if (!shared.has(key)) shared.set(key, scope.run(create))
      return shared.get(key) as Value
    },
    get steps() {
      return offered.flatMap((steps) => steps())
    },
    offerSteps: (steps) => void offered.push(steps),
  }

  form.joinSave({
    order: 10,
    write(session) {
      session.attendeeRefs = referencesTo(choices.attendees)
      session.result = {
        successfulEmployeeRefs: referencesTo(choices.successful),
        failedEmployeeRefs:
          session.completed || state.isBeingCompleted ? referencesTo(form.failedEmployees) : [],
      }
    },
  })
  keep()
  if (screen.isNew && content.specs.value.length) {
    content.specs.value = []
    content.choose(props.selectedTrainingSpecs)
  }
  /** People are chosen beside the record, whose own changes the page watches by itself. */
  const people = ({ attendees, successful, assigneeRefs }: typeof choices) =>
    [attendees, successful, screen.isNew ? [] : assigneeRefs]
      .map((list) => list.map(({ _id, name }) => `${_id} ${name}`).join())
      .join(';')
  useUnsavedWork(() => (screen.beingEdited || state.isBeingCompleted) && people(choices) !== people(kept))

  /** The answer to a report comes later. What is being edited stays as it is. */
  async function readAgain(): Promise<void> {
    clearCache()
    const now = await trainingService.retrieveTrainingSession(record._id)
    if (screen.beingEdited || state.isBeingCompleted) content.report(now.ministerySendState)
    else {
      Object.assign(record, now)
      keep()
    }
  }
  const timers = new Set<() => void>()
  const stopListening = events.on('ibysSendCompleted', (reads) => {
    reads.push(attempt(readAgain))
    timers.add(clock.after(later, () => void attempt(readAgain)))
  })
  onScopeDispose(() => {
    stopListening()
    for (const stop of timers) stop()
  })
  return form
}

/** The element that a step of the page is. */
export const stepId = (step: SessionStep): string => `training-${step}`

const referencesTo = (employees: readonly Employee[]): EntityReference[] =>
  createReferencesFromArray(
    employees.map(({ occupation, ...employee }) => ({ chooseWithListDescription: occupation, ...employee })),
    'EMPLOYEE',
  )
