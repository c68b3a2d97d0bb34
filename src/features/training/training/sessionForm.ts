import { inject, type InjectionKey, provide } from 'vue'
import type { Company, CompanyRecord } from '@/core/companies/company'
import type { Job } from '@/core/companies/job'
import type { Read } from '@/core/read/useRead'
import type { EntityReference } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { NextStep } from '@/framework/states/callToAction'
import type { SessionSpec, TrainingSession } from './trainingSession'

/** The parts of the form, which open and close. */
export type SessionStep =
  | 'session'
  | 'trainers'
  | 'companies'
  | 'content'
  | 'attendees'
  | 'successfulAttendees'

/** Employees of the session's companies, by what the chosen trainings mean to them. */
export interface EmployeeTrainingClassificationMap {
  allEmployees?: Employee[]
  restrictToRequired?: Employee[]
  restrictToNonTrained?: Employee[]
  restrictToTrained?: Employee[]
}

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

/** How a section takes part in every save of the session. */
export interface SessionWriter {
  /** Lower numbers write first; each is awaited. */
  order: number
  /** Writes what the section holds into the session. A rejection keeps the session from being saved. */
  write(session: TrainingSession): unknown
}

export interface SpecsChange {
  added: readonly SessionSpec[]
  removed: readonly SessionSpec[]
  /** The minutes came with the trainings, from another session: only the end follows them. */
  keepsDurations?: boolean
}

/** A training session on its page, as all sections of that page see it. */
export interface SessionForm {
  readonly screen: EntityDetail<TrainingSession>
  /** Fields are bound to it. It always stands for the current record. */
  readonly trainingSession: TrainingSession
  /** The first of the session's companies, with its jobs. */
  readonly company: Company
  /** Those that the user may choose. */
  readonly companies: readonly CompanyRecord[]
  /** The company's job for trainings, the user's own first: the trainer is proposed from it. */
  readonly relatedJob: Job | undefined

  readonly isNew: boolean
  readonly beingEdited: boolean
  /** The user chooses who has passed; the record itself need not be edited. */
  readonly isBeingCompleted: boolean
  /** Was completed while this page was open. */
  readonly justCompleted: boolean
  readonly trainingEndDateIsInPast: boolean
  /** It starts tomorrow or later. */
  readonly isOfFutureDate: boolean

  readonly allTrainingSpecs: readonly SessionSpec[]
  /** Those that are still given when the session ends. */
  readonly selectableTrainingSpecs: readonly SessionSpec[]
  readonly selectedTrainingSpecs: readonly SessionSpec[]
  /** Replaces the choice as the user would: what can't be given is refused and told. */
  chooseSpecs(specs: readonly SessionSpec[]): void
  /** Takes over trainings and minutes of another session. */
  chooseAsIn(session: TrainingSession): void
  /** After each choice of the user, and never when the form is put back. */
  onSpecsChosen(listener: (change: SpecsChange) => void): () => void
  /** The longest minimum of the chosen trainings, or 10: below it the user is warned. */
  readonly minTrainingDurationInMinutesForAlert: number

  /** The attendees. Assign a new list; who is taken out has not passed either. */
  selectedEmployees: readonly Employee[]
  /** Those of them who have passed. */
  successfulEmployees: readonly Employee[]
  /** All others. */
  readonly failedEmployees: readonly Employee[]
  /** Read while the form is edited, again whenever companies, trainings or the start change. */
  readonly employeeTrainingClassificationMap: Read<EmployeeTrainingClassificationMap>
  /** Opens the form at the attendees. */
  chooseAttendees(): Promise<void>
  /** Lets the user say who has passed; first who attends, when nobody does yet. */
  beginCompleteSession(): Promise<void>
  /** Asks first when nobody has passed. The server then makes training logs and certificates. */
  completeSession(): Promise<void>
  /** Everybody has passed. */
  completeAllSuccessful(): Promise<void>

  /** Rows of the trainers' section, edited in place; those of a stored session are there from the start. */
  readonly trainers: Trainer[]
  /** The trainers as references: each chosen training is given by one of them. */
  assigneeRefs: readonly EntityReference[]

  isOpen(step: SessionStep): boolean
  /** Opens a step of the page and takes the user there. */
  open(step: SessionStep): Promise<void>
  close(step: SessionStep): void
  /** Says with `isComplete` whether its fields are valid, and shows the first that isn't. */
  registerStep(step: SessionStep, isComplete: () => Promise<boolean>): void
  isComplete(step: SessionStep): Promise<boolean>

  /** Takes part in every create, update and completion; returns the function that ends it. */
  joinSave(writer: SessionWriter): () => void
  /** Made at the first call and kept as long as the page, for what several sections need. */
  share<Value>(key: InjectionKey<Value>, create: () => Value): Value
  /** Buttons of the panel that follows the creation, beside the page's own. */
  readonly steps: readonly NextStep[]
  offerSteps(steps: () => NextStep[]): void
}

const key: InjectionKey<SessionForm> = Symbol('training session')

export const provideTrainingSession = (form: SessionForm): void => provide(key, form)

/**
 * The session's page, for the sections on it.
 *
 * @example
 * const form = useTrainingSession()
 * form.joinSave({ order: 20, write: (session) => (session.assigneeRefs = references()) })
 */
export const useTrainingSession = (): SessionForm => inject(key)!

declare module '@/framework/sections/sections' {
  // Each is mounted as long as the page, also while its step is closed; `useTrainingSession` gives the rest.
  interface SectionPlaces {
    /** Dates and minutes, at the top of the first step. */
    'training.duration': object
    'training.trainers': object
    /** In the card of each chosen training. */
    'training.specDuration': { trainingSpec: SessionSpec }
    /** Below these cards: what certificates say. */
    'training.descriptions': object
    'training.attendees': object
    'training.successfulAttendees': object
    /** Buttons in the header. */
    'training.actions': object
  }
}
