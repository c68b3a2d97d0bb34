/*
 * Names the client's pages to measure and gathers a row for each: load figures, layout shift or
 * both. `firstVisit` receives the address, the element to wait for and the limits in kB.
 * `layoutShift` needs only the address.
 */
import { firstVisit } from './firstVisit.ts'
import { layoutShift } from './layoutShift.ts'
import type { Measurement } from './measurement.ts'

/**
 * The properties are awaited in turn, which matters because `layoutShift` sets a delay on the
 * shared server and clears it at its end. The dashboard's two results fit in one row as their keys
 * differ.
 */
export default (async (session) => ({
  login: await firstVisit(session, {
    address: '/login',
    usable: 'input[type=password]',
    goals: { code: 160 },
  }),
  'first list': await firstVisit(session, {
    address: '/main#/list/zones',
    usable: 'main table tbody tr',
    account: 'admin',
    goals: { code: 350, all: 600 },
  }),
  "a trainee's link": await firstVisit(session, {
    address: '/tokened#/employee-training/sample-trainee',
    usable: '.training-card button',
    goals: { code: 250 },
  }),
  "an employee's home": await firstVisit(session, {
    address: '/main',
    usable: '.velshare-home .entity-info-card',
    account: 'employee',
  }),
  dashboard: {
    ...(await firstVisit(session, { address: '/main#/dash', usable: 'main h1', account: 'admin' })),
    ...(await layoutShift(session, '/main#/dash')),
  },
  'list of incidents': await layoutShift(session, '/main#/list/incidents'),
  'list of risks': await layoutShift(session, '/main#/list/risks'),
  'a finding': await layoutShift(
    session,
    `/main#/non-conformity/${session.server.store.all('non-conformity')[0]!._id}`,
  ),
})) satisfies Measurement
