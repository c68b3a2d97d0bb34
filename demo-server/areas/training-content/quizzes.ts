/*
 * Draws quizzes for trainees, scores them and seeds samples. drawQuiz picks random questions from
 * the store and sends their options without saying which are right; scoreQuiz later compares the
 * chosen texts with the stored questions. The quiz's `endTime` connects the two: without it a quiz
 * is hidden from results and can be resumed or scored, with it the result is final. Sample results
 * go through the same scoring functions as real ones.
 */
import { randomInt } from 'node:crypto'
import { defineArea, type SeedContext } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import { referenceTo, typeOf, type Records } from '../../records/records.ts'
import { uniqueNameOf } from '../../records/recordTypes.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { at, minute } from '../../seed/random.ts'
import { refTo, type Site } from '../../seed/samples.ts'
import { rowsOf } from '../../seed/table.ts'

interface Option {
  description: string
  correct?: boolean
}

/**
 * Options have no id and are recognised by their description, so the texts within a question must
 * differ.
 */
interface Question extends StoredRecord {
  description: string
  choiceType: string
  options: Option[]
  relatedQuizSpecRef: Reference
}

/**
 * A question as copied into a quiz. Its options gain `correct` when the quiz is scored, and
 * `answer` is missing until then.
 */
interface Entry {
  questionEntityRef: Reference
  description: string
  choiceType: string
  options: Option[]
  answer?: Option[]
}

export interface QuizInfo {
  quizSpecRef?: Reference
  numberOfQuestion?: number
  requiredScore?: number
  relatedEntityRef?: Reference
}

interface Quiz extends StoredRecord {
  relatedActor: Reference
  relatedEntityRef?: Reference
  questionsWithAnswers: Entry[]
  requiredScore: number
  startTime: number
  endTime?: number
}

function shuffled<Item>(items: readonly Item[]): Item[] {
  // Draws from a copy, so the caller's list keeps its order. With three items left the index is 0
  // to 2, and the last draw has just 0 to choose from.
  const left = [...items]
  return items.map(() => left.splice(randomInt(left.length), 1)[0]!)
}

/** A training says itself what it asks, whatever its trainee sends. */
function infoFrom(store: Store, sent: QuizInfo): QuizInfo {
  const id = sent.relatedEntityRef?._id
  const owner = id
    ? (store.get('custom-training-spec', id) ?? store.get('subcontractor-job-training-spec', id))
    : undefined
  // The stored settings are spread last and so replace those sent: a request for 1 question and
  // score 1 becomes 3 and 70 if the training says so. Without a known training the sent values
  // stand.
  return { ...sent, ...(owner?.quizInfo as QuizInfo | undefined) }
}

/** A new quiz for a trainee. Which answers are right is added when it is scored. */
export function drawQuiz(
  store: Store,
  trainee: { ref: Reference; ownerId: unknown },
  sent: QuizInfo,
): StoredRecord {
  const { quizSpecRef, numberOfQuestion = 1, requiredScore = 100 } = infoFrom(store, sent)
  const spec = store.get('quiz-spec', quizSpecRef?._id ?? '')
  // A quiz of another owner gives the same 404 as one that doesn't exist.
  if (!spec || spec.ownerId !== trainee.ownerId) throw notFound()
  const questions = store
    .all<Question>('question')
    .filter(({ relatedQuizSpecRef }) => relatedQuizSpecRef._id === spec._id)
  // A quiz without questions could only score 0, so none is created.
  if (!questions.length) throw notFound()
  const now = Date.now()
  const year = new Date(now).getFullYear()
  // The options are rebuilt from their descriptions alone, which keeps `correct` out of both the
  // stored quiz and the answer. Asking for more questions than exist yields all of them. The
  // number in the unique name counts per owner and year.
  return store.put('quiz', {
    _id: newRecordId(),
    _class: typeOf('quiz').className,
    ownerId: spec.ownerId,
    uniqueName: uniqueNameOf('quiz', year, store.next(`${String(spec.ownerId)} quiz ${year}`)),
    creationDate: now,
    createdByRef: trainee.ref,
    relatedActor: trainee.ref,
    relatedEntityRef: sent.relatedEntityRef,
    quizSpecRef: refTo('quiz-spec', spec),
    requiredScore,
    startTime: now,
    questionsWithAnswers: shuffled(questions)
      .slice(0, numberOfQuestion)
      .map((question) => ({
        questionEntityRef: refTo('question', question),
        description: question.description,
        choiceType: question.choiceType,
        options: shuffled(question.options).map(({ description }) => ({ description })),
      })),
  })
}

