/*
 * Checks how newIncident fills a record with and without an employee in the route parameters.
 */
import { expect, test } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import type { PendingValues } from '@/framework/router/stateDef'
import { newIncident } from './incidentValues'

test('a new incident is about the employee that its link names', async () => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const employeeRef = { _id: 'e1', name: 'Ayşe Kaya', type: 'com.halvestor.tulan.model.employee.Employee' }
  // newIncident reads only zone and params, so zone is simply undefined here.
  const start = (params: object) => newIncident({ params } as PendingValues)
  expect(await start({ employeeRef })).toMatchObject({
    affectedPersonType: 'EMPLOYEE',
    employeeRelationships: [{ harmType: 'INJURY', employeeRef: { _id: 'e1', name: 'Ayşe Kaya' } }],
  })
  // Without an employee the list is empty, rather than holding an entry without a person.
  expect((await start({})).employeeRelationships).toEqual([])
})
