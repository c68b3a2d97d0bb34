/*
 * Defines the two pages on which a course opens through a token in the address, one for each kind
 * of training overview. Both come from the same factory and differ in their name, overview state
 * and wording in the log. On entry the course is read with the token and brought into one shape
 * for the shared component.
 */
import { clientConfig } from '@/core/config'
import { rest, RestFailure } from '@/core/http/myrest'
import { tokenErrorState } from '@/core/session/tokenSession'
import type { EntityReference } from '@/core/records/types'
import type { Params, StateDef } from '@/framework/router/stateDef'
import type { LmsCourse } from './lmsItemModel'

/**
 * The trainee is missing when the server answers with the bare course.
 */
export interface TokenedCourse {
  course: LmsCourse
  traineeActor?: EntityReference
}

async function readCourse({ tokenId = '', lmsCourseId }: Params, name: string): Promise<TokenedCourse> {
  try {
    const answer = await rest<TokenedCourse | LmsCourse>({
      method: 'GET',
      root: 'tulan',
      segments: ['tokened-content', tokenId, 'lms-course', lmsCourseId],
    })
    // The answer is either the wrapper or the course itself; the presence of a 'course' key tells
    // them apart.
    return 'course' in answer ? (answer as TokenedCourse) : { course: answer }
  } catch (failure) {
    // A failure that is no RestFailure has its status logged as undefined.
    const { status, data } = failure instanceof RestFailure ? failure : {}
    // Failures that tokenErrorState recognises are passed on without a warning. The others are
    // logged and then thrown too, so the page never resolves without a course.
    if (tokenErrorState(data)) throw failure
    console.warn(`[tokened] ${name} load failed`, {
      httpStatus: status,
      baseRestUrl: clientConfig.restBaseUrl,
      lmsCourseId,
      // Whoever reads a log must not get the link with it.
      tokenIdLength: tokenId.length,
    })
    throw failure
  }
}

/**
 * The name serves as both the state name and the first part of the address, so changing it changes
 * existing links.
 */
const page = (name: string, trainings: string, nameInLog: string): StateDef => ({
  name,
  parent: 'root',
  url: `/${name}/:lmsCourseId/token/:tokenId`,
  resolve: {
    payload: ({ params }) => readCourse(params, nameInLog),
    tokenId: ({ params }) => params.tokenId,
    trainings: () => trainings,
  },
  component: () => import('./TokenedCoursePage.vue'),
  data: { overview: trainings },
})

export default [
  page('lms-course', 'employee-training', 'LMS course'),
  page('subcontractor-lms-course', 'subcontractor-employee-training', 'subcontractor LMS course'),
]
