/*
 * Mounts a bare page around useSessionForm and drives the form as the page's sections would,
 * against a test server that by default echoes what it is sent. The tests follow the choices kept
 * beside the record, people and trainings, through editing, cancelling, saving and completing.
 * Several let the server hold a newer session than the page, to check that nobody is judged
 * without having been seen. All of them share the variables form and server, so open has to be
 * awaited before the form is used.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { type Company, instrumentCompany } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import type { Employee } from '@/features/employees'
import { registerRecordModule } from '@/framework/records/recordModules'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { confirm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { toasts } from '@/ui/messages/myalert'
import trainingModule from './module'
import type { SessionForm } from './sessionForm'
import { completedFrom } from './sessionReads'
import type { TrainingSession } from './trainingSession'
import { useSessionForm } from './useSessionForm'

// Vitest lifts this above the imports, so the form gets these mocks too. Without a result of its
// own a mock returns undefined, which counts as not confirmed.
vi.mock('@/ui/dialogs/dialogs', () => ({
  ask: vi.fn(),
  confirm: vi.fn(),
  inform: vi.fn(),
  openForm: vi.fn(),
  openDialogs: [],
}))
vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

/**
 * The name is the id in capitals: person('ada') has the id "ada" and the name "ADA".
 */
const person = (_id: string) => ({ _id, name: _id.toUpperCase(), type: 'EMPLOYEE' })
/**
 * It has a category, so sendStateFor gives NOT_SENT for it, and it may be given remotely. The
 * forklift training below has neither.
 */
const basic = {
  _id: 'TDK',
  name: 'Basic',
  defaultTrainingCategories: [{ _id: 'TDK.1' }],
  remoteApplicable: true,
}
const forklift = {
  _id: 'fork',
  name: 'Forklift',
  minDurationInMinutesCalculator: { fixedValueInMinutes: 240 },
}
const [ada, can, eda] = ['ada', 'can', 'eda'].map(person) as [
  ReturnType<typeof person>,
  ReturnType<typeof person>,
  ReturnType<typeof person>,
]

const server = testServer()
/**
 * The path has to match exactly; an empty list shows that no such request was sent.
 */
const sent = (method: string, path: string) =>
  server.seen.filter((seen) => seen.method === method && seen.path === path)
/**
 * A function, so each call gives a fresh record: the form changes one while the test compares with
 * another. The 60 minutes of the training equal the 3_600_000 milliseconds of the session.
 */
const stored = (): TrainingSession => ({
  _id: 's1',
  specRefs: [{ _id: 'TDK', name: 'Basic', type: 'TRAINING_SPEC' }],
  specDurations: { TDK: { duration: 60, categoryDurations: [] } },
  attendeeRefs: [ada, can, eda],
  result: { successfulEmployeeRefs: [ada], failedEmployeeRefs: [can, eda] },
  assigneeRefs: [{ _id: 't1', name: 'Trainer' }],
  durationInMilliseconds: 3_600_000,
  dueDate: 1000,
  endDate: 2000,
  ministerySendState: 'STEP1_SUCCESSFUL',
  completed: true,
})

let form: SessionForm
async function open(
  training: TrainingSession,
  company: Company = instrumentCompany({ _id: 'c1' }),
): Promise<void> {
  // The form needs a component's setup, since it registers its cleanup with the surrounding scope.
  const Page = defineComponent({
    setup() {
      form = useSessionForm({
        training,
        company,
        companies: [],
        allTrainingSpecs: [basic, forklift],
        selectedTrainingSpecs: completedFrom(training.specRefs, [basic, forklift]),
        // One of the three could not be read.
        attendingEmployees: completedFrom(training.attendeeRefs, [ada, eda]),
        successfulEmployees: completedFrom(training.result?.successfulEmployeeRefs, [ada]),
      })
      return () => h('p')
    },
  })
  mount(Page)
  await flushPromises()
  // Forgets what was requested while opening, so the counts in a test begin at zero.
  server.seen.length = 0
}

