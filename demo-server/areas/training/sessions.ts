/*
 * Serves training sessions over HTTP: saving, completing, classifying employees, counting who is
 * missing, printing lists as PDF and reporting per company. Name, title and attendee count are
 * worked out from the references when a session is updated or completed, so the client's values
 * for them don't count. Completion hands the session to certify. The area also filters sessions by
 * date and supervisor, and seeds ibys records for sample sessions in the state STEP2_SUCCESSFUL.
 */
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { makePdf } from '../documents/makePdf.ts'
import { certify } from './certificates.ts'
import { classify, employeesOf, isNecessary, missingCounts, specsOf, trainedBySpec } from './trained.ts'

type Fields = Record<string, unknown>

interface SpecDuration {
  duration?: number
  categoryDurations?: unknown[]
}
interface Session extends StoredRecord {
  title?: string
  dueDate?: number
  endDate?: number
  certificationDate?: number
  durationInMinutes?: number
  trainingLocation?: string
  companyRefs?: Reference[]
  specRefs?: Reference[]
  specDurations?: Record<string, SpecDuration>
  assigneeRefs?: Reference[]
  attendeeRefs?: Reference[]
  result?: { successfulEmployeeRefs?: Reference[]; failedEmployeeRefs?: Reference[] }
  completed?: boolean
}

const namesOf = (references: unknown) =>
  ((references ?? []) as Reference[]).map(({ name }) => name).join(', ')
/**
 * Both sides may be one value or a list, as flat evens them out. A missing reference matches
 * nothing.
 */
const hasAny = (references: unknown, wanted: unknown) =>
  [references ?? []].flat().some((one) => [wanted].flat().includes((one as Reference)._id))

/** What lists show; the client doesn't write it. */
const derived = ({ companyRefs, specRefs, attendeeRefs }: Fields) => ({
  companyRef: (companyRefs as Reference[] | undefined)?.[0],
  name: namesOf(specRefs) || undefined,
  title: namesOf(specRefs) || undefined,
  totalAttendee: ((attendeeRefs ?? []) as unknown[]).length,
})

const words = {
  tr: {
    locale: 'tr',
    attendees: 'Eğitim katılım listesi',
    results: 'Eğitim sonuç raporu',
    person: 'Katılımcı',
    signature: 'İmza',
    result: 'Sonuç',
    passed: 'Başarılı',
    failed: 'Başarısız',
    trainers: 'Eğitmen',
  },
  en: {
    locale: 'en-GB',
    attendees: 'Training attendance list',
    results: 'Training result report',
    person: 'Trainee',
    signature: 'Signature',
    result: 'Result',
    passed: 'Passed',
    failed: 'Not passed',
    trainers: 'Trainer',
  },
}
const wordsFor = ({ user }: Records) => words[user.languageId.toLowerCase() === 'tr' ? 'tr' : 'en']

async function answerPdf(c: Context<Env>, content: unknown[]): Promise<Response> {
  const pdf = await makePdf({ pageSize: 'A4', defaultStyle: { fontSize: 10 }, content })
  return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
}

/**
 * One layout serves both papers. The attendance list leaves the third column blank for signatures;
 * the result report fills it from the successful employees of the session.
 */
function printList(c: Context<Env>, session: Session, withResults: boolean): Promise<Response> {
  const texts = wordsFor(c.var.records)
  // A missing date prints as nothing. The time is that of the server's time zone, as no zone is
  // given.
  const dateOf = (date?: number) => (date ? new Date(date).toLocaleString(texts.locale) : '')
  const passed = new Set(session.result?.successfulEmployeeRefs?.map(({ _id }) => _id))
  const rows = (session.attendeeRefs ?? []).map(({ _id, name }, index) => [
    String(index + 1),
    name ?? '',
    withResults ? (passed.has(_id) ? texts.passed : texts.failed) : '',
  ])
  return answerPdf(c, [
    { text: withResults ? texts.results : texts.attendees, fontSize: 16, bold: true },
    { text: namesOf(session.specRefs), margin: [0, 4, 0, 0] },
    `${namesOf(session.companyRefs)} · ${session.trainingLocation ?? ''}`,
    `${dateOf(session.dueDate)} – ${dateOf(session.endDate)}`,
    { text: `${texts.trainers}: ${namesOf(session.assigneeRefs)}`, margin: [0, 0, 0, 12] },
    {
      table: {
        headerRows: 1,
        widths: [24, '*', 140],
        body: [['', texts.person, withResults ? texts.result : texts.signature], ...rows],
      },
    },
  ])
}

