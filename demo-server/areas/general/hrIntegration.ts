/*
 * Seeds twenty weekly exchanges with a personnel system for the first site. Each starts as a
 * successful run with figures drawn from the site's chance, and the weeks listed in outcomes then
 * replace some of its fields to show partial, missed and failed runs.
 */
import { defineArea } from '../../areas.ts'
import { at, minute } from '../../seed/random.ts'

/**
 * Says that an employee's department was not found and the employee was stored without one.
 */
const warning = 'Sicil no 10427: bölüm bulunamadı, çalışan bölümsüz kaydedildi.'

/** How the exchange of a week went. */
const outcomes: Record<number, Record<string, unknown>> = {
  2: {
    status: 'PARTIAL',
    response: {
      warnings: [warning, warning],
      results: [
        { resultType: 'EMPLOYEE', created: 3, updated: 41, deleted: 0 },
        { resultType: 'DEPARTMENT', created: 0, updated: 2, deleted: 0 },
      ],
    },
  },
  4: {
    status: 'MISSED',
    systemicOutage: false,
    consecutiveMissedDayCount: 2,
    request: undefined,
    response: undefined,
    finishedAt: undefined,
  },
  7: {
    status: 'FAILED',
    exceptionSummary:
      'SOAPFaultException: Invalid security token\n  at EmployeeSync.authenticate\n  at EmployeeSync.run',
    soapDumpBaseName: 'employee-sync-0007',
    response: undefined,
  },
}

/**
 * The entry of outcomes is spread last, so its fields win. An undefined there counts too: week 4
 * loses its request, response and finishedAt, which the defaults would otherwise leave in place.
 */
export default defineArea({
  seeds: {
    hrIntegration: {
      fill({ samples, sites }) {
        const [site] = sites
        for (let week = 0; week < 20; week++) {
          // Week 0 gives day 1, week 1 day 8 and week 19 day 134.
          const startedAt = at(week * 7 + 1, 3, 15)
          // Weeks 0, 5, 10 and 15 are about the organisation. The special weeks 2, 4 and 7 are all
          // about employees, which their outcomes rely on.
          const isOfEmployees = week % 5 !== 0
          samples.add('integration-transaction', site, {
            operationId: isOfEmployees ? 'EMPLOYEE_SYNC' : 'ORGANISATION_SYNC',
            status: 'SUCCESSFUL',
            channel: 'SOAP',
            direction: 'INBOUND',
            machineActorUsername: 'ik-aktarim',
            startedAt,
            finishedAt: startedAt + site.chance.number(1, 9) * minute,
            serverName: 'app-2',
            serverState: 'prod',
            request: {
              payloadSummary: {
                companyCountInRequest: 6,
                employeeCountInRequest: isOfEmployees ? site.chance.number(380, 420) : 0,
                otherEntityCountInRequest: isOfEmployees ? 0 : 34,
              },
            },
            response: {
              results: [
                isOfEmployees
                  ? { resultType: 'EMPLOYEE', created: site.chance.number(0, 6), updated: 38, deleted: 1 }
                  : { resultType: 'DEPARTMENT', created: 1, updated: 33, deleted: 0 },
              ],
            },
            creationDate: startedAt,
            ...outcomes[week],
          })
        }
      },
    },
  },
})