// Unmounting ends the form's scope. A form left over from an earlier test would still listen to
// ibysSendCompleted and send reads of its own.
enableAutoUnmount(afterEach)
registerRecordModule(trainingModule, { address: 'training', listTitle: '', states: {} })
beforeEach(() => {
  const permissionsMap = { UI_GENERAL_MODIFY: true, TRAINING_MODIFY_CREATEDBY_ALL: true }
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me', permissionsMap } })
  // A save thus returns just what was sent. Tests that need a colleague's version or a failure
  // replace this answer.
  server.answer = ({ body }) => ({ body })
  toasts.length = 0
})

test('cancelling puts back trainings, minutes, attendees, results and trainers', async () => {
  await open(stored())
  const { trainingSession: record } = form
  await form.screen.edit()
  form.chooseSpecs([forklift])
  // Just one who had failed remains, so ada has to leave the successful ones along with the
  // attendees.
  form.selectedEmployees = [can]
  form.trainers[0]!.user = person('t2')
  // Forklift has no categories, so there is nothing to report, and the minutes of the training
  // that was taken off are gone.
  expect([form.successfulEmployees, record.specDurations, record.ministerySendState]).toEqual([
    [],
    {},
    'NOT_APPLICABLE',
  ])

  await form.screen.cancel()
  // The empty remoteTrainingInfo is the one difference from the stored record: the form adds it
  // when it prepares a record.
  expect(record).toEqual({ ...stored(), remoteTrainingInfo: {} })
  expect(form.selectedTrainingSpecs).toEqual([basic])
  // The employee "can" was not among those read on opening and still counts as an attendee, by the
  // reference in the session.
  expect(form.selectedEmployees).toEqual([ada, can, eda])
  expect(form.successfulEmployees).toEqual([ada])
  expect(form.trainers).toEqual([{ class: '.UserTrainer', user: { _id: 't1', name: 'Trainer' } }])
  expect(form.assigneeRefs).toEqual([{ _id: 't1', name: 'Trainer' }])
})

test('leaving asks also when only people were changed', async () => {
  await open(stored())
  await form.screen.edit()
  expect(hasUnsavedWork()).toBe(false)
  // Attendees sit beside the record until a save, so comparing records alone would miss this
  // change.
  form.selectedEmployees = [ada]
  expect(hasUnsavedWork()).toBe(true)
  await form.screen.save()
  // A save makes the present people the new starting point; the next edit is compared with these.
  expect(hasUnsavedWork()).toBe(false)
  await form.screen.edit()
  form.trainers[0]!.user = person('t2')
  expect(hasUnsavedWork()).toBe(true)
  await form.screen.cancel()
  expect(hasUnsavedWork()).toBe(false)
})

test('sections write in their order before the session is sent, and one that refuses keeps it back', async () => {
  await open(stored())
  await form.screen.edit()
  const written: string[] = []
  // Joined first but with the highest order, to show that the order decides and not the time of
  // joining.
  form.joinSave({ order: 30, write: () => written.push('late') })
  form.joinSave({
    order: 20,
    async write(session) {
      await flushPromises()
      // The form's own writer has order 10, so the attendees are in the session before this one
      // runs at 20.
      written.push(`early, after ${session.attendeeRefs?.length} attendees`)
    },
  })
  // Stands between the other two: the early one has written by then, while the late one and the
  // request must not follow.
  const leave = form.joinSave({ order: 25, write: () => Promise.reject(new Error('No trainer')) })
  await expect(form.screen.save()).rejects.toThrow('No trainer')
  expect(sent('PUT', 'tulan/training')).toEqual([])

  // The refusing writer has to leave before the second save. The list is emptied because the
  // failed save had already added its early entry.
  leave()
  written.length = 0
  await form.screen.save()
  expect(written).toEqual(['early, after 3 attendees', 'late'])
  expect(sent('PUT', 'tulan/training')[0]!.body).toMatchObject({
    attendeeRefs: [ada, can, eda],
    result: { successfulEmployeeRefs: [ada], failedEmployeeRefs: [can, eda] },
  })
})