/** One report a company: who needs which training, who has it, and how many of the wanted sessions give it. */
function reportsOf(records: Records, query: Fields, companyQuery?: Fields) {
  const { companyIds } = query
  const wanted = (companyIds as string[] | undefined)?.length ? { ids: companyIds } : {}
  const companies = records.query('company', { ...wanted, notPaged: true }, companyQuery)
  const trained = trainedBySpec(records)
  const specs = specsOf(records)
  // The query narrows the sessions, while trainedBySpec is given no query: asking for a shorter
  // period can change the session counts but not who counts as trained.
  const sessions = records.query<Session>('training', { ...query, notPaged: true })
  return companies.map((company) => {
    const employees = employeesOf(records, [company._id])
    const reportItems = specs.flatMap((spec) => {
      const held = sessions.filter(
        ({ companyRefs, specRefs }) => hasAny(companyRefs, company._id) && hasAny(specRefs, spec._id),
      )
      const passed = employees.filter((employee) => trained.get(spec._id)?.has(employee._id)).length
      // A necessary training is needed by every employee, any other only by those who already have
      // it, so nobody is missing. Of 50 employees with 40 trained, the first gives 50 required and
      // 10 missing, the second 40 and 0.
      const required = isNecessary(spec) ? employees.length : passed
      // Leaves out trainings that nobody needs or has and that no session gives.
      if (!required && !held.length) return []
      return {
        specRef: refTo('custom-training-spec', spec),
        requiredEmployeeCount: required,
        trainedEmployeeCount: passed,
        missingEmployeeCount: required - passed,
        plannedSessionCount: held.filter(({ completed }) => !completed).length,
        completedSessionCount: held.filter(({ completed }) => completed).length,
      }
    })
    return {
      _id: company._id,
      _class: 'com.halvestor.tulan.model.training.report.CompanyTrainingReport',
      ownerId: company.ownerId,
      companyRef: refTo('company', company),
      reportItems,
    }
  })
}

type Item = ReturnType<typeof reportsOf>[number]['reportItems'][number]

/**
 * Adds up the figures of the companies per training: 50 and 30 required become 80. The first item
 * is copied, since otherwise the sums would change that company's own figures, which go out in the
 * same answer. Every numeric field is summed, a newly added one too.
 */
function merged(items: Item[]): Item[] {
  const bySpec = new Map<string, Item>()
  for (const item of items) {
    const sum = bySpec.get(item.specRef._id)
    if (!sum) bySpec.set(item.specRef._id, { ...item })
    else
      for (const [name, value] of Object.entries(item))
        if (typeof value === 'number') Object.assign(sum, { [name]: Number(Reflect.get(sum, name)) + value })
  }
  return [...bySpec.values()]
}

/**
 * The start of the period is compared with the end of the session and the other way round, so an
 * overlap is enough: a session from 1 to 3 May matches a period that begins on 2 May. Zero stands
 * in for a missing date, so an undated session fails the first test and passes the second for
 * ordinary dates.
 */
const isSince = (wanted: unknown, { endDate = 0 }: Session) => endDate >= Number(wanted)
const isUntil = (wanted: unknown, { dueDate = 0 }: Session) => dueDate <= Number(wanted)

