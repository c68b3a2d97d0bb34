/*
 * Calls employees to a training they still lack. A plan is made first: it leaves out those already
 * trained and gives each of the rest a single way to be reached. The preview step answers with the
 * counts of that plan, while the perform step also assigns courses and sends messages before
 * giving the same counts. A further route stores a phone number or mail address of an employee,
 * which the next plan then takes into account.
 */
import { defineArea } from '../../areas.ts'
import type { Env, Reference, Services } from '../../context.ts'
import { Refusal } from '../../refusal.ts'
import type { Records } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { day } from '../../seed/random.ts'
import { trainingLink } from '../../session/contentTokens.ts'
import { callToCourse, employeesInScope } from './requiredTrainings.ts'
import type { Context } from 'hono'

interface Person extends StoredRecord {
  name: string
  cellPhone?: string
  email?: string
}

const validity = 365 * day
const isPhone = (text: string) => /^[\d\s()+-]{7,}$/.test(text)
const isAddress = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(text)

/** Those who have completed the course, or taken the training within a year. */
function trainedFor(records: Records, store: Store, id: string): Set<string> {
  const isDone = ({ enrollmentStatus, authoringPreview, lmsCourseRef }: StoredRecord) =>
    enrollmentStatus === 'COMPLETED' && !authoringPreview && (lmsCourseRef as Reference)._id === id
  // The age must be under 365 days, so a log exactly that old no longer counts. A log without a
  // certification date gives NaN, and the comparison fails.
  const isValid = (log: StoredRecord) =>
    (log.specRef as Reference | undefined)?._id === id &&
    Date.now() - Number(log.certificationDate) < validity
  return new Set([
    ...records
      .all('training-log')
      .filter(isValid)
      .map((log) => (log.attendeeRef as Reference)._id),
    ...store
      .all('lms-enrollment')
      .filter(isDone)
      .map((run) => (run.traineeRef as Reference)._id),
  ])
}

/** Whom the call reaches, and how: a notification before a mail, a mail before an SMS. */
function planCall(records: Records, { store }: Services, training: StoredRecord, inviteeIds: string[]) {
  // An empty list of invitees stands for everybody in scope, not for nobody.
  const invited = new Set(inviteeIds)
  const employees = employeesInScope(records, training) as Person[]
  const inScope = employees.filter(({ _id }) => !invited.size || invited.has(_id))
  const trained = trainedFor(records, store, training._id)
  const required = inScope.filter(({ _id }) => !trained.has(_id))
  const users = new Set(
    store.all('user').map(({ employeeRef }) => (employeeRef as Reference | undefined)?._id),
  )
  // The first way that fits wins: someone with an account, a mail address and a phone gets only
  // 'portal'. An empty address counts as none, so the phone is tried next.
  const wayTo = ({ _id, email, cellPhone }: Person) => {
    if (users.has(_id)) return 'portal'
    return email ? 'mail' : cellPhone ? 'sms' : 'none'
  }
  // Each list is cut from the required ones by a single way, so the four never overlap and their
  // lengths add up to that of required.
  const by = (way: ReturnType<typeof wayTo>) => required.filter((one) => wayTo(one) === way)
  return { inScope, required, portal: by('portal'), mail: by('mail'), sms: by('sms'), none: by('none') }
}

async function answerCall(c: Context<Env>, services: Services, path: string): Promise<Response> {
  const { records } = c.var
  const training = records.get(path, c.req.param('id')!)
  if (path === 'lms-course') {
    records.demand('LMS_COURSE_REMOTE_TRAINING_REQUEST')
    if (training.state !== 'Published' || training.archived) throw new Refusal(409, 'OPERATION_NOT_ALLOWED')
  } else records.demandChange(path, training, 'modify')
  const inviteeIds = await c.req.json<string[]>()
  if (!Array.isArray(inviteeIds)) throw new Refusal(400, 'MALFORMED_REQUEST')
  const call = planCall(records, services, training, inviteeIds)
  if (c.req.param('step') === 'perform') {
    const text = `"${String(training.name)}" eğitimi sizi bekliyor.`
    // The personal link travels in secret, apart from the text, which is the same for everybody.
    const send = (kind: 'mail' | 'sms', to: string, person: Person) =>
      services.outbox.send({ kind, to, text, secret: trainingLink(c, services.store, person) })
    // Only a course is assigned, and to all who require it, even those whom no message can reach.
    if (path === 'lms-course')
      for (const { _id } of call.required) callToCourse(services.store, training._id, _id)
    // The assertion holds because wayTo answers 'mail' only for a filled address; the same goes
    // for 'sms' and the phone.
    for (const person of call.mail) send('mail', person.email!, person)
    for (const person of call.sms) send('sms', person.cellPhone!, person)
  }
  // The counts come from the plan, not from what was delivered. The list of names stops at 60
  // though its count doesn't: 75 people without contact give 75 and 60 names.
  return c.json({
    numberOfEmployeesThatAreWithinScope: call.inScope.length,
    numberOfEmployeesTrainingRequired: call.required.length,
    numberOfEmployeesAlertedByVelshare: call.portal.length,
    numberOfEmployeesEmailed: call.mail.length,
    numberOfEmployeesSMSd: call.sms.length,
    numberOfEmployeesMissingContact: call.none.length,
    employeesMissingContact: call.none
      .slice(0, 60)
      .map(({ _id, name }) => ({ employeeId: _id, employeeName: name })),
  })
}

export default defineArea({
  routes(app, services) {
    for (const path of ['custom-training-spec', 'lms-course'])
      app.post(`/tulan/${path}/training-call/:step{preview|perform}/:id`, (c) =>
        answerCall(c, services, path),
      )

    app.post('/tulan/employee/contact', async (c) => {
      const { records } = c.var
      const { employeeId, cellPhone, email } = await c.req.json<Record<string, string>>()
      const employee = records.get('employee', String(employeeId))
      records.demandChange('employee', employee, 'modify')
      if ((cellPhone && !isPhone(cellPhone)) || (email && !isAddress(email)))
        throw new Refusal(400, 'MALFORMED_REQUEST')
      // A missing or empty value adds no field, so the stored one stays. This route can replace a
      // contact but not clear it.
      const contact = { ...(cellPhone && { cellPhone }), ...(email && { email }) }
      services.store.put('employee', { ...employee, ...contact })
      return c.json({ employeeId, ...contact })
    })
  },
})
