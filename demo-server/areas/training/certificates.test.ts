/*
 * Completes a session of the basic training under each certificate policy and checks which
 * certificates come of it. The policy goes straight into the store, while the employee, the
 * session and its completion go through the server's routes. A certificate with a
 * certificateSpecRef counts as the one for all trainings, one without it as that of a single
 * training.
 */
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { companyId } from '../../seed/companies.ts'
import { providerId } from '../../seed/tenants.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test.each([
  ['ISG', ['of all']],
  ['TRAINING_SPEC', ['of one']],
  ['ISG_AND_TRAINING_SPEC', ['of all', 'of one']],
])('with the policy %s the basic training leads to its certificates', async (option, expected) => {
  const client = await server.signIn('admin')
  server.get().store.put('managing-entity-config-strategy', {
    _id: 'policy',
    _class: 'com.halvestor.tulan.model.managingentity.config.TrainingPolicyConfigStrategy',
    ownerId: providerId,
    isgCertificateDisplayOption: option,
  })
  // A new employee has no earlier logs or certificates, so the query below finds only what this
  // completion makes.
  const company = companyId('metal')
  const { data: employee } = await client.post('tulan/employee', {
    name: 'Yeni Çalışan',
    companyRef: { _id: company, type: 'COMPANY' },
  })
  const employeeRef = { _id: (employee as StoredRecord)._id, type: 'EMPLOYEE' }
  const { data: session } = await client.post('tulan/training', {
    companyRefs: [{ _id: company, type: 'COMPANY' }],
    specRefs: [{ _id: 'TDK', type: 'TRAINING_SPEC' }],
    attendeeRefs: [employeeRef],
    durationInMinutes: 480,
    endDate: Date.now(),
  })
  const result = { successfulEmployeeRefs: [employeeRef], failedEmployeeRefs: [] }
  const completed = await client.post('tulan/training/complete', { ...(session as StoredRecord), result })
  expect(completed.status).toBe(200)

  const { data } = await client.post('tulan/training-certificate/query', { employeeIds: [employeeRef._id] })
  const made = (data as { list: StoredRecord[] }).list.map(({ certificateSpecRef, completed }) => {
    expect(completed).toBe(true)
    return certificateSpecRef ? 'of all' : 'of one'
  })
  // The order of the answer doesn't matter here, so the list is sorted to match the expected one.
  expect(made.toSorted()).toEqual(expected)
})
