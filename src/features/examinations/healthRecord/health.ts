import type { Read } from '@/core/read/useRead'
import type { EntityReference } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import type { EntityDetail, SavePart } from '@/framework/records/entityDetail'
import type { NextStep } from '@/framework/states/callToAction'
import type { Answers } from '../healthVital/healthVital'
import type { CompletionRight } from './healthDataStateService'
import type { HealthDraft } from './healthDraft'
import type { HealthRecord } from './healthRecord'
import type { AssessmentResult, PermitDecision } from './healthRules'

/** What is stored after a health record, each in a request of its own. */
export type HealthPart =
  | 'tests'
  | 'permits'
  | 'exposure'
  | 'report'
  | 'prescription'
  | 'referral'
  | 'vitals'
  /** Asks about permits that are missing, when all else is stored. */
  | 'permitCheck'

/** Tests that the employee's exposure calls for. */
export type TestFlag = 'urineTest' | 'hearingTest' | 'bloodTest' | 'radiologyTest' | 'respiratoryTest'

/** A record that is made, edited and stored with a health record; see `useSubRecord`. */
export interface SubRecord<Kind extends HealthRecord = HealthRecord> {
  /** Fields are bound to it while `isPresent`. */
  readonly record: Kind
  readonly screen: EntityDetail<Kind>
  readonly isPresent: boolean
  readonly isShown: boolean
  /** The stored one, or null; read when the page opens. */
  readonly read: Read<Kind | null>
  /** Makes the one that the page begins with, if there is one. */
  readonly first: Read<boolean>
  /** Makes the record or drops it; a stored one is deleted once the user has agreed. */
  switchTo(on: boolean, fields?: Partial<Kind>): Promise<void>
  /** Stores it apart from the page's save. */
  store(fields: Partial<Kind>): Promise<void>
}

/** A health record on its page, as the sections for what belongs to it see it. */
export interface Health<Kind extends HealthRecord = HealthRecord> {
  readonly screen: EntityDetail<Kind>
  readonly record: Kind
  readonly employee: Employee
  /** Missing for a record that needs no completion. */
  readonly completionRight?: CompletionRight
  /** Stored and completed: may be printed, sent by e-mail and reported. */
  readonly isCompleted: boolean
  /** Missing where the button says what it always does. */
  readonly saveLabel?: string
  /** The company's physicians, for a user who has to name one. */
  readonly doctors: Read<EntityReference[]>
  readonly mustNameDoctor: boolean

  /** Where a part stands in the save, and its name when that fails: for `screen.register` and `withHost`. */
  part(name: HealthPart): Pick<SavePart<Kind>, 'order' | 'name'>
  /** False while a choice in the form hides it: what was entered there stays, and isn't stored. */
  isShown(name: HealthPart): boolean
  readonly subRecords: ReadonlyMap<HealthPart, SubRecord>
  addSubRecord(part: HealthPart, subRecord: SubRecord): void
  /** For the origins of what is made from this record. Only once it is stored. */
  createReference(): EntityReference

  /** The measures that a new questionnaire began with: the user may type before all sections are there. */
  givenAnswers?: Answers

  /** Missing on pages that keep no drafts. */
  readonly draft?: HealthDraft
  /** Called when the record was deleted, or given up before it was stored. */
  onGone(action: () => unknown): void

  /** The permits for kinds of work as they are chosen now. */
  readonly permits: readonly PermitDecision[]
  announcePermits(permits: readonly PermitDecision[]): void
  /** Sets the result as if the user had chosen it, with the texts that follow from it. */
  decide(result: AssessmentResult): void
  /**
   * Restricts the result of a new record while a permit is denied, and tells the user. What the user had chosen
   * comes back when none is.
   */
  decideByPermits(permits: readonly PermitDecision[]): void
  /** The tests that the user's last entry speaks of: a new list each time. */
  readonly impliedTests: readonly TestFlag[]
  implyTests(flags: readonly TestFlag[]): void
  /** The employee's health summary stands beside the form. */
  readonly isSummaryOpen: boolean
  showSummary(isOpen: boolean): void

  /** Buttons of the panel that follows the first save: the prescription's, the report's, then all others. */
  readonly steps: readonly NextStep[]
  offerSteps(steps: () => NextStep[], of?: HealthPart): void

  /** Stores the record itself once more, for a part that has changed it after it was stored. */
  storeAgain(): Promise<void>
  /** Takes over what the server has by now; what is being edited stays as it is. */
  readAgain(): Promise<void>
}

export interface HealthPlaceProps {
  health: Health
}

declare module '@/ui/events' {
  interface AppEvents {
    /** The routine medication or other health data of the employee on the page. */
    'employee-health-record-changed': undefined
  }
}

declare module '@/framework/sections/sections' {
  // Pages of health records have those of these places that fit their kind.
  interface SectionPlaces {
    /** Buttons in the header. */
    'health.actions': HealthPlaceProps
    /** Above the fields. */
    'health.notices': HealthPlaceProps
    /** The employee's summary, beside the form or below it. */
    'health.summary': HealthPlaceProps
    /** In the header: opens and closes it. */
    'health.summaryButton': HealthPlaceProps
    /** Above the diagnoses, for what fills them in. */
    'health.diagnoses': HealthPlaceProps
    'health.prescription': HealthPlaceProps
    'health.report': HealthPlaceProps
    'health.referral': HealthPlaceProps
    'health.vitals': HealthPlaceProps
    'health.permits': HealthPlaceProps
    'health.exposure': HealthPlaceProps
    /** Below the form of a stored record: what the ministry's system has answered. */
    'health.ministry': HealthPlaceProps
  }
}
