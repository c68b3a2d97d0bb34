import type { EntityReference } from '@/core/records/types'
import type { SessionSpec, TrainingSession } from '../training/trainingSession'

/** A row of the form's list of trainers. */
export interface Trainer {
  /** In-house or from outside; empty until the user has said which. */
  class?: '' | '.UserTrainer' | '.Trainer'
  /** The person, when in-house. */
  user?: EntityReference
  /** Name and identity number of someone from outside. */
  name?: string
  _id?: string
}

const outsourced = 'com.halvestor.tulan.model.OutsourceAssignee'
export const isOutsourced = ({ type }: EntityReference) => !!type?.toLowerCase().includes('outsource')

/** A stored trainer as a row of the form. Older types of users and employees are in-house too. */
function trainerOf(stored: EntityReference): Trainer {
  const { _id, type, name } = stored
  return isOutsourced(stored)
    ? { class: '.Trainer', _id, name }
    : { class: '.UserTrainer', user: { _id, type, name } }
}

export const trainersOf = ({ assigneeRefs }: TrainingSession): Trainer[] =>
  (assigneeRefs ?? []).map(trainerOf)

/** Of the rows that say who it is. */
export const getTrainersAsAssigneeRefs = (trainers: readonly Trainer[]): EntityReference[] =>
  trainers.flatMap((trainer): EntityReference[] => {
    const { user, name, _id } = trainer
    if (trainer.class === '.UserTrainer')
      return user ? [{ _id: user._id, name: user.name, type: user.type }] : []
    return trainer.class === '.Trainer' && _id ? [{ name, type: outsourced, _id }] : []
  })

/** Each training keeps its trainer as long as that one is there; a single trainer gives them all. */
export function assignTrainers(
  { specDurations = {} }: TrainingSession,
  trainers: readonly EntityReference[],
): void {
  const single = trainers.length === 1 ? trainers[0] : undefined
  for (const entry of Object.values(specDurations)) {
    const trainer = trainers.find(({ _id }) => _id === entry.assigneeRef?._id) ?? single
    if (trainer) entry.assigneeRef = trainer
    else delete entry.assigneeRef
  }
}

interface Organisers {
  /** The signed-in user. */
  user: EntityReference
  /** The tenant's name. */
  tenant?: string
}

/** Writes who gives the session, who is responsible for it, and what is known of trainers from outside. */
export function writeTrainers(
  session: TrainingSession,
  rows: readonly Trainer[],
  specs: readonly SessionSpec[],
  { user, tenant }: Organisers,
): void {
  const trainers = getTrainersAsAssigneeRefs(rows)
  session.assigneeRefs = trainers
  const [first] = rows[0] ? getTrainersAsAssigneeRefs([rows[0]]) : []
  if (first && !isOutsourced(first)) {
    session.supervisingUserRef = first
    session.organizer = tenant ?? session.organizer
  } else session.supervisingUserRef = user

  session.specDurations ??= {}
  for (const { _id = '' } of specs) session.specDurations[_id] ??= { duration: 0, categoryDurations: [] }
  assignTrainers(session, trainers)
  // What was typed for somebody who isn't a trainer any more goes with them.
  const known = session.externalAssigneeInfo ?? {}
  const infos = trainers.flatMap((trainer) => {
    const info = isOutsourced(trainer) && known[trainer._id]
    return info ? [[trainer._id, info] as const] : []
  })
  if (session.externalAssigneeInfo) session.externalAssigneeInfo = Object.fromEntries(infos)
  for (const entry of Object.values(session.specDurations)) {
    const own = infos.find(([id]) => id === entry.assigneeRef?._id)
    if (own) entry.externalAssigneeInfo = Object.fromEntries([own])
    else delete entry.externalAssigneeInfo
  }
}
