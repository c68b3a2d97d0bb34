/*
 * Checks the way of trainers from stored references to form rows and back, and what then lands in
 * the session. Two in-house people and one outsourced one serve all tests, and the last test
 * writes twice into the same session to show what a change of trainer takes away.
 */
import { expect, test } from 'vitest'
import type { EntityReference } from '@/core/records/types'
import type { TrainingSession } from '../training/trainingSession'
import {
  assignTrainers,
  getTrainersAsAssigneeRefs,
  type Trainer,
  trainersOf,
  writeTrainers,
} from './trainers'

const ada: EntityReference = { _id: 'a', name: 'Ada', type: 'MANAGING_USER' }
const can: EntityReference = { _id: 'c', name: 'Can', type: 'EMPLOYEE' }
const derya: EntityReference = {
  _id: '1',
  name: 'Derya',
  type: 'com.halvestor.tulan.model.OutsourceAssignee',
}

test('stored trainers come back as they were, and rows that name nobody count for nothing', () => {
  // Neither of the current in-house types, but without "outsource" in its type it still becomes an
  // in-house row.
  const older = { _id: 'o', name: 'Old', type: '.ManagingUser' }
  const rows = trainersOf({ assigneeRefs: [ada, can, derya, older] })
  expect(rows.map((row) => row.class)).toEqual(['.UserTrainer', '.UserTrainer', '.Trainer', '.UserTrainer'])
  // No class, in-house without a user, and from outside without an _id: each is dropped.
  const unfinished: Trainer[] = [{}, { class: '.UserTrainer', _id: '2' }, { class: '.Trainer', user: ada }]
  expect(getTrainersAsAssigneeRefs([...rows, ...unfinished])).toEqual([ada, can, derya, older])
  expect(trainersOf({ assigneeRefs: null as never })).toEqual([])
})

test.each([
  ['a single trainer gives them all', [can], ['c', 'c', 'c']],
  ['of several, each keeps its own', [ada, can], ['a', undefined, undefined]],
  ['nobody', [], [undefined, undefined, undefined]],
])('%s', (_, trainers, expected) => {
  const entry = (assigneeRef?: EntityReference) => ({ duration: 1, categoryDurations: [], assigneeRef })
  // With Ada and Can as trainers, x keeps Ada, y loses Derya, who isn't among them, and z stays
  // without anybody.
  const session: TrainingSession = { specDurations: { x: entry(ada), y: entry(derya), z: entry() } }
  assignTrainers(session, trainers)
  expect(Object.values(session.specDurations!).map(({ assigneeRef }) => assigneeRef?._id)).toEqual(expected)
})

test('the first trainer is responsible when in-house, otherwise the user', () => {
  const organisers = { user: can, tenant: 'Tenant' }
  const info = { organizer: 'Kuzey', occupation: 'Nurse' }
  // Key 1 is Derya's id; key 2 belongs to no trainer and has to go.
  const session: TrainingSession = { organizer: 'Before', externalAssigneeInfo: { 1: info, 2: {} } }
  writeTrainers(session, trainersOf({ assigneeRefs: [derya] }), [{ _id: 'x' }], organisers)
  expect(session).toMatchObject({
    assigneeRefs: [derya],
    supervisingUserRef: can,
    organizer: 'Before',
    specDurations: { x: { assigneeRef: derya, externalAssigneeInfo: { 1: info } } },
  })
  // An exact comparison, because toMatchObject would let a leftover key 2 pass.
  expect(session.externalAssigneeInfo).toEqual({ 1: info })

  writeTrainers(session, trainersOf({ assigneeRefs: [ada] }), [{ _id: 'x' }], organisers)
  expect(session).toMatchObject({ supervisingUserRef: ada, organizer: 'Tenant' })
  // Derya's details have left the training together with her.
  expect(session.specDurations!.x).toEqual({ duration: 0, categoryDurations: [], assigneeRef: ada })
})