/** For a page that was loaded again, and doesn't know which quiz it showed. */
export function begunQuizOf(store: Store, traineeId: string): StoredRecord {
  // If several quizzes were begun, the last one in the store is taken.
  const begun = store
    .all<Quiz>('quiz')
    .findLast(({ relatedActor, endTime }) => !endTime && relatedActor._id === traineeId)
  if (!begun) throw notFound()
  return begun
}

/** What the trainee chose, compared with the question as it is stored. */
function scored(entry: Entry, { options }: Question): Entry & { isRight: boolean } {
  // Marks the chosen texts against the stored solution and ignores any `correct` the trainee sent.
  // The chosen set must equal the right set: with A and B right, A alone is wrong, and so are A, B
  // and C together. Repeated choices collapse in the set, and a missing answer counts as choosing
  // nothing.
  const right = new Set(options.filter(({ correct }) => correct).map(({ description }) => description))
  const mark = ({ description }: Option) => ({ description, correct: right.has(description) })
  const chosen = new Set(entry.answer?.map(({ description }) => description))
  return {
    ...entry,
    options: entry.options.map(mark),
    answer: [...chosen].map((description) => mark({ description })),
    isRight: chosen.size === right.size && [...chosen].every((description) => right.has(description)),
  }
}

function resultOf(entries: ReturnType<typeof scored>[], requiredScore: number) {
  const correctAnswerCount = entries.filter(({ isRight }) => isRight).length
  // An empty list is divided by 1 and scores 0 instead of NaN. Two right of three give 200 / 3,
  // rounded to 67.
  const score = Math.round((100 * correctAnswerCount) / (entries.length || 1))
  return {
    questionsWithAnswers: entries.map(({ isRight: _isRight, ...entry }) => entry),
    correctAnswerCount,
    wrongAnswerCount: entries.length - correctAnswerCount,
    score,
    passed: score >= requiredScore,
  }
}

const withoutSolution = (options: Option[] = []) => options.map(({ description }) => ({ description }))

/** Scores the trainee's own quiz, once: a repeated request gets the same result. */
export function scoreQuiz(store: Store, traineeId: string, sent: Partial<Quiz>): StoredRecord {
  let quiz = store.get<Quiz>('quiz', String(sent._id))
  if (quiz?.relatedActor._id !== traineeId) throw notFound()
  if (!Array.isArray(sent.questionsWithAnswers)) throw new Refusal(400, 'MALFORMED_REQUEST')
  // The stored `endTime` decides, not the one sent, so a second request skips scoring and gets the
  // first result.
  if (!quiz.endTime) {
    const answers = new Map(
      sent.questionsWithAnswers.map(({ questionEntityRef, answer }) => [questionEntityRef._id, answer]),
    )
    // Goes through the stored entries, so questions added by the client are ignored and unanswered
    // ones count as nothing chosen. A question deleted since the draw drops out: of three, two
    // remain and each is worth 50.
    const entries = quiz.questionsWithAnswers.flatMap((entry) => {
      const { _id } = entry.questionEntityRef
      const question = store.get<Question>('question', _id)
      return question ? scored({ ...entry, answer: answers.get(_id) }, question) : []
    })
    const result = resultOf(entries, quiz.requiredScore)
    quiz = store.put<Quiz>('quiz', { ...quiz, ...result, endTime: Date.now() })
  }
  // The quiz of a training can be taken again; a course shows what was right.
  if (!quiz.relatedEntityRef) return quiz
  // The marks stay in the store; this copy has them removed from options and answers.
  return {
    ...quiz,
    questionsWithAnswers: quiz.questionsWithAnswers.map((entry) => ({
      ...entry,
      options: withoutSolution(entry.options),
      answer: withoutSolution(entry.answer),
    })),
  }
}

