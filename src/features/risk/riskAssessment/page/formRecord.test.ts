/*
 * Checks the functions that build and compare form records, without a server. New forms run
 * through `newFilledForm`, `fieldsOf` and `withFields` in one go, so the table states the finished
 * record and not the result of each step. The remaining tests cover the choice of a date, what a
 * loaded form keeps and which revision replaces an archived one.
 */
import { expect, test } from 'vitest'
import type { FilledForm } from '../tree/form'
import {
  fieldsOf,
  type FormPlace,
  newFilledForm,
  revisionDateOf,
  successorOf,
  withFields,
} from './formRecord'

test('the revision date is the first of its five sources that is set', () => {
  // The order of the properties is the order of precedence, and the slices below rely on it.
  const form: FilledForm = {
    userSpecifiedCreationDate: 1,
    lastModificationDate: 2,
    previousRevisionCreationDate: 3,
    initialRevisionCreationDate: 4,
    creationDate: 5,
  }
  // Each round drops one more source from the front: with `from` at 2 the dates 3, 4 and 5 are
  // left, and 3 is expected.
  const dates = [0, 1, 2, 3, 4].map((from) =>
    revisionDateOf(Object.fromEntries(Object.entries(form).slice(from))),
  )
  expect(dates).toEqual([1, 2, 3, 4, 5])
})

const company = { _id: 'c1', name: 'Mill' }
const companyRef = { ...company, type: 'COMPANY' }
const task = { _id: 't1', name: 'Assess', companyId: 'c1', companyName: 'Mill' }
const ofDepartment = { ...task, departmentId: 'd1', departmentName: 'Press' }

// The last column holds only what the place adds. The plain task comes with a company too, yet
// expects no `entityRef`, since it has no department.
test.each<[string, FormPlace, object]>([
  ['nothing', {}, {}],
  ['a company', { company }, { companyRefs: [companyRef], entityRef: companyRef }],
  ['a task', { task, company }, { companyRefs: [companyRef], taskRef: task }],
  [
    "a department's task",
    { task: ofDepartment },
    {
      companyRefs: [companyRef],
      taskRef: ofDepartment,
      entityRef: { type: 'DEPARTMENT', _id: 'd1', name: 'Press' },
    },
  ],
  [
    'a zone and a location',
    { zone: { _id: 'z1', name: 'Hall' }, location: { _id: 'l1', name: 'North' } },
    {
      zoneRefs: [{ _id: 'z1', name: 'Hall', type: 'com.halvestor.tulan.model.company.Zone' }],
      locationRef: { _id: 'l1', name: 'North', type: 'com.halvestor.tulan.model.company.Location' },
    },
  ],
])('a new form opened for %s', (_name, place, expected) => {
  // `toEqual` ignores undefined properties, so a missing zone or owner need not be listed.
  expect(withFields(newFilledForm({ _id: 'T' }, place), fieldsOf(undefined, place))).toEqual({
    templateRef: { _id: 'T' },
    operationReferences: [],
    userSpecifiedCreationDate: expect.any(Number),
    ...expected,
  })
})

test("a loaded form keeps its own company and tenant on another company's page", () => {
  const loaded = { _id: 'f1', ownerId: 'own', companyRefs: [{ _id: 'c2' }] }
  // The place and the last argument both offer other values, and neither may replace those of the
  // record.
  expect(withFields(loaded, fieldsOf(loaded, { company }), 'other')).toMatchObject(loaded)
})

test.each<[FilledForm, string | undefined]>([
  [{ archived: true, revisionNumber: 2 }, 'third'],
  [{ archived: true, revisionNumber: 3 }, undefined],
  [{ archived: true }, undefined],
  [{ revisionNumber: 2 }, undefined],
])('%o was replaced by %s', (form, id) => {
  // Two revisions share the highest number, so the expected `third` also proves that the first of
  // equals wins.
  const revisions = [
    { _id: 'third', revisionNumber: 3 },
    { revisionNumber: 2 },
    { _id: 'twin', revisionNumber: 3 },
  ]
  expect(successorOf(form, revisions)?._id).toBe(id)
})
