/*
 * Checks the order in which `messageAbout` decides: a prohibition goes before archiving, and the
 * plain warning about a duplicate is left for everybody else.
 */
import { expect, test } from 'vitest'
import { messageAbout } from './useIdentityCheck'

test.each([
  [{}, 'BOOTBOX.EMPLOYEE.DUPLICATE_EMPLOYEE_WARNING_MESSAGE'],
  [{ archived: true }, 'BOOTBOX.EMPLOYEE.ARCHIVED_EMPLOYEE_MESSAGE'],
  [{ state: 'PROHIBITED' as const }, 'SUBCONTRACTOR_EMPLOYEE.PROHIBITED_EMPLOYEE'],
  [{ state: 'PROHIBITED' as const, archived: true }, 'SUBCONTRACTOR_EMPLOYEE.PROHIBITED_EMPLOYEE'],
])('whoever has the number and is %j is told of with %s', (person, key) => {
  expect(messageAbout(person)[0]).toBe(key)
})