test('a new session is not tied to the company that it was begun for', async () => {
  const companyRef = { _id: 'c1', name: 'One' }
  // A session without an id is new, and only then is companyRef dropped. The list of companies
  // stays as the user's first choice.
  await open({ companyRef, companyRefs: [companyRef] })
  expect(form.trainingSession.companyRef).toBeUndefined()
  expect(form.trainingSession.companyRefs).toEqual([companyRef])
})

test('a session that is given to another company moves there, without the people of the first', async () => {
  const [one, two] = ['One', 'Two'].map((name) =>
    instrumentCompany({ _id: name, name, address: { addressText: 'Street 1' } }),
  )
  vi.spyOn(companyService, 'getCompany').mockResolvedValue(two!)
  const companyRefs = [{ _id: 'One', name: 'One' }]
  await open({ companyRefs, trainingLocation: 'One Street 1' }, one)
  form.selectedEmployees = [{ ...ada, companyRef: one }, { ...can, companyRef: two }, eda] as Employee[]
  // Adding a company removes nobody. The next call takes the first one away, and ada, who works
  // there, goes with it.
  form.chooseCompanies([...companyRefs, { _id: 'Two', name: 'Two' }])
  form.chooseCompanies([{ _id: 'Two', name: 'Two' }])
  // Nobody knows where the last one works.
  expect(form.selectedEmployees.map(({ _id }) => _id)).toEqual(['can', 'eda'])
  // "One Street 1" was still the first company's own address, so it follows the move. "Hall" is
  // typed by hand and stays when the session moves back.
  await vi.waitFor(() => expect(form.trainingSession.trainingLocation).toBe('Two Street 1'))
  form.trainingSession.trainingLocation = 'Hall'
  form.chooseCompanies(companyRefs)
  await flushPromises()
  expect([form.company.name, form.trainingSession.trainingLocation]).toEqual(['One', 'Hall'])
})

test.each([
  ['taken off', [ada, eda]],
  ['added to', [ada, can, eda, person('ida')]],
])('somebody whom a colleague has %s the attendees is not judged unseen', async (_how, attendeeRefs) => {
  await open({ ...stored(), completed: false, result: undefined })
  await form.beginCompleteSession()
  form.successfulEmployees = [ada, can]
  // What the server holds by now, while the page still shows three attendees and the judgement of
  // two of them.
  const newest = { ...stored(), completed: false, result: undefined, attendeeRefs }
  server.answer = ({ method, path, body }) => {
    // No employee can be read, so the attendees have to be shown by their references alone.
    if (path === 'tulan/employee/query') return { body: { list: [] } }
    return { body: method === 'GET' ? newest : body }
  }
  // The results no longer cover the same people as the attendees. Nothing is posted, and the form
  // takes over the newer list so that the user can see it.
  await expect(form.completeSession()).rejects.toThrow('not valid')
  expect(sent('POST', 'tulan/training/complete')).toEqual([])
  expect(form.selectedEmployees).toEqual(attendeeRefs)

  await form.completeSession()
  // With "can" taken off, ada passes and eda fails. With ida added, ada and can pass while eda and
  // ida fail.
  const passed = [ada, can].filter((one) => attendeeRefs.includes(one))
  expect(sent('POST', 'tulan/training/complete')[0]!.body).toMatchObject({
    result: {
      successfulEmployeeRefs: passed,
      failedEmployeeRefs: attendeeRefs.filter((one) => !passed.includes(one)),
    },
  })
})

test('who was added by a colleague does not pass with all others unseen', async () => {
  await open({ ...stored(), completed: false, result: undefined })
  const attendeeRefs = [ada, can, eda, person('ida')]
  server.answer = ({ method, path, body }) => {
    if (path === 'tulan/employee/query') return { body: { list: [] } }
    return {
      body: method === 'GET' ? { ...stored(), completed: false, result: undefined, attendeeRefs } : body,
    }
  }
  // Passing everybody was meant for the three on the page. The fourth stops the first attempt,
  // which shows the new list; the second attempt then passes all four.
  await expect(form.completeAllSuccessful()).rejects.toThrow('not valid')
  expect(form.selectedEmployees).toEqual(attendeeRefs)
  await form.completeAllSuccessful()
  expect(sent('POST', 'tulan/training/complete')).toMatchObject([
    { body: { result: { successfulEmployeeRefs: attendeeRefs } } },
  ])
})

