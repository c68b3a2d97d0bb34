/*
 * Deletes an assignee through the real column action and looks at what is sent to the server. The
 * list is mounted shallowly, so the table is a stub whose props hand over the columns and rows.
 * The router's reload is a spy, and the confirmation is answered with yes.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import type { Column } from '@/framework/table/columns'
import type { AssignmentRow } from './assignments'
import AssignmentTable from './AssignmentTable.vue'
import CompanyJobList from './CompanyJobList.vue'

/**
 * `vi.mock` is moved above the imports, so the spy that its factory uses must be hoisted too.
 */
const reload = vi.hoisted(() => vi.fn())
vi.mock('@/framework/router/router', async (original) => ({
  ...(await original<object>()),
  useNavigation: () => ({ reload }),
}))
vi.mock('@/ui/dialogs/dialogs', () => ({ confirm: async () => true }))

const job = (_id: string, contract: string, ...users: string[]) => ({
  _id,
  eventContractRef: { _id: contract },
  jobAssignments: users.map((user, index) => ({ userRef: { _id: user }, defaultAssignment: !index })),
})
/**
 * The default is the first user named: ann in j1 and j3, bob in j2.
 */
const jobs = [job('j1', 'A', 'ann', 'bob', 'cy'), job('j2', 'A', 'bob', 'ann'), job('j3', 'B', 'ann', 'cy')]
const server = testServer(({ path }) => ({ body: path === 'tulan/job/query' ? { list: jobs } : {} }))

test('a removed assignee leaves every job of that contract, and the next one becomes the default', async () => {
  const list = mount(CompanyJobList, {
    props: { company: { _id: 'c', jobs }, selectedJobId: 'j1' },
    shallow: true,
  })
  const { columns, rows } = list.getComponent(AssignmentTable).props()
  const isDelete = (column: Column<AssignmentRow>) => 'label' in column && column.label === 'ACTIONS.DELETE'
  Object(columns.find(isDelete)).action(rows[0])
  await vi.waitFor(() => expect(reload).toHaveBeenCalled())
  // Ann was the default of j1, so bob takes over there. In j2 bob already was, so no
  // `defaultAssignment` is added to the job. Nothing is sent for j3, which belongs to contract B.
  expect(server.seen.filter(({ method }) => method === 'PUT').map(({ body }) => body)).toEqual([
    {
      ...job('j1', 'A', 'bob', 'cy'),
      defaultAssignment: { userRef: { _id: 'bob' }, defaultAssignment: true },
    },
    job('j2', 'A', 'bob'),
  ])
})
