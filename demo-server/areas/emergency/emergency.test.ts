// @vitest-environment node
import { expect, test } from 'vitest'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { companyId } from '../../seed/companies.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

interface Drill extends StoredRecord {
  attendeeRefs: Reference[]
  companyRefs: Reference[]
}

test('a call reaches all participants, or only those without one', async () => {
  const admin = await server.signIn('admin')
  const { store, outbox } = server.get()
  // More than three attendees are needed, so that three can be picked by name below.
  const drill = store.all<Drill>('drill').find(({ attendeeRefs }) => attendeeRefs.length > 3)!
  const [first, second, third] = drill.attendeeRefs as [Reference, Reference, Reference]
  // The starting point is three attendees of whom the first has already been called.
  store.put('drill', { ...drill, attendeeRefs: [first, second, third], drillCallSentAttendeeRefs: [first] })
  // The outbox may already hold mails, so the test looks at the growth and not at the length.
  const before = outbox.length
  const path = `tulan/drill/send-drill-call/${drill._id}`

  const onlyNew = await admin.get(`${path}?isSendOnlyUnsentAttendees=true`)
  // The answer names everyone called so far: the first from before, then the two new ones.
  expect(onlyNew.data).toEqual([first, second, third])
  expect(outbox.length - before).toBe(2)
  await admin.get(`${path}?isSendOnlyUnsentAttendees=false`)
  // By now all three have been called, yet "false" writes to each of them again: 2 + 3 = 5.
  expect(outbox.length - before).toBe(5)
  // For a user who may not see the drill the answer is 404.
  expect((await (await server.signIn('plant')).get(path)).status).toBe(404)
})

test('the next drill is due a year after the last one, and a plan holds by the hazard class', async () => {
  const admin = await server.signIn('admin')
  const company = companyId('foundry')
  const { store } = server.get()
  // The company must have at least one completed drill among the samples; `Math.max` of nothing is
  // -Infinity, which makes no valid date.
  const held = store
    .all<Drill>('drill')
    .filter(({ companyRefs, completed }) => completed && companyRefs[0]!._id === company)
    .map(({ completionDate }) => Number(completionDate))
  const due = new Date(Math.max(...held))
  // Moves by a calendar year and not by 365 days, so leap years do not shift the day.
  due.setFullYear(due.getFullYear() + 1)
  const next = await admin.post(`tulan/drill/next-mandatory-date/${company}`, Date.now())
  // The wording depends on the user's language, so any text will do.
  expect(next.data).toEqual({ nextMandatoryDate: due.getTime(), reason: expect.any(String) })

  // Months count from 0, so this is 5 January in local time.
  const from = new Date(2026, 0, 5).getTime()
  const plan = { ids: [null], nextMandatoryDateBefore: from, companyIds: [company] }
  const renewal = await admin.post('tulan/emergencyPlan/getNextEmergencyPlanDate', plan)
  // A plan of the foundry is expected to hold for two years.
  expect(renewal.data).toEqual({ nextMandatoryDate: new Date(2028, 0, 5).getTime() })
})

test('every document of a plan is a PDF, for those who may read the plan', async () => {
  const admin = await server.signIn('admin')
  const [plan] = server.get().store.all('emergencyPlan')
  const id = plan!._id
  // The title has spaces and Turkish letters and must be encoded to fit into one part of the path.
  const team = `additional/${id}/stdGroup/ADTE/stdGroupName/${encodeURIComponent('EK-2 TAHLİYE EKİBİ')}`
  const kinds = [
    'planAllInOne',
    'plan',
    'planAssignments',
    'meetingPoint',
    'emergencyPhoneBook',
    'emergencyUnit',
  ]
  for (const path of [...kinds.map((kind) => `${kind}/${id}`), team]) {
    const { data } = await admin.get(`tulan/emergencyPlan/${path}`)
    // A PDF begins with these characters. The path is given as the message, so that a failure
    // names its document.
    expect(String(data), path).toMatch(/^%PDF-/)
  }
  // The route knows no such team and answers 404 even to the administrator, who can read the plan.
  expect((await admin.get(`tulan/emergencyPlan/${team.replace('ADTE', 'ISG')}`)).status).toBe(404)
  expect((await (await server.signIn('plant')).get(`tulan/emergencyPlan/plan/${id}`)).status).toBe(404)
})
