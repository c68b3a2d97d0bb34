/*
 * Checks over the test server who may change the state of an action and who may change its other
 * fields. The admin creates the actions, and the doctor then tries to move them on.
 */
import { expect, test } from 'vitest'
import { userRef } from '../../seed/accounts.ts'
import { companyId } from '../../seed/companies.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test('an assignee may move an action on but not rewrite it; others may do neither', async () => {
  const [admin, doctor] = [await server.signIn('admin'), await server.signIn('doctor')]
  const create = async (assigneeRefs: object[]) =>
    (
      await admin.post('tulan/preventive', {
        name: 'Guard',
        companyRef: { _id: companyId('metal') },
        assigneeRefs,
      })
    ).data as { _id: string }

  const own = await create([userRef('doctor')])
  // One request sends a new name and a new state. Only the state is kept, as the doctor is an
  // assignee without the right to modify.
  const moved = await doctor.put('tulan/preventive', { ...own, name: 'Other', state: 'Completed' })
  expect(moved.data).toMatchObject({ name: 'Guard', state: 'Completed' })

  const others = await create([])
  // With no assignee, both ways to complete the action need the right to modify.
  expect((await doctor.put('tulan/preventive', { ...others, state: 'Completed' })).status).toBe(403)
  expect((await doctor.get(`tulan/preventive/${others._id}/complete`)).status).toBe(403)
})