/** As for any record: others than its author need the right to change what is not theirs. */
function mayModify(records: Records, spec: StoredRecord): boolean {
  const { modifyOwn, modifyOthers } = typeOf('quiz-spec').rights
  const isOwn =
    (spec.createdByRef as Reference | undefined)?._id === records.user._id ||
    records.isDelegated('MODIFY', 'quiz-spec', spec)
  // The author, or a user the change is delegated to, needs one right; others need two. A right
  // that isn't defined for the type counts as held.
  const needed = isOwn ? [modifyOwn] : [modifyOthers, 'OTHERUSER_RELATED_DATA_MODIFY']
  return needed.every((right) => !right || records.holds(right))
}

/** Question, then its options; the right ones have a star. */
const heightQuestions = rowsOf(`
  Emniyet kemeri nereye bağlanır? | *Taşıyıcı bir noktaya | İskele korkuluğuna | Su borusuna
  İskeleye çıkmadan önce hangileri kontrol edilir? | *İskele etiketi | *Korkuluklar | *Platform kilitleri | Boya rengi
  Hangi durumda yüksekte çalışılmaz? | *Kuvvetli rüzgârda | *Buzlanmada | Bulutlu havada
  Düşüş durdurulduktan sonra ne yapılır? | *Kurtarma planı uygulanır | Kendi hâline bırakılır`)

function addHeightQuiz({ samples, sites }: SeedContext): void {
  const creationDate = at(210)
  const quiz = samples.add('quiz-spec', sites[0], { name: 'Yüksekte çalışma sınavı', creationDate })
  quiz.questionRefs = heightQuestions.map(([description, ...texts]) => {
    // The star becomes the flag and leaves the text: `*Platform kilitleri` turns into a correct
    // `Platform kilitleri`. One star makes the question SINGLE, more make it MULTI.
    const options = texts.map((text) => ({
      description: text.replace('*', ''),
      correct: text.startsWith('*'),
    }))
    const question = samples.add('question', sites[0], {
      relatedQuizSpecRef: refTo('quiz-spec', quiz),
      name: description,
      description,
      choiceType: options.filter(({ correct }) => correct).length > 1 ? 'MULTI' : 'SINGLE',
      options,
      creationDate,
    })
    return refTo('question', question)
  })
}

interface TakenQuiz {
  trainee: Reference
  info: QuizInfo
  startTime: number
  minutes: number
  mistakes?: number
}

/** A sample quiz that its trainee has handed in. */
export function addTakenQuiz({ samples, store }: SeedContext, site: Site, taken: TakenQuiz): StoredRecord {
  const { trainee, info, startTime, minutes, mistakes = 0 } = taken
  const { quizSpecRef, requiredScore = 100, relatedEntityRef } = info
  const entries = store
    .all<Question>('question')
    .filter(({ relatedQuizSpecRef }) => relatedQuizSpecRef._id === quizSpecRef?._id)
    .slice(0, info.numberOfQuestion)
    .map((question, place) => {
      const { options, description, choiceType } = question
      // `mistakes` counts from the first question: with 1, place 0 takes a wrong option and later
      // places take a right one.
      const answer = options.filter(({ correct }) => !!correct === place >= mistakes).slice(0, 1)
      const questionEntityRef = refTo('question', question)
      return scored({ questionEntityRef, description, choiceType, options, answer }, question)
    })
  return samples.add('quiz', site, {
    createdByRef: trainee,
    relatedActor: trainee,
    ...(relatedEntityRef ? { relatedEntityRef } : {}),
    quizSpecRef,
    requiredScore,
    ...resultOf(entries, requiredScore),
    startTime,
    endTime: startTime + minutes * minute,
    creationDate: startTime,
  })
}

