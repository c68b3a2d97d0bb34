// @vitest-environment node
import { expect, test } from 'vitest'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()
const path = 'tulan/subcontractor-employee'

/**
 * Reads the store at each call, so a later call sees what requests have changed meanwhile. The `!`
 * merely silences the type check; a misspelt name gives undefined.
 */
const named = (kind: string, name: string): StoredRecord =>
  server
    .get()
    .store.all(kind)
    .find((one) => one.name === name)!
const worker = (name: string) => named('subcontractor-employee', name)

test('a firm changes its own people but neither bans them nor lifts a ban', async () => {
  const marek = worker('Marek Zielonka')
  const firm = await server.signIn('subcontractor')
  // The sent copy still has the old `name`; the server puts it together anew from givenName and
  // surname.
  const renamed = await firm.put(path, { ...marek, surname: 'Zielonka-Nowak' })
  expect(renamed.data).toMatchObject({ name: 'Marek Zielonka-Nowak', state: 'NOT_PROHIBITED' })
  expect((await firm.put(path, { ...marek, state: 'PROHIBITED' })).status).toBe(403)
  // Somebody of another firm.
  expect((await firm.put(path, worker('Bekir Aksu'))).status).toBe(404)

  const admin = await server.signIn('admin')
  const prohibitionInfo = { prohibitionReasonDescription: 'Smoking', prohibitionStartDate: 1 }
  // `marek` was read before the renaming, so this save also puts the old surname back.
  expect((await admin.put(path, { ...marek, state: 'PROHIBITED', prohibitionInfo })).status).toBe(200)
  // The stored state is PROHIBITED by now, so asking for NOT_PROHIBITED is a change and is
  // refused.
  expect((await firm.put(path, { ...marek, state: 'NOT_PROHIBITED' })).status).toBe(403)
})

test('a transfer needs its role and a firm that may enter, and is kept in the history', async () => {
  const halil = worker('Halil Sönmezer')
  // Sends the firm's id without its name; the name expected further down has to come from the
  // server's own record of the firm.
  const to = (firm: string) => [{ ...halil, subcontractorRef: { _id: named('subcontractor', firm)._id } }]
  const transfer = `${path}/transfer-employees`
  const safety = await server.signIn('safety')
  expect((await safety.post(transfer, to('Volta Elektrik Taahhüt'))).status).toBe(403)
  const admin = await server.signIn('admin')
  // The firm is banned, so nothing is moved or noted, and the history below holds no trace of this
  // try.
  expect((await admin.post(transfer, to('Dağaşan Vinç Hizmetleri'))).status).toBe(400)
  expect((await admin.post(transfer, to('Volta Elektrik Taahhüt'))).status).toBe(200)
  expect((worker('Halil Sönmezer').subcontractorRef as Reference).name).toBe('Volta Elektrik Taahhüt')
  // Read after the transfer, which takes the person out of the jobs of the firm left behind.
  const { relatedEmployeeRefs } = named('subcontractor-job', 'Üretim Holü A çatı takviyesi')
  expect((relatedEmployeeRefs as Reference[]).map(({ name }) => name)).not.toContain('Halil Sönmezer')
  const { data } = await admin.post('tulan/entity-history/query', { historyOwnerIds: [halil._id] })
  const froms = (data as { list: { fromValue: Reference }[] }).list.map(({ fromValue }) => fromValue.name)
  // One entry was seeded for the move away from Aksu İskele, and the transfer above adds the one
  // from Zielonka Çelik Montaj. Sorting makes the order of the entries irrelevant.
  expect(froms.toSorted()).toEqual(['Aksu İskele', 'Zielonka Çelik Montaj'])
})

test('a worker takes the training of a present job from the link, and the report follows', async () => {
  const { store, outbox } = server.get()
  const marek = worker('Marek Zielonka')
  const job = named('subcontractor-job', 'Üretim Holü A çatı takviyesi')
  // The specification names the first video alone; the second serves to show that others are
  // refused.
  const [video, other] = store.all('video-resource')
  const spec = store.put('subcontractor-job-training-spec', {
    _id: 'a'.repeat(24),
    _class: 'com.halvestor.tulan.model.subcontractor.training.SubcontractorJobTrainingSpec',
    ownerId: job.ownerId,
    name: 'Site rules',
    relatedVideoResources: [{ _id: video!._id }],
  })
  store.put('subcontractor-job', { ...job, trainingSpecRef: { _id: spec._id } })
  // Sample specifications of other jobs don't count here.
  for (const one of store.all('subcontractor-job'))
    if (one._id !== job._id) store.put('subcontractor-job', { ...one, trainingSpecRef: undefined })

  const admin = await server.signIn('admin')
  expect((await admin.get(`${path}/send/job-training-sms/${marek._id}`)).data).toBeTruthy()
  // No phone number is known for this person, so nothing goes out and the last message in the
  // outbox is still the one from the line before.
  expect((await admin.get(`${path}/send/job-training-sms/${worker('Zeki Balkan')._id}`)).data).toBeNull()
  const token = outbox.at(-1)!.secret.split('/').at(-1)!

  const visitor = server.newClient()
  await visitor.get('tulan-status/info')
  const content = (address: string) => `tulan/tokened-content/${token}/${address}`
  // A token made for a subcontractor's worker doesn't open the training of the other kind of
  // employee.
  expect((await visitor.get(content('employee-training'))).status).toBe(401)
  const { data: trainings } = await visitor.get(content('subcontractor-employee-training'))
  expect(trainings).toMatchObject([
    { relatedSpec: { _id: spec._id }, neededResources: [{ _id: video!._id }] },
  ])
  const watch = (id: string) =>
    visitor.post(content('video-event'), { videoRef: { _id: id }, completed: true })
  expect((await watch(other!._id)).status).toBe(404)
  expect((await watch(video!._id)).status).toBe(200)

  // What the visitor watched through the link has to show up in the admin's report.
  const { data: report } = await admin.get(`${path}/remote-training-report/${marek._id}`)
  expect(report).toMatchObject({ neededResources: [{ _id: video!._id, completed: true }] })
})
