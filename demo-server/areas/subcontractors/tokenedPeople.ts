/*
 * Answers requests about a person identified by a token: an employee's card, a subcontractor
 * employee's card with firm and current jobs, and a photo. In each route `personOf` finds the
 * stored person for the token kinds named in the call, and the two info routes then copy out
 * chosen fields.
 */
import type { Reference } from '../../context.ts'
import { defineArea } from '../../areas.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { personOf } from '../../session/contentTokens.ts'
import { answerPhoto } from '../employees/employeeRecords.ts'

/** What strangers may know of somebody whose code they scan. */
function cardOf({
  _id,
  _class,
  name,
  gender,
  occupation,
  photoExists,
  companyRef,
  subcontractorRef,
  state,
}: StoredRecord) {
  // Fields are picked by name, so one added to the records later stays out of the answer until it
  // is listed here.
  return { _id, _class, name, gender, occupation, photoExists, companyRef, subcontractorRef, state }
}

/** What they work on today, and how far its approval is. */
const currentJobsOf = (store: Store, id: string) =>
  store
    .all('subcontractor-job')
    .filter(
      ({ relatedEmployeeRefs, startDate, dueDate, archived }) =>
        !archived &&
        Number(startDate) <= Date.now() &&
        Number(dueDate) >= Date.now() &&
        (relatedEmployeeRefs as Reference[] | undefined)?.some((one) => one._id === id),
    )
    .map(({ _id, name, jobState, startDate, dueDate, companyRef }) => ({
      _id,
      name,
      jobState,
      startDate,
      dueDate,
      companyRef,
    }))

export default defineArea({
  tokenRoutes(app, { store }) {
    app.get('/employee-info', (c) => c.json({ employee: cardOf(personOf(c, store, 'EMPLOYEE_INFO')) }))
    app.get('/subcontractor-employee-info', (c) => {
      const employee = cardOf(personOf(c, store, 'SUBCONTRACTOR_EMPLOYEE_INFO'))
      // The person must have a `subcontractorRef`. If the firm itself is not found, the card and
      // jobs are still sent.
      const firm = store.get('subcontractor', (employee.subcontractorRef as Reference)._id)
      return c.json({
        employee,
        subcontractor: firm && { _id: firm._id, name: firm.name, state: firm.state },
        jobs: currentJobsOf(store, employee._id),
      })
    })
    // Registered with and without the trailing slash, and open to both kinds of token.
    app.on('GET', ['/img', '/img/'], (c) =>
      answerPhoto(c, store, personOf(c, store, 'EMPLOYEE_INFO', 'SUBCONTRACTOR_EMPLOYEE_INFO')._id),
    )
  },
})
