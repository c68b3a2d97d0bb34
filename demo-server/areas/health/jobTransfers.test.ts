// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { companyId } from '../../seed/companies.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()
const path = 'tulan/command-request'

test('a change of somebody’s work waits for whoever may examine the employee', async () => {
  const { store } = server.get()
  const ofMetal = (type: string) =>
    store.all(type).filter(({ companyRef }) => (companyRef as StoredRecord)._id === companyId('metal'))
  const employee = ofMetal('employee')[20]!
  // Has to differ from the employee's own department, or the change below gives no reason for an
  // examination.
  const { _id, name, _class: type } = ofMetal('department').find((one) => one.name !== 'Kaynak')!
  const [admin, safety, doctor] = [
    await server.signIn('admin'),
    await server.signIn('safety'),
    await server.signIn('doctor'),
  ]

  // Reads the store anew at each call; slice(6) cuts “tulan/” off the path.
  const requests = () =>
    store.all(path.slice(6)).filter((one) => (one.contextEntityRef as StoredRecord)?._id === employee._id)
  // Saving the employee with the same work must not raise a request.
  await admin.put('tulan/employee', { ...employee, name: employee.name })
  expect(requests()).toEqual([])
  await admin.put('tulan/employee', { ...employee, departmentRef: { _id, name, type } })
  const [request] = requests()
  expect(request).toMatchObject({
    approvalState: 'PENDING',
    examReasons: [{ fromValue: employee.departmentRef, toValue: { _id } }],
  })

  // Tried by two accounts: safety is refused with 403, the doctor gets through.
  const approve = `${path}/${request!._id}/approve`
  expect((await safety.post(approve, {})).status).toBe(403)
  // A put takes over relatedExamRef but leaves the state PENDING, even for the doctor, who may
  // approve; it takes the approve route to change it.
  const linked = await doctor.put(path, { ...request, approvalState: 'APPROVED', relatedExamRef: { _id } })
  expect(linked.data).toMatchObject({ approvalState: 'PENDING', relatedExamRef: { _id } })
  expect((await doctor.post(approve, {})).data).toMatchObject({ approvalState: 'APPROVED' })
})
