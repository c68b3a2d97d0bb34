import { expect, test } from 'vitest'
import type { EntityQuery } from '@/core/records/types'
import {
  type AgendaSettings,
  appointmentClass,
  durationFor,
  schedulesWanted,
  type ScheduleKind,
  visitClass,
} from './schedule'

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
  expect(requests.map(({ kind, concept }) => `${kind}/${concept}`)).toEqual(expected)
})

test('what narrows the schedule is sent with it', () => {
  const context = { userIds: ['u1'], department: 'd1', pageSize: 200 }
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
  expect(durationFor(item, settings)).toBe(minutes * 60_000)
})
