// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { day } from '../../seed/random.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

// Follows one link from its creation to the trainee's course list and the QR code, then tries the
// requests that must be refused.
test('a published course is shared with one employee by a link', async () => {
  const admin = await server.signIn('admin')
  const { store } = server.get()
  // Archived courses are skipped because the samples hold an archived course that is also
  // 'Published', and sharing that one would end in a 409.
  const find = (state: string) =>
    store.all('lms-course').find((course) => course.state === state && !course.archived)!
  const published = find('Published')
  // The employee must have the course's owner, or the route answers 409 before it issues a token.
  const person = store.all('employee').find(({ ownerId }) => ownerId === published.ownerId)!
  // Fields are spread last, so a call can replace a single value of an otherwise valid request,
  // such as the expiry.
  const share = ({ _id }: StoredRecord, fields: object = {}, client = admin) =>
    client.post(`tulan/lms-course/${_id}/trainee-tokened-share-url`, {
      _class: '.ExpiringIdToken',
      tokenType: 'EMPLOYEE_TRAINING',
      object: person._id,
      validUntil: Date.now() + 30 * day,
      ...fields,
    })

  const { redirectUrl, generatedUrl } = (await share(published)).data as Record<string, string>
  expect(redirectUrl).toContain('/tokened#/employee-training/')
  const trainings = `tulan/tokened-content/${generatedUrl}/employee-training`
  expect((await admin.get(trainings)).data).toContainEqual(
    expect.objectContaining({ uncompletedLmsCourses: [expect.objectContaining({ _id: published._id })] }),
  )
  // generatedUrl is the bare token, which the QR route takes as its code.
  expect((await admin.get(`s/qr-code/${generatedUrl}`)).status).toBe(200)
  expect((await admin.get('s/qr-code/guessed')).status).toBe(404)
  expect((await share(find('Draft'))).status).toBe(409)
  // The course is the administrator's.
  expect((await share(published, {}, await server.signIn('doctor'))).status).toBe(200)
  expect((await share(published, {}, await server.signIn('employee'))).status).toBe(403)
  // Yesterday's expiry fails the check of the body, which comes before the course's state is
  // looked at.
  expect((await share(published, { validUntil: Date.now() - day })).status).toBe(400)
})
