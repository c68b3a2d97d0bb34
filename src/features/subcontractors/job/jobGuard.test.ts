/*
 * Runs `jobGuard` against mocked warnings and a hand-made page, and looks at both its answer and
 * what the user was told. The table goes through the target states; the tests after it cover
 * dates, failed reads and a job that has moved meanwhile. The last one checks
 * `hasAnyNotCompletedTraining` by itself.
 */
import { expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { clock } from '@/ui/clock'
import { subcontractorService } from '../documents/subcontractorService'
import { jobGuard } from './jobGuard'
import { hasAnyNotCompletedTraining } from './remoteTraining'
import type { SubcontractorJob, SubcontractorJobState } from './subcontractorJob'

// The warnings that merely tell something answer nothing. Those that ask have the answer that
// leads to a refusal: true for undefined documents, where it means "define them now", and false
// for the others. That is why a row with a warning can expect `mayMove` to be false.
vi.mock('../documents/subcontractorService', () => ({
  subcontractorService: {
    showMissingDocumentWarning: vi.fn(),
    showRejectedDocumentWarning: vi.fn(),
    showNotApprovedDocumentWarning: vi.fn(),
    showNotDefinedDocumentWarning: vi.fn(async () => true),
    showNotCompletedTrainingWarning: vi.fn(async () => false),
    showEmployeeMissingPhoneNumberWarning: vi.fn(async () => false),
    askApprovalBeforeChangingState: vi.fn(async () => false),
  },
}))
vi.mock('@/ui/dialogs/dialogs', () => ({ inform: vi.fn() }))

type DocumentState = 'APPROVED' | 'AWAITING_APPROVAL' | 'DENIED'
/**
 * One category with a document for each state given. `requiring()` therefore has a requirement but
 * no document, which counts as missing, while `{}` has no requirement at all.
 */
const requiring = (...states: DocumentState[]): SubcontractorJob => ({
  requiredDocumentCategories: [
    {
      requiredDocumentScope: 'PER_JOB',
      category: { _id: 'c', name: '' },
      documents: states.map((documentState) => ({ documentState })),
    },
  ],
})
const read = <Data>(data: Data, hasFailed = false) => ({ data, hasFailed, isLoading: false, reload: vi.fn() })

/**
 * By default `newest` is the job itself, so refreshing changes nothing. Otherwise `refresh` copies
 * it into the same object that the guard holds.
 */
function guarded(job: SubcontractorJob, { newest = job, completed = true, hasFailed = false } = {}) {
  // With the module and the role granted, the checks of phone numbers and of completing are
  // reached; without them those moves would pass unasked.
  page.user = { isModuleEnabled: () => true, hasRole: () => true } as never
  const screen = { edit: vi.fn() }
  const changeDates = vi.fn()
  const mayMove = jobGuard(
    {
      job,
      screen,
      show: vi.fn(),
      refresh: async () => Object.assign(job, newest),
      selectedEmployees: read([]) as never,
    },
    { training: read([{ completed }], hasFailed) as never, changeDates },
  )
  return { mayMove, screen, changeDates }
}

const day = 86_400_000
const tomorrow = clock.now() + day
test.each<[SubcontractorJobState, SubcontractorJob, keyof typeof subcontractorService | undefined, object?]>([
  ['AWAITING_FOR_INITIAL_INPUT', {}, 'showNotDefinedDocumentWarning'],
  ['AWAITING_FOR_INITIAL_INPUT', requiring(), undefined],
  ['AWAITING_APPROVAL', requiring(), 'showMissingDocumentWarning'],
  ['AWAITING_APPROVAL', requiring('DENIED'), 'showRejectedDocumentWarning'],
  ['AWAITING_APPROVAL', requiring('AWAITING_APPROVAL'), undefined],
  ['APPROVED', requiring(), 'showMissingDocumentWarning'],
  ['APPROVED', requiring('APPROVED', 'AWAITING_APPROVAL'), 'showNotApprovedDocumentWarning'],
  ['APPROVED', requiring('APPROVED'), 'showNotCompletedTrainingWarning', { completed: false }],
  ['APPROVED', requiring('APPROVED'), undefined],
  ['IN_PROGRESS', { dueDate: tomorrow }, 'showEmployeeMissingPhoneNumberWarning'],
  ['COMPLETED', {}, 'askApprovalBeforeChangingState'],
  ['SUSPENDED', requiring(), undefined],
])('before a job becomes %s, with %j the user is told %s', async (target, job, told, options) => {
  // The mocks are shared by the rows, so calls of an earlier row would be counted here. Clearing
  // forgets the calls but keeps the answers given above.
  vi.clearAllMocks()
  expect(await guarded(job, options).mayMove(target)).toBe(!told)
  // Goes through the whole service, so a second warning besides the expected one fails the row
  // too.
  const called = Object.entries(subcontractorService).filter(([, one]) => vi.mocked(one).mock?.calls.length)
  expect(called.map(([name]) => name)).toEqual(told ? [told] : [])
})

test('a job that should be over gets new dates before it starts; one that ends today starts', async () => {
  const late = guarded({ dueDate: clock.now() - day })
  expect(await late.mayMove('IN_PROGRESS')).toBe(false)
  expect(late.changeDates).toHaveBeenCalled()
  // Midnight at the start of today lies before now but on the same day, so the job isn't late yet.
  const today = guarded({ dueDate: new Date(clock.now()).setHours(0, 0, 0, 0) })
  await today.mayMove('IN_PROGRESS')
  expect(today.changeDates).not.toHaveBeenCalled()
})

test('nothing is approved on what could not be read, or that others have moved on', async () => {
  // `reload` is a bare mock and `hasFailed` stays true, so the guard has tried again in vain and
  // refuses.
  expect(await guarded(requiring('APPROVED'), { hasFailed: true }).mayMove('APPROVED')).toBe(false)
  // The page believes the job is awaiting approval, but refreshing brings `REJECTED`. The
  // documents are approved in both copies, so the changed state is what stops the move.
  const newest: SubcontractorJob = { ...requiring('APPROVED'), jobState: 'REJECTED' }
  const moved = guarded({ ...requiring('APPROVED'), jobState: 'AWAITING_APPROVAL' }, { newest })
  expect(await moved.mayMove('APPROVED')).toBe(false)
})

test('trainings count only where the tenant has them', () => {
  const having = (isEnabled: boolean) => ({ isModuleEnabled: () => isEnabled })
  // `completed: 0` counts as not completed, but an entry without the field doesn't, as the next
  // line shows.
  expect(hasAnyNotCompletedTraining([{ completed: true }, { completed: 0 }], having(true))).toBe(true)
  expect(hasAnyNotCompletedTraining([{ completed: true }, {}], having(true))).toBe(false)
  expect(hasAnyNotCompletedTraining([{ completed: false }], having(false))).toBe(false)
})