export default defineArea({
  seeds: {
    trainingReports: {
      after: ['training'],
      fill({ samples, sites }) {
        for (const site of sites)
          for (const session of samples.ofSite('training', site)) {
            if (session.ministerySendState !== 'STEP2_SUCCESSFUL') continue
            // Two days after the session is still in the past, since the sample sessions in this
            // state were held more than 45 days ago.
            const sentAt = Number(session.endDate) + 2 * 86_400_000
            samples.of('ibys', site, {
              name: `İBYS ${new Date(sentAt).toLocaleDateString('tr')}`,
              companyRefs: [site.companyRef],
              createdByRef: site.safety,
              creationDate: sentAt,
              transactionState: 'STEP2_SUCCESSFUL',
              failed: false,
              relatedTrainingSessions: [refTo('training', session)],
              signedDocumentAndBucketsList: [{ requestResponseBuckets: [{ state: 'STEP2_SUCCESSFUL' }] }],
            })
          }
      },
    },
  },
  defaults: { training: derived },
  filters: {
    training: {
      trainingDateFrom: isSince,
      trainingDateTo: isUntil,
      supervisorId: (wanted, { supervisingUserRef }) => hasAny(supervisingUserRef, wanted),
    },
  },
  routes(app) {
    app.put('/tulan/training', async (c) => {
      const sent = await c.req.json<Fields>()
      // The derived fields come last and override what was sent. They see just the body, so one
      // without attendeeRefs sets the count to 0.
      return c.json(c.var.records.update('training', { ...sent, ...derived(sent) }))
    })
    app.post('/tulan/training/complete', async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Session>()
      const { successfulEmployeeRefs = [], failedEmployeeRefs = [] } = sent.result ?? {}
      if (!successfulEmployeeRefs.length && !failedEmployeeRefs.length)
        throw new Refusal(400, 'MALFORMED_REQUEST')
      // Looks at the stored session, not the sent one; without this a second request would certify
      // the same session again.
      if (records.get<Session>('training', sent._id).completed) throw new Refusal(409, 'ALREADY_COMPLETED')
      return c.json(
        records.together(() => {
          // The update comes first because certify is given the session it returns, and completed
          // stands last so that the body can't override it.
          const session = records.update('training', { ...sent, ...derived(sent), completed: true })
          certify(records, session as Session)
          return session
        }),
      )
    })
    app.post('/tulan/training/training-spec/employee-training-classification/:date', async (c) => {
      const { companyIds = [], specIds = [] } = await c.req.json<{
        companyIds?: string[]
        specIds?: string[]
      }>()
      return c.json(classify(c.var.records, companyIds, specIds, Number(c.req.param('date'))))
    })
    app.get('/tulan/training/training-specs', (c) => c.json(specsOf(c.var.records)))
    app.post('/tulan/training/training-specs/missing-employee-counts', async (c) =>
      c.json(missingCounts(c.var.records, await c.req.json<string[]>())),
    )

    // The pattern lets two report names through, and the name decides whether results are printed.
    // The right to read trainings is demanded before the session is looked up.
    app.get('/tulan/training/:report{attendee-report|result-report}/:companyId/:id', (c) => {
      c.var.records.demand('TRAINING_READ')
      const session = c.var.records.get<Session>('training', c.req.param('id'))
      return printList(c, session, c.req.param('report') === 'result-report')
    })
    app.post('/tulan/company-training-report/query/:form?', async (c) => {
      const { whole, companyQuery } = readQuery(await c.req.json<Fields>())
      const list = reportsOf(c.var.records, whole, companyQuery)
      // The rows of the listed companies become one set of totals. Without items, spreading the
      // length of 0 adds no property to the answer.
      const items = merged(list.flatMap(({ reportItems }) => reportItems))
      // An empty list would say that the figures are still being worked out.
      return c.json({ list, ...(items.length && { mergedItems: items }) })
    })
  },
})
