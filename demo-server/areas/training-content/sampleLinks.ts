/*
 * Lists demo addresses and seeds the tokens that make them work. The last part of each address is
 * the token string issued below, so the two must be changed together. The seed has to run after
 * the quiz results and job training specs, because it picks its people by them.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { daysAgo } from '../../seed/random.ts'
import { trainingSpecsOf } from '../subcontractors/workerTrainings.ts'
import { issueToken } from '../../session/contentTokens.ts'

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** Addresses of the token page that open without an account. */
export const sampleLinks = [
  { address: 'tokened#/employee-training/sample-trainee', about: 'an employee takes their online trainings' },
  { address: 'tokened#/employee-training/sample-expired', about: 'the same after the link has expired' },
  { address: 'tokened#/employee-info/sample-employee', about: 'who an employee is' },
  {
    address: 'tokened#/subcontractor-employee-info/sample-worker',
    about: "who a subcontractor's employee is",
  },
  {
    address: 'tokened#/subcontractor-employee-training/sample-worker-training',
    about: "a subcontractor's employee takes the trainings of their jobs",
  },
]

export default defineArea({
  seeds: {
    contentTokens: {
      after: ['quizResults', 'jobTrainingSpecs'],
      fill({ store, sites }) {
        const [{ employees }] = sites
        const hasTaken = new Set(store.all('quiz').map(({ relatedActor }) => idOf(relatedActor)))
        // The last employee of the first site with no quiz on record, so that the sample link
        // starts with quizzes untaken. Seeding needs at least one such employee.
        const trainee = employees.findLast(({ _id }) => !hasTaken.has(_id))!
        // Somebody without training specs would leave the worker's training link with none to
        // show.
        const worker = store
          .all('subcontractor-employee')
          .find((one) => trainingSpecsOf(store, one).length > 0)!
        // A negative count lies ahead: about ten years from now.
        const expires = daysAgo(-3650)
        issueToken(store, { type: 'EMPLOYEE_TRAINING', person: trainee, expires, token: 'sample-trainee' })
        // Same person and type as the first token; only the expiry, a day ago, differs.
        issueToken(store, {
          type: 'EMPLOYEE_TRAINING',
          person: trainee,
          expires: daysAgo(1),
          token: 'sample-expired',
        })
        issueToken(store, { type: 'EMPLOYEE_INFO', person: trainee, expires, token: 'sample-employee' })
        issueToken(store, {
          type: 'SUBCONTRACTOR_EMPLOYEE_INFO',
          person: worker,
          expires,
          token: 'sample-worker',
        })
        issueToken(store, {
          type: 'SUBCONTRACTOR_EMPLOYEE_TRAINING',
          person: worker,
          expires,
          token: 'sample-worker-training',
        })
      },
    },
  },
})
