import { expect, test } from 'vitest'
import { pandemyCalculationsService } from './pandemyCalculationsService'

/** As "a:WORKING/HEALED". */
function listsOf(...people: string[]): Record<string, string> {
  const employees = people.map((text) => {
    const [, name, workState, pandemicState] = /^(\w+):(\w*)\/(\w*)$/.exec(text)!
    return { name, workState, ...(pandemicState && { medicalInfo: { pandemicState } }) }
  })
  const lists = Object.entries(pandemyCalculationsService.createEmployeesMap(employees))
  return Object.fromEntries(
    lists.flatMap(([list, members]) =>
      members.length ? [[list.replace(/Employees$/, ''), members.map(({ name }) => name).join('')]] : [],
    ),
  )
}

test.each<[string[], Record<string, string>]>([
  [[], {}],
  [['a:/'], {}],
  [
    ['a:PARTTIME/TESTED_POSITIVE'],
    {
      normalWorking: 'a',
      remoteAndVacation: 'a',
      patient: 'a',
      suspiciousAndPatient: 'a',
      tested: 'a',
      positive: 'a',
    },
  ],
  [['a:/QUARANTINED', 'b:/TESTING', 'c:/QUARANTINED'], { suspicious: 'acb', suspiciousAndPatient: 'acb' }],
  [['a:TERMINATED_WORK/ANTICOR'], { remoteAndVacation: 'a', healthy: 'a', tested: 'a', anticored: 'a' }],
  [
    ['a:SICKLEAVE/HEALED', 'b:REMOTE_WORK/'],
    { remote: 'b', remoteAndVacation: 'ab', vacation: 'a', healthy: 'a', healed: 'a' },
  ],
])('%j', (people, lists) => expect(listsOf(...people)).toEqual(lists))

test('every list is there for nobody, too', () => {
  expect(Object.values(pandemyCalculationsService.createEmployeesMap([]))).toEqual(
    Array.from({ length: 13 }, () => []),
  )
})
