import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { personOf } from '../../session/contentTokens.ts'
import { answerFile, newestPictureOf } from '../documents/resources.ts'
import { playbackUrlOf } from './playback.ts'
import { begunQuizOf, drawQuiz, scoreQuiz, type QuizInfo } from './quizzes.ts'
import { trainingResultOf, trainingStatusOf } from './requiredTrainings.ts'

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** An employee's online trainings for a visitor who has only the link. */
export default defineArea({
  tokenRoutes(app, { store }) {
    const employeeOf = (c: Context<Env>) => personOf(c, store, 'EMPLOYEE_TRAINING')
    const traineeOf = (c: Context<Env>) => {
      const employee = employeeOf(c)
      return { ref: refTo('employee', employee), ownerId: employee.ownerId }
    }
    const tokenOf = (c: Context<Env>) => ({ tokenId: c.req.param('tokenId') })
    /** Only those that the employee's own trainings show. */
    function videoOf(c: Context<Env>, id: string | undefined): StoredRecord {
      const results = trainingStatusOf(store, employeeOf(c))
      const videos = results.flatMap((one) => [...one.neededResources, ...one.completedResourcesList])
      const video = videos.find(({ _id }) => _id === id)
      if (!video) throw notFound()
      return video
    }

    app.get('/employee-training', (c) =>
      c.json(trainingStatusOf(store, employeeOf(c)).map((result) => ({ ...result, ...tokenOf(c) }))),
    )
    app.get('/employee-training-spec-sufficiency-result/:id', (c) =>
      c.json({ ...trainingResultOf(store, employeeOf(c), c.req.param('id')), ...tokenOf(c) }),
    )
    app.get('/subcontractor-employee-training', (c) => {
      personOf(c, store, 'SUBCONTRACTOR_EMPLOYEE_TRAINING')
      return c.json([])
    })

    app.get('/video-resource/:id/playback-url', (c) => c.json(playbackUrlOf(videoOf(c, c.req.param('id')))))
    app.post('/video-event', async (c) => {
      const { ref, ownerId } = traineeOf(c)
      const sent = await c.req.json<{ videoRef?: Reference }>()
      const videoRef = refTo('video-resource', videoOf(c, sent.videoRef?._id))
      const event = {
        ...sent,
        _id: newRecordId(),
        videoRef,
        createdByRef: ref,
        ownerId,
        creationDate: Date.now(),
      }
      return c.json(store.put('video-event', { _class: typeOf('video-event').className, ...event }))
    })

    app.post('/create-quiz', async (c) => {
      const trainee = traineeOf(c)
      const body = await c.req.text()
      if (body) {
        const info = JSON.parse(body) as QuizInfo
        const trainings = trainingStatusOf(store, employeeOf(c)).map(({ relatedSpec }) => relatedSpec)
        // The quiz of no training would come back with its solution.
        const training = trainings.find(({ _id }) => _id === idOf(info.relatedEntityRef))
        if (!training?.quizInfo) throw notFound()
        return c.json(drawQuiz(store, trainee, info))
      }
      return c.json(begunQuizOf(store, trainee.ref._id))
    })
    app.post('/save-quiz', async (c) => {
      const { ref } = traineeOf(c)
      return c.json(scoreQuiz(store, ref._id, await c.req.json<object>()))
    })
    app.get('/binary-resource/query-by-owner-entity/medium/:id', (c) => {
      const { _id } = employeeOf(c)
      const questionId = c.req.param('id')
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
      if (course?.ownerId !== ownerId) throw notFound()
      return c.json({ course, traineeActor: ref })
    })
  },
})