test('a reported session has to be reported again only when it teaches something else', async () => {
  await open(stored())
  await form.screen.edit()
  const { trainingSession: record } = form
  form.chooseSpecs([basic, forklift])
  expect(record.ministerySendState).toBe('NOT_SENT')
  expect(record.specRefs?.map(({ type }) => type)).toEqual(['TRAINING_SPEC', 'TRAINING_SPEC'])
  expect(toasts).toHaveLength(1)
  // These are the trainings it was reported with, so the earlier state comes back.
  form.chooseSpecs([basic])
  expect(record.ministerySendState).toBe('STEP1_SUCCESSFUL')
})

test('a remote session refuses a training that needs people in one place, but keeps the one it had', async () => {
  // Forklift is not marked as possible remotely, but the stored session has it, so it stays.
  // Ladders would be new and is refused.
  await open({ ...stored(), specRefs: [{ _id: 'fork' }], remoteTrainingInfo: { remoteTraining: true } })
  await form.screen.edit()
  form.chooseSpecs([forklift, { _id: 'ladder', name: 'Ladders' }, basic])
  expect(form.selectedTrainingSpecs.map(({ _id }) => _id)).toEqual(['fork', 'TDK'])
})

test('the ministry’s answer is read at once and ten seconds after a report, and replaces nothing that is being typed', async () => {
  vi.useFakeTimers()
  await open({ ...stored(), trainingLocation: 'Hall' })
  await form.screen.edit()
  form.trainingSession.trainingLocation = 'Canteen'
  server.answer = () => ({
    body: { ...stored(), trainingLocation: 'Hall', ministerySendState: 'STEP2_ERROR' },
  })
  // The array collects the reads that listeners start; the form adds its own to it.
  events.emit('ibysSendCompleted', [])
  // One read comes at once and the other after 10_000 milliseconds: 9_900 is too early for it, and
  // 200 more make 10_100.
  await vi.advanceTimersByTimeAsync(9_900)
  expect(sent('GET', 'tulan/training/s1')).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(200)
  expect(sent('GET', 'tulan/training/s1')).toHaveLength(2)
  vi.useRealTimers()
  expect(form.trainingSession).toMatchObject({
    trainingLocation: 'Canteen',
    ministerySendState: 'STEP2_ERROR',
  })
  // Cancelling brings back the stored place but not the old state, because the ministry's answer
  // is no edit of the user's.
  await form.screen.cancel()
  expect(form.trainingSession).toMatchObject({ trainingLocation: 'Hall', ministerySendState: 'STEP2_ERROR' })
})

test('completing asks when nobody has passed, and keeps the choice when it fails', async () => {
  await open({ ...stored(), completed: false, result: undefined })
  await form.beginCompleteSession()
  vi.mocked(confirm).mockResolvedValue(false)
  // Nobody is marked as successful, so the form asks. The refusal ends the call without an error
  // and without a request.
  await form.completeSession()
  expect(sent('POST', 'tulan/training/complete')).toEqual([])

  form.successfulEmployees = [eda]
  server.answer = () => ({ status: 500 })
  await expect(form.completeSession()).rejects.toMatchObject({ status: 500 })
  // The stage and the choice outlast the failure, so the user can send again without choosing
  // anew.
  expect([form.isBeingCompleted, form.successfulEmployees]).toEqual([true, [eda]])

  server.answer = ({ body }) => ({ body })
  await form.completeSession()
  // The failed attempt was posted too, so the last request is the one to look at.
  expect(sent('POST', 'tulan/training/complete').at(-1)!.body).toMatchObject({
    result: { successfulEmployeeRefs: [eda], failedEmployeeRefs: [ada, can] },
  })
  expect([form.isBeingCompleted, form.justCompleted, form.trainingSession.completed]).toEqual([
    false,
    true,
    true,
  ])
})
