/*
 * Checks which schedules an agenda asks for, how long an item lasts on the calendar, and how
 * reading and planning behave towards the server. The first tests only compare returned values.
 * The last two replace the answer of a shared test server and look at the requests it has seen,
 * which is why that log is emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import type { EntityQuery } from '@/core/records/types'
import { confirm } from '@/ui/dialogs/dialogs'
import {
  type AgendaSettings,
  appointmentClass,
  durationFor,
  schedulesWanted,
  type ScheduleKind,
  scheduleService,
  visitClass,
} from './schedule'

// The question dialog is mocked so that a test can answer it itself, once per call, with yes or
// no.
vi.mock('@/ui/dialogs/dialogs', () => ({ confirm: vi.fn(), inform: vi.fn(), openDialogs: [] }))

const period = { begin: 1, end: 2 }
const all: ScheduleKind[] = ['VISIT', 'APPOINTMENT']

test.each<[string, AgendaSettings, EntityQuery, string[]]>([
  ['everything without settings', {}, {}, ['VISIT/ALL', 'APPOINTMENT/ALL']],
  ['only the classes of the query', {}, { classes: [visitClass] }, ['VISIT/ALL']],
  [
    'a company by its query',
    {},
    { companyIds: ['c1'], classes: [appointmentClass] },
    ['APPOINTMENT/COMPANY'],
  ],
  [
    'what the page says',
    { context: { concept: 'LOGGEDINUSER', scheduleable: 'VISIT' } },
    { companyIds: ['c1'] },
    ['VISIT/LOGGEDINUSER'],
  ],
  ['nothing for nobody', { context: { userIds: [] } }, {}, []],
  ['nothing for a company without professionals', {}, { assigneeIds: [], classes: [visitClass] }, []],
])('reads %s', (_name, settings, query, expected) => {
  const requests = schedulesWanted(settings, query, period, all)
  // Kind and concept are enough to tell the requests apart. An empty list of users or assignees
  // must give no request at all.
  expect(requests.map(({ kind, concept }) => `${kind}/${concept}`)).toEqual(expected)
})

test('what narrows the schedule is sent with it', () => {
  const context = { userIds: ['u1'], department: 'd1', pageSize: 200 }
  // The concept is not "USER", so the `userId` in the params is undefined; `toEqual` ignores such
  // keys, which is why it is not listed here.
  expect(schedulesWanted({ context }, { companyIds: ['c1'] }, period, ['APPOINTMENT'])[0]!.params).toEqual({
    ...period,
    companyIds: ['c1'],
    assigneeIds: undefined,
    userIds: ['u1'],
    departmentId: 'd1',
    classes: [appointmentClass],
    pageSize: 200,
  })
})

test.each([
  [{ durationInMilliseconds: 7_200_000 }, {}, 120],
  [{ durationInMilliseconds: 7_200_000 }, { unscheduledDefaultDurationInMins: 15 }, 15],
  [{}, {}, 60],
])('%j takes with %j %i minutes', (item, settings, minutes) => {
  // The default from the settings wins even over the item's own two hours, and an item with
  // neither gets one hour.
  expect(durationFor(item, settings)).toBe(minutes * 60_000)
})

const server = testServer()
beforeEach(() => void (server.seen.length = 0))

test('what is planned is read too when all that waits fills a page', async () => {
  const work = Array.from({ length: 30 }, (_, index) => ({ _id: `a${index}` }))
  // The server cuts its list to the page size that was asked for, as a paged endpoint would.
  server.answer = ({ query }) => ({
    body: { list: work.slice(0, Number(new URLSearchParams(query).get('pageSize'))) },
  })
  const request = { kind: 'APPOINTMENT', concept: 'ALL', params: { ...period, pageSize: 20 } } as const
  expect(await scheduleService.read([request])).toEqual(work)
  // A page of 20 comes back full, so it may be incomplete and is read again with 200. The second
  // answer holds 30, fewer than asked for, which ends the reading.
  expect(server.seen).toHaveLength(2)
})

test('the time that somebody else has planned meanwhile is replaced only after a question', async () => {
  const visit = { _id: 'v1', _class: visitClass }
  // The stored visit is due at 5, while the one in hand has no time and the new placement says 7.
  // As 5 matches neither, it counts as somebody else's change.
  server.answer = ({ method }) => ({ body: method === 'GET' ? { ...visit, dueDate: 5 } : visit })
  const writes = () => server.seen.flatMap(({ method, body }) => (method === 'GET' ? [] : [body]))
  const placement = { dueDate: 7, durationInMilliseconds: 1 }
  vi.mocked(confirm).mockResolvedValueOnce(false)
  await expect(scheduleService.place(visit, placement)).rejects.toThrow()
  // A refusal must stop the change before anything is written.
  expect(writes()).toEqual([])
  vi.mocked(confirm).mockResolvedValueOnce(true)
  await scheduleService.place(visit, placement)
  // After consent, only the class, the id and the new placement are sent.
  expect(writes()).toEqual([{ ...visit, ...placement }])
})
