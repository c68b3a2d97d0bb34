/*
 * Checks what the service sends for each kind of intent, and when it sends nothing. The request
 * function is replaced by a mock with a fixed answer, so the tests look at the arguments that
 * reach it. The contexts are variations of one live session.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AbstractLmsCourseItem, LmsCourse, LmsEnrollment, LmsQuizItem } from '../course/lmsItemModel'
import {
  lmsEnrollmentRuntimeService,
  type LmsRuntimeContext,
  type LmsRuntimeIntent,
} from './enrollmentRuntime'

/**
 * Vitest moves `vi.mock` above the imports, so the function that it uses has to be hoisted too.
 */
const rest = vi.hoisted(() => vi.fn(async () => ({ _id: 'answer' })))
// Only `rest` is replaced; the module's other exports stay real.
vi.mock('@/core/http/myrest', async (original) => ({ ...(await original<object>()), rest }))

const session: LmsRuntimeContext = {
  mode: 'live',
  channel: 'session',
  identifierToken: null,
  enrollmentId: 'e1',
  lmsCourseId: 'c1',
  lmsCourse: { _id: 'c1', _class: LmsCourse, name: 'Ladders' },
  trainingSessionId: null,
}
/**
 * The slash and the plus show that the token is handed on as one segment, without being escaped
 * here.
 */
const token: LmsRuntimeContext = { ...session, channel: 'token', identifierToken: 'a/b+' }
const preview: LmsRuntimeContext = { ...session, mode: 'preview', enrollmentId: null }
const action = { kind: 'itemAction', itemId: 'i1', itemClass: LmsQuizItem } as const

// All tests share the mock. Without this, calls from earlier tests would break the checks that
// nothing was sent.
beforeEach(() => rest.mockClear())

// Each case lacks one thing, and the reason has to name it. The preview does have a course id and
// is skipped all the same, because that check comes earlier.
test.each<[string, LmsRuntimeContext | null, LmsRuntimeIntent, string]>([
  ['nobody', null, { kind: 'complete' }, 'missing-ctx'],
  ['a preview', preview, { kind: 'startOrResume' }, 'preview'],
  ['a lost token', { ...token, identifierToken: '' }, { kind: 'startOrResume' }, 'missing-token'],
  ['a course without id', { ...token, lmsCourseId: null }, { kind: 'startOrResume' }, 'missing-course'],
  ['no enrollment', { ...session, enrollmentId: null }, { kind: 'complete' }, 'missing-enrollment'],
])('%s is not recorded', async (_, context, intent, reason) => {
  expect(await lmsEnrollmentRuntimeService.submit(context, intent)).toEqual({ skipped: true, reason })
  expect(rest).not.toHaveBeenCalled()
})

const enrollment = { _class: LmsEnrollment, authoringPreview: false }
// The address holds the method and then the path segments, with spaces between. In the second case
// the context's course is `c1` but `c2` is asked for, so the reference has no name. In the third
// the intent's `e2` lets a preview through, and a quiz without id leaves no reference.
test.each<[string, LmsRuntimeContext, LmsRuntimeIntent, string, object]>([
  [
    'beginning',
    session,
    { kind: 'startOrResume' },
    'POST lms-enrollment',
    { ...enrollment, lmsCourseRef: { type: LmsCourse, _id: 'c1', name: 'Ladders' } },
  ],
  [
    'beginning a course that is another record, in a session',
    { ...token, lmsCourseId: 'c2', trainingSessionId: 't1' },
    { kind: 'startOrResume' },
    'POST tokened-content a/b+ lms-enrollment',
    {
      ...enrollment,
      lmsCourseRef: { type: LmsCourse, _id: 'c2' },
      trainingSessionRef: { _id: 't1', _class: 'com.halvestor.tulan.model.training.TrainingSession' },
    },
  ],
  [
    'a step, by default entered',
    { ...preview },
    { ...action, enrollmentId: 'e2', performedQuiz: {} },
    'POST lms-progress',
    {
      _class: 'com.halvestor.tulan.model.lms.instance.LmsQuizItemProgress',
      enrollmentRef: { _id: 'e2', _class: LmsEnrollment },
      itemRef: { _id: 'i1', _class: AbstractLmsCourseItem },
      runtimeActionHint: 'STEP_ENTERED',
      runtimeOutcomeHint: 'INFO',
    },
  ],
  [
    'being there',
    token,
    { kind: 'heartbeat' },
    'POST tokened-content a/b+ lms-enrollment heartbeat',
    { enrollmentId: 'e1', activeMillisIncrement: 0 },
  ],
  [
    'the end',
    token,
    { kind: 'complete' },
    'PUT tokened-content a/b+ lms-enrollment',
    { _class: LmsEnrollment, _id: 'e1', enrollmentStatus: 'COMPLETED' },
  ],
])('%s is sent', async (_, context, intent, address, data) => {
  expect(await lmsEnrollmentRuntimeService.submit(context, intent)).toEqual({ _id: 'answer' })
  const [method, ...segments] = address.split(' ')
  // This comparison takes undefined properties for absent ones, so the hints that were not given
  // need not be listed.
  expect(rest).toHaveBeenCalledWith({ method, root: 'tulan', segments, data, unattended: true })
})

test('an item of no known kind is refused before anything is sent', async () => {
  // The error is thrown within an async method and so arrives as a rejection, which is awaited
  // below.
  const sending = lmsEnrollmentRuntimeService.submit(session, { ...action, itemClass: 'Other' })
  await expect(sending).rejects.toThrow('No LMS progress class mapped for item class: Other')
  expect(rest).not.toHaveBeenCalled()
})
