/*
 * Builds the one object through which the sections of a training session's page read and change
 * it. The record is edited and stored by the entity screen; people and trainings are chosen beside
 * it, and writeChoices puts attendees and results into the record before a save. After a save, a
 * cancel or a completion the choices are compared with the record again, since colleagues may have
 * changed it. The variable kept holds the choices to which a cancel returns, so keep has to run at
 * each new starting point. Both ways of completing end in complete.
 */
import { computed, onScopeDispose, reactive, shallowReactive } from 'vue'
import type { Company, CompanyRecord } from '@/core/companies/company'
import type { Job } from '@/core/companies/job'
import { clearCache } from '@/core/http/myrest'
import { useRead } from '@/core/read/useRead'
import { fillIn } from '@/core/records/fillIn'
import { createReferencesFromArray } from '@/core/records/references'
import type { EntityReference } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import {
  attempt,
  events,
  myalert,
  page,
  type RecordScreenProps,
  t,
  useEntityDetail,
} from '@/framework/recordScreen'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { useFirstCompany } from '@/framework/records/useFirstCompany'
import { forgetParams } from '@/framework/router/router'
import { clock } from '@/ui/clock'
import { confirm } from '@/ui/dialogs/dialogs'
import { getTrainersAsAssigneeRefs, trainersOf } from '../trainers/trainers'
import trainingModule from './module'
import { completionText } from './sessionCertificates'
import type { SessionForm, SessionWriter } from './sessionForm'
import { completedFrom, employeesOf } from './sessionReads'
import { sessionSteps } from './sessionSteps'
import { hasSameIds, specChoice, without } from './specChoice'
import {
  fixedMinutesOf,
  isEndDateInPast,
  isOnLaterDay,
  locationAt,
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

/**
 * The floor for minTrainingDurationInMinutesForAlert when no chosen training asks for more.
 */
const leastMinutes = 10

const confirmAllFailed = () =>
  confirm({
    title: t('BOOTBOX.TRAINING_SESSION.SUCCESSFUL_EMPLOYEE_WARNING'),
    message: t('BOOTBOX.TRAINING_SESSION.SUCCESSFUL_EMPLOYEE_MESSAGE'),
    confirmLabel: t('BOOTBOX.ACTIONS.ALL_IS_UNSUCCESSFUL'),
    confirmStyle: 'danger',
    cancelLabel: t('BOOTBOX.ACTIONS.FIX'),
    cancelStyle: 'success',
  })

/**
 * The occupation becomes the description in lists. The spread comes after it, so a description
 * that the employee already carries wins.
 */
const referencesTo = (employees: readonly Employee[]): EntityReference[] =>
  createReferencesFromArray(
    employees.map(({ occupation, ...employee }) => ({ chooseWithListDescription: occupation, ...employee })),
    'EMPLOYEE',
  )

/** The ministry takes a while to look at what it was sent. */
const later = 10_000

/**
 * Reads at once after a report and again after the delay. It has to be called within a scope,
 * whose end stops the listener and the timers that are still waiting.
 */
function afterReports(read: () => Promise<void>): void {
  const timers = new Set<() => void>()
  const stopListening = events.on('ibysSendCompleted', (reads) => {
    reads.push(attempt(read))
    timers.add(clock.after(later, () => void attempt(read)))
  })
  onScopeDispose(() => {
    for (const stop of [stopListening, ...timers]) stop()
  })
}

/** Gives a training session's page its one form, in which the sections of the page meet. */
export function useSessionForm(props: SessionPageProps): SessionForm {
  /** The people are chosen beside the record, and written into it when it is saved. */
  const people = reactive({
    attendees: [...props.attendingEmployees],
    successful: [...props.successfulEmployees],
    trainers: trainersOf(props.training),
  })
  const assigneeRefs = computed(() => getTrainersAsAssigneeRefs(people.trainers))
  const state = shallowReactive({ isBeingCompleted: false, justCompleted: false })
  const steps = sessionSteps()

  // Writers run by ascending order, so a section that needs the attendees in the session has to
  // join with more than 10.
  const writers = new Set<SessionWriter>([{ order: 10, write: writeAttendees }])
  // The failed ones are derived: of ada, can and eda with ada successful, can and eda have failed.
  // They are written just for a session that is completed or being completed, since in an open one
  // nobody has failed yet.
  function writeAttendees(session: TrainingSession): void {
    session.attendeeRefs = referencesTo(people.attendees)
    session.result = {
      successfulEmployeeRefs: referencesTo(people.successful),
      failedEmployeeRefs:
        session.completed || state.isBeingCompleted ? referencesTo(form.failedEmployees) : [],
    }
  }
  async function writeChoices(): Promise<void> {
    // Each writer is awaited before the next, and one that rejects stops the rest and the save.
    // Sorting makes a copy, so the set keeps its own order.
    for (const { write } of [...writers].toSorted((one, other) => one.order - other.order))
      await write(record)
  }
  /** The saved session may have other choices than this form, from colleagues. */
  async function showOthersChoices(): Promise<void> {
    // A list is replaced only when its ids differ from the record's; otherwise the fuller objects
    // on the page stay.
    const { attendeeRefs, result, specRefs } = record
    let passed = result?.successfulEmployeeRefs
    if (!hasSameIds(attendeeRefs, people.attendees)) {
      people.attendees = await employeesOf(attendeeRefs)
      // Who no longer attends can't have passed: with ada and can passed and can taken off, ada
      // remains.
      passed = passed?.filter(({ _id }) => attendeeRefs?.some((one) => one._id === _id))
    }
    if (!hasSameIds(passed, people.successful)) people.successful = completedFrom(passed, people.attendees)
    if (!hasSameIds(specRefs, content.specs.value))
      content.specs.value = completedFrom(specRefs, props.allTrainingSpecs)
    if (!hasSameIds(record.assigneeRefs, assigneeRefs.value)) people.trainers = trainersOf(record)
  }
  /** A save that fails may have taken over what others have chosen: the user sees it before the next one. */
  async function withOthersChoices<Result>(save: () => Promise<Result>): Promise<Result> {
    // Compared by identity: another object after the failure means that the attempt brought in a
    // newer stored session. If it is the same, the user's choices are left alone.
    const { stored } = screen
    try {
      return await save()
    } catch (failure) {
      if (screen.stored !== stored) await showOthersChoices()
      throw failure
    }
  }

  /** As they were before the user began. */
  let kept: typeof people
  function keep(): void {
    // A copy, so later changes to the people don't reach what a cancel puts back.
    kept = copyOf(people)
    content.keep()
  }

  // Tells postSave that this save created the session, so an ordinary update never offers to
  // complete it.
  let wasCreated = false
  const screen: EntityDetail<TrainingSession> = useEntityDetail<TrainingSession>({
    module: trainingModule,
    props,
    record: () => props.training,
    needsConnection: true,
    rights: {
      modifyOthers: 'TRAINING_MODIFY_CREATEDBY_ALL',
      deleteOthers: 'TRAINING_DELETE_CREATEDBY_ALL',
    },
    prepare(record) {
      // Sections can read and set the fields of remoteTrainingInfo without checking that it
      // exists.
      record.remoteTrainingInfo ??= {}
      // The server keeps it in line with the companies, which the user may still change.
      if (!record._id) delete record.companyRef
    },
    preEdit() {
      keep()
      steps.openFirst()
    },
    preSave: writeChoices,
    async postSave(saved) {
      // The choices follow the stored session before they are kept. The other way round, a
      // colleague's changes would look like unsaved work of this user.
      await showOthersChoices()
      keep()
      // Moving the end into the future ends the completion. If it goes on and nobody is marked as
      // successful, the choosing starts again.
      state.isBeingCompleted &&= form.trainingEndDateIsInPast
      if (state.isBeingCompleted && !people.successful.length) await form.beginCompleteSession()
      if (wasCreated) await attempt(() => completeIfOver(saved))
      wasCreated = false
    },
    async postCancel() {
      // Another copy, so that kept stays untouched if the user edits again after this.
      Object.assign(people, copyOf(kept))
      content.putBack()
      state.isBeingCompleted = false
      // Comes last, so that a record changed by others in the meantime wins over the kept choices.
      await showOthersChoices()
    },
    after: {
      // The mark leads to the stage "created". A session that was completed straight after its
      // creation does not get it.
      create: ({ _id, completed }) => ({
        state: 'training',
        params: { trainingId: _id, justSaved: completed ? undefined : 'true' },
      }),
      cancelNew: ({ companyRefs }) => ({
        state: 'company.trainings',
        params: { companyId: companyRefs?.[0]?._id },
      }),
    },
    replace: ({ save }) => ({
      save: () => withOthersChoices(save),
      async performActualSave(isNew) {
        if (!isNew) return trainingService.updateTrainingSession(record)
        const created = await trainingService.createTrainingSession(record)
        // Set after the server has accepted the session; a creation that fails leaves it false.
        wasCreated = true
        return created
      },
    }),
  })
  const { record } = screen
  // A new session starts empty here. Its preselected trainings are chosen at the end of the setup,
  // so that they go through choose like a user's choice.
  const content = specChoice(record, screen.isNew ? [] : props.selectedTrainingSpecs)

  /** All who are seen pass. */
  let passesAll = false
  // Each result makes a training log and a certificate.
  screen.refuseWhile(() => {
    // The people judged have to be exactly the attendees about to be sent: judgements on three are
    // refused when the record has four. When all pass, the judged are those on the page, because
    // the results are made later from the record's attendees.
    const { successfulEmployeeRefs = [], failedEmployeeRefs = [] } = record.result ?? {}
    const judged = passesAll ? people.attendees : [...successfulEmployeeRefs, ...failedEmployeeRefs]
    const isJudged = hasSameIds(record.attendeeRefs, judged)
    const isJudgement = passesAll || record.completed || form.stage === 'completing'
    return isJudgement && !isJudged && t('TRAINING_SESSION.OTHER_ATTENDEES')
  })

  const company = useFirstCompany(
    screen,
    () => props.company,
    (now, before) => {
      // The old company's address is passed along, so a place that still equals it is replaced and
      // one typed by hand is kept. A session held elsewhere is left alone.
      if (!record.offsite)
        fillIn(record, { trainingLocation: locationAt(now) }, { trainingLocation: locationAt(before) })
    },
  )

  /** Whatever the user answers, and whatever becomes of it: the page of the stored session follows. */
  async function completeIfOver(session: TrainingSession): Promise<void> {
    const completed = await trainingService.handlePastDateSessionCreation(session)
    if (!completed) return
    // The flag is set here as well, whatever the answer holds in that field.
    Object.assign(record, completed, { completed: true })
    myalert('pop-success', await completionText(session._id!))
  }

  async function complete(send: (session: TrainingSession) => Promise<TrainingSession>): Promise<void> {
    // A failure leaves the function here, before any state changes, so the stage and the choices
    // remain for another try.
    const completed = await withOthersChoices(() => screen.sendRecord(() => send(record)))
    Object.assign(record, completed, { completed: true })
    await showOthersChoices()
    Object.assign(state, { isBeingCompleted: false, justCompleted: true })
    keep()
    // Otherwise the address would go on marking the session as just saved.
    forgetParams('justSaved')
    window.scrollTo({ top: 0, behavior: 'smooth' })
  }

  // The answer depends on companies, trainings and start, so these make up the request. Outside
  // editing the source is false and asks for nothing.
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
    steps,
    get company() {
      return company.value
    },
    get companies() {
      return props.companies
    },
    chooseCompanies(companies) {
      // Has to be worked out before the record gets its new companies. Attendees of a company that
      // was left go, while those without a known company stay. The setter then takes the leavers
      // out of the successful ones too.
      const left = without(record.companyRefs ?? [], companies)
      record.companyRefs = [...companies]
      form.selectedEmployees = people.attendees.filter(
        ({ companyRef }) => !left.some(({ _id }) => _id === companyRef?._id),
      )
    },
    get relatedJob() {
      const jobs = form.company
        .getJobsRelatedToConcept('TRAINING')
        .filter(({ jobAssignments }) => jobAssignments?.length)
      const isOwn = ({ jobAssignments }: Job) =>
        jobAssignments?.some(({ userRef }) => userRef?._id === page.user?._id)
      // The user's own job comes first, then the first one that has assignments; without any it is
      // undefined.
      return jobs.find(isOwn) ?? jobs[0]
    },

    get isNew() {
      return screen.isNew
    },
    get beingEdited() {
      return screen.beingEdited
    },
    get stage() {
      // Editing comes before completing, so an edit in the middle of a completion shows as
      // "edited" and can return to "completing" afterwards.
      if (!screen.isViewed) return 'edited'
      if (state.isBeingCompleted) return 'completing'
      return screen.justSaved && !state.justCompleted ? 'created' : 'viewed'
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
      const { endDate } = record
      // A training has to be given beyond the end of the session; ending at the same moment is not
      // enough. Without an end, any later date than 0 will do.
      return props.allTrainingSpecs.filter(
        ({ obsoleteAfterDate }) => !obsoleteAfterDate || obsoleteAfterDate > (endDate ?? 0),
      )
    },
    get selectedTrainingSpecs() {
      return content.specs.value
    },
    chooseSpecs: (specs) => content.choose(specs),
    chooseAsIn: (session) => content.chooseAsIn(session, form.selectableTrainingSpecs),
    onSpecsChosen: content.onChosen,
    get minTrainingDurationInMinutesForAlert() {
      // With Basic, which has no minimum, and Forklift with 240 the result is 240; with nothing
      // chosen it is 10.
      return Math.max(leastMinutes, ...content.specs.value.map((spec) => fixedMinutesOf(spec) ?? 0))
    },

    get trainers() {
      return people.trainers
    },
    get assigneeRefs() {
      return assigneeRefs.value
    },

    get selectedEmployees() {
      return people.attendees
    },
    set selectedEmployees(employees) {
      people.attendees = [...employees]
      // Keeps the successful ones among the attendees, on which the derived list of failed ones
      // relies.
      people.successful = people.successful.filter(({ _id }) => employees.some((one) => one._id === _id))
    },
    employeeTrainingClassificationMap: classification,
    async chooseAttendees() {
      // Editing has to begin first, because its start opens the first step and would replace this
      // one.
      if (!screen.beingEdited) await screen.edit()
      await steps.open('attendees')
    },

    get successfulEmployees() {
      return people.successful
    },
    set successfulEmployees(employees) {
      people.successful = [...employees]
    },
    get failedEmployees() {
      return without(people.attendees, people.successful)
    },
    get isBeingCompleted() {
      return state.isBeingCompleted
    },
    get justCompleted() {
      return state.justCompleted
    },
    async beginCompleteSession() {
      // During an edit the starting point is that of the edit, and a cancel still has to reach it.
      if (!screen.beingEdited) keep()
      people.successful = []
      state.isBeingCompleted = true
      // Without attendees there is nobody to judge, so they are chosen first.
      await (people.attendees.length ? steps.open('successfulAttendees') : form.chooseAttendees())
    },
    async completeSession() {
      // The results have to be in the record before the check and the sending look at it. The
      // question follows only when nobody has passed.
      await writeChoices()
      if (people.successful.length || (await confirmAllFailed()))
        await complete(trainingService.completeTrainingSession)
    },
    async completeAllSuccessful() {
      // Read by the refusal above while the session is sent. It is reset on failure too, or a
      // later save would be checked as if everybody passed.
      passesAll = true
      await complete(trainingService.completePrematureTrainingSession).finally(() => (passesAll = false))
    },

    joinSave(writer) {
      writers.add(writer)
      // The returned function takes the writer out again; a section that has left no longer takes
      // part in saves.
      return () => writers.delete(writer)
    },
    nextSteps: shallowReactive([]),
  }

  // Until this call kept has no value, and both a cancel and the comparison for unsaved work need
  // one.
  keep()
  if (screen.isNew) {
    steps.openFirst()
    if (props.selectedTrainingSpecs.length) content.choose(props.selectedTrainingSpecs)
  }

  const isChanging = () => screen.beingEdited || state.isBeingCompleted
  /** The page watches the record's own changes by itself. */
  const namesOf = ({ attendees, successful, trainers }: typeof people) =>
    JSON.stringify(
      [attendees, successful, screen.isNew ? [] : getTrainersAsAssigneeRefs(trainers)].map((list) =>
        list.map(({ _id, name }) => [_id, name]),
      ),
    )
  // Ids and names are compared as text, so copies of the same people with other details don't
  // count as a change. A completion in progress is watched like an edit.
  useUnsavedWork(() => isChanging() && namesOf(people) !== namesOf(kept))

  /** What is being edited stays as it is. */
  afterReports(async () => {
    // A cached session would hide what the ministry has answered since.
    clearCache()
    const now = await trainingService.retrieveTrainingSession(record._id)
    // Just the state is taken over here: a whole assignment would overwrite what the user is
    // typing.
    if (isChanging()) return content.report(now.ministerySendState)
    Object.assign(record, now)
    keep()
  })
  return form
}
