/*
 * Serves training pages to visitors who hold a token instead of an account. The token leads to a
 * person, and what is asked for is checked against the trainings of that person or the courses of
 * the same owner. Employees and subcontractors' employees share the handlers; they differ in where
 * their specs come from and in the type of reference written to records. Viewings are stored under
 * the person's own id, which is how the training status later counts them.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { personOf, type TokenType } from '../../session/contentTokens.ts'
import { isWorker, trainingSpecsOf } from '../subcontractors/workerTrainings.ts'
import { answerFile, newestPictureOf } from '../documents/resources.ts'
import { isShownIn } from '../lms/courseContent.ts'
import { isAskedIn } from '../lms/courseQuizzes.ts'
import { playbackUrlOf } from './playback.ts'
import { begunQuizOf, drawQuiz, scoreQuiz, type QuizInfo } from './quizzes.ts'
import { trainingResultOf, trainingStatusOf } from './requiredTrainings.ts'

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/**
 * Each entry yields a pair of routes that accept just its own token type. The other routes accept
 * any type listed here.
 */
const kinds: { path: string; token: TokenType }[] = [
  { path: 'employee', token: 'EMPLOYEE_TRAINING' },
  { path: 'subcontractor-employee', token: 'SUBCONTRACTOR_EMPLOYEE_TRAINING' },
]

/** The online trainings of an employee, or of a subcontractor's, for a visitor who has only the link. */
export default defineArea({
  tokenRoutes(app, services) {
    const { store } = services
    const employeeOf = (c: Context<Env>) => personOf(c, store, ...kinds.map(({ token }) => token))
    const traineeOf = (c: Context<Env>) => {
      const employee = employeeOf(c)
      const path = isWorker(employee) ? 'subcontractor-employee' : 'employee'
      return { ref: refTo(path, employee), ownerId: employee.ownerId }
    }
    // For an employee, undefined lets the default parameter of the status functions look up the
    // specs. A worker's list is used as it is, even when empty.
    const specsFor = (employee: StoredRecord) =>
      isWorker(employee) ? trainingSpecsOf(store, employee) : undefined
    const statusOf = (employee: StoredRecord) => trainingStatusOf(services, employee, specsFor(employee))
    const tokenOf = (c: Context<Env>) => ({ tokenId: c.req.param('tokenId') })
    /** Only those that the employee's own trainings and courses show. */
    function videoOf(c: Context<Env>, id = ''): StoredRecord {
      const employee = employeeOf(c)
      const courses = store.all('lms-course').filter(({ ownerId }) => ownerId === employee.ownerId)
      const results = statusOf(employee)
      const videos = results.flatMap((one) => [...one.neededResources, ...one.completedResourcesList])
      // Videos shown in a course are read from the store, because course results carry no videos
      // of their own. Any other id must be among the trainee's trainings, and a stored video
      // outside them is "not found".
      const video = isShownIn(courses, id)
        ? store.get('video-resource', id)
        : videos.find(({ _id }) => _id === id)
      if (!video) throw notFound()
      return video
    }

    for (const { path, token } of kinds) {
      app.get(`/${path}-training`, (c) =>
        c.json(statusOf(personOf(c, store, token)).map((result) => ({ ...result, ...tokenOf(c) }))),
      )
      app.get(`/${path}-training-spec-sufficiency-result/:id`, (c) => {
        const employee = personOf(c, store, token)
        // Workers need their specs passed here as well, or the id would be looked up among the
        // trainings for employees.
        const result = trainingResultOf(services, employee, c.req.param('id'), specsFor(employee))
        return c.json({ ...result, ...tokenOf(c) })
      })
    }

    app.get('/video-resource/:id/playback-url', (c) => c.json(playbackUrlOf(videoOf(c, c.req.param('id')))))
    app.post('/video-event', async (c) => {
      const { ref, ownerId } = traineeOf(c)
      const sent = await c.req.json<{ _id?: string; videoRef?: Reference }>()
      // A known id is accepted only from the person who created the viewing, since storing it
      // again replaces the record. This lets a player report a viewing as open and later send it
      // as completed.
      const known = store.get('video-event', sent._id ?? '')
      if (known && idOf(known.createdByRef) !== ref._id) throw new Refusal(409, 'ALREADY_EXISTS')
      const videoRef = refTo('video-resource', videoOf(c, sent.videoRef?._id))
      // The sent fields are spread first, so that the checked video, the trainee, the owner and
      // the time set here win over whatever the request says of them.
      const event = {
        ...sent,
        _id: sent._id || newRecordId(),
        videoRef,
        createdByRef: ref,
        ownerId,
        creationDate: Date.now(),
      }
      return c.json(store.put('video-event', { _class: typeOf('video-event').className, ...event }))
    })

    app.on('POST', ['/create-quiz', '/subcontractor-employee-create-quiz'], async (c) => {
      const trainee = traineeOf(c)
      // Read as text because the body may be empty, which JSON parsing would reject. An empty body
      // asks for the quiz already begun, a filled one for a new quiz.
      const body = await c.req.text()
      if (body) {
        const info = JSON.parse(body) as QuizInfo
        const trainings = statusOf(employeeOf(c)).map(({ relatedSpec }) => relatedSpec)
        // Any other quiz would come back with its solution.
        const training = trainings.find(({ _id }) => _id === idOf(info.relatedEntityRef))
        const courses = store.all('lms-course').filter(({ ownerId }) => ownerId === trainee.ownerId)
        // Passes when the entity is one of the trainee's trainings and has a quizInfo, or when a
        // course of the same owner asks this quiz. Courses also appear in the status list, but
        // with only id, class and name, so they need the second check.
        if (!training?.quizInfo && !isAskedIn(courses, info)) throw notFound()
        return c.json(drawQuiz(store, trainee, info))
      }
      return c.json(begunQuizOf(store, trainee.ref._id))
    })
    app.post('/save-quiz', async (c) => {
      // The trainee's id goes along, so that a quiz drawn for somebody else is not scored.
      const { ref } = traineeOf(c)
      return c.json(scoreQuiz(store, ref._id, await c.req.json<object>()))
    })
    app.get('/binary-resource/query-by-owner-entity/medium/:id', (c) => {
      const { _id } = employeeOf(c)
      const questionId = c.req.param('id')
      // A picture is given out only if its question occurs in a quiz of this very person; knowing
      // the id of a question is not enough.
      const wasAsked = store
        .all('quiz')
        .some(
          ({ relatedActor, questionsWithAnswers }) =>
            idOf(relatedActor) === _id &&
            (questionsWithAnswers as { questionEntityRef: Reference }[]).some(
              ({ questionEntityRef }) => questionEntityRef._id === questionId,
            ),
        )
      return answerFile(c, store, wasAsked ? newestPictureOf(store, questionId) : undefined)
    })

    app.get('/lms-course/:id', (c) => {
      const { ref, ownerId } = traineeOf(c)
      const course = store.get('lms-course', c.req.param('id'))
      // An unknown course fails the same comparison as one of another owner, so the answer does
      // not tell which it was.
      if (course?.ownerId !== ownerId) throw notFound()
      // With what a checkpoint may ask to know that it is them.
      const { surname, uniqueName, cellPhone } = employeeOf(c)
      return c.json({ course, traineeActor: { ...ref, surname, uniqueName, cellPhone } })
    })
  },
})
