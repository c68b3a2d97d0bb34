import { inject, type InjectionKey, provide } from 'vue'
import type { Company, CompanyRecord } from '@/core/companies/company'
import type { Job } from '@/core/companies/job'
import type { Read } from '@/core/read/useRead'
import type { EntityReference } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { NextStep } from '@/framework/states/callToAction'
import type { Trainer } from '../trainers/trainers'
import type { SessionSteps } from './sessionSteps'
import type { SessionSpec, TrainingSession } from './trainingSession'
import type { EmployeeTrainingClassificationMap } from './trainingService'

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

/** What the page shows. */
export type SessionStage =
  /** A summary, and what comes next: the session has just been planned. */
  | 'created'
  /** The form, also of a new session. */
  | 'edited'
  /** The choice of those who have passed. */
  | 'completing'
  | 'viewed'

/** A training session on its page, as all sections of that page see it. */
export interface SessionForm {
  readonly screen: EntityDetail<TrainingSession>
  /** Fields are bound to it. It always stands for the current record. */
  readonly trainingSession: TrainingSession
  /** The first of the session's companies, with its jobs. */
  readonly company: Company
  /** Those that the user may choose. */
  readonly companies: readonly CompanyRecord[]
  /** The place follows the first of them until another is typed. Who belongs to one that is taken out attends no more. */
  chooseCompanies(companies: readonly EntityReference[]): void
  /** The company's job for trainings, the user's own first: the trainer is proposed from it. */
  readonly relatedJob: Job | undefined

  readonly isNew: boolean
  readonly beingEdited: boolean
  readonly steps: SessionSteps
  readonly stage: SessionStage
  readonly trainingEndDateIsInPast: boolean
  /** It starts tomorrow or later. */
  readonly isOfFutureDate: boolean

  readonly allTrainingSpecs: readonly SessionSpec[]
  /** Those that are still given when the session ends. */
  readonly selectableTrainingSpecs: readonly SessionSpec[]
  readonly selectedTrainingSpecs: readonly SessionSpec[]
  /** Replaces the choice as the user would: what can't be given is refused and told. */
  chooseSpecs(specs: readonly SessionSpec[]): void
  /** Takes over minutes and trainings of another session, as far as they are still offered. */
  chooseAsIn(session: TrainingSession): void
  /** After each choice of the user, and never when the form is put back. */
  onSpecsChosen(listener: (change: SpecsChange) => void): () => void
  /** The longest minimum of the chosen trainings, or 10: below it the user is warned. */
  readonly minTrainingDurationInMinutesForAlert: number

  /** Rows of the trainers' section, edited in place; those of a stored session are there from the start. */
  readonly trainers: Trainer[]
  /** The trainers as references: each chosen training is given by one of them. */
  readonly assigneeRefs: readonly EntityReference[]

  /** The attendees. Assign a new list; who is taken out has not passed either. */
  selectedEmployees: readonly Employee[]
  /** Read while the form is edited, again whenever companies, trainings or the start change. */
  readonly employeeTrainingClassificationMap: Read<EmployeeTrainingClassificationMap>
  /** Opens the form at the attendees. */
  chooseAttendees(): Promise<void>

  /** Those of the attendees who have passed. */
  successfulEmployees: readonly Employee[]
  /** All others. */
  readonly failedEmployees: readonly Employee[]
  /** The user says who has passed, or first who attends; the record itself need not be edited. */
  readonly isBeingCompleted: boolean
  /** Was completed while this page was open. */
  readonly justCompleted: boolean
  beginCompleteSession(): Promise<void>
  /** Asks first when nobody has passed. The server then makes training logs and certificates. */
  completeSession(): Promise<void>
  /** Everybody has passed. */
  completeAllSuccessful(): Promise<void>

  /** Takes part in every create, update and completion; returns the function that ends it. */
  joinSave(writer: SessionWriter): () => void
  /** Sections add the buttons that they offer once the session has been planned. */
  readonly nextSteps: (() => NextStep[])[]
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