/** A session that was held online: some have passed its quiz at once, some have tried again. */
function addResults(context: SeedContext): void {
  const { samples, sites, store } = context
  for (const site of sites) {
    if (site.language !== 'tr') continue
    // Sorted by end date, newest first, so this is the site's latest completed session of the
    // training; a site without one is skipped below.
    const session = samples
      .ofSite('training', site)
      .filter(({ completed, specRefs }) => completed && (specRefs as Reference[])[0]?._id === 'TDK')
      .toSorted((one, other) => Number(other.endDate) - Number(one.endDate))[0]
    const spec = store.get('custom-training-spec', 'TDK')
    if (!session || !spec?.quizInfo || spec.ownerId !== site.ownerId) continue
    store.put('training', { ...session, remoteTrainingInfo: { remoteTraining: true } })
    const info = { ...spec.quizInfo, relatedEntityRef: refTo('custom-training-spec', spec) }
    for (const [index, trainee] of (session.attendeeRefs as Reference[]).slice(0, 12).entries()) {
      // Trainees 1, 5 and 9 make one mistake first and try again 20 minutes later; the others
      // answer once, without a mistake. Trainee 5 starts 35 and 55 minutes after the session's
      // end.
      const tries = index % 4 === 1 ? [1, 0] : [0]
      for (const [number, mistakes] of tries.entries()) {
        const startTime = Number(session.endDate) + (index * 7 + number * 20) * minute
        addTakenQuiz(context, site, { trainee, info, startTime, minutes: 4 + (index % 5), mistakes })
      }
    }
  }
}

export default defineArea({
  seeds: {
    heightQuiz: { after: ['training'], fill: addHeightQuiz },
    quizResults: { after: ['training', 'trainingReports'], fill: addResults },
  },
  // An attempt is a result once it has been handed in.
  hidden: { quiz: ({ endTime }) => !endTime },
  changedByPost: ['question'],
  afterRemove: {
    'quiz-spec': ({ _id }, { store }) => {
      // Each question refers to a single quiz spec, so it is removed along with it.
      for (const question of store.all<Question>('question'))
        if (question.relatedQuizSpecRef._id === _id) store.remove('question', question._id)
    },
  },
  routes(app, { store }) {
    const traineeOf = (user: User) => {
      // A user linked to an employee takes part as that employee. Drawing and scoring must resolve
      // the user in the same way, because scoreQuiz compares this id with the quiz's actor.
      const employee = store.get('employee', (user.employeeRef as Reference | undefined)?._id ?? '')
      return employee
        ? { ref: refTo('employee', employee), ownerId: employee.ownerId }
        : { ref: referenceTo(user), ownerId: user.ownerIds[0] }
    }
    for (const path of ['/tulan/quiz/create-quiz', '/tulan/velshare/create-quiz'])
      app.post(path, async (c) => {
        const trainee = traineeOf(c.var.user)
        const body = await c.req.text()
        // An empty body asks for the quiz already begun; anything else is read as settings for a
        // new one.
        if (!body) return c.json(begunQuizOf(store, trainee.ref._id))
        return c.json(drawQuiz(store, trainee, JSON.parse(body) as QuizInfo))
      })
    for (const path of ['/tulan/quiz', '/tulan/velshare/save-quiz'])
      app.post(path, async (c) =>
        c.json(scoreQuiz(store, traineeOf(c.var.user).ref._id, await c.req.json<Partial<Quiz>>())),
      )

    app.get('/tulan/quiz-spec/:id', (c) => {
      const { records } = c.var
      records.demand(typeOf('quiz-spec').rights.read)
      const spec = records.get('quiz-spec', c.req.param('id'))
      const status = mayModify(records, spec) ? 'AUTHORIZED' : 'NOT_AUTHORIZED'
      return c.json({ ...spec, availableOperations: { operations: { MODIFY: { status } } } })
    })
    app.put('/tulan/quiz-spec', async (c) => {
      // `availableOperations` is worked out on reading and isn't part of the record, so it is
      // taken off before the update.
      const { availableOperations: _, ...spec } = await c.req.json<StoredRecord>()
      return c.json(c.var.records.update('quiz-spec', spec))
    })
  },
})
