import type { Address } from '@/core/companies/company'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import type { RiskScoring } from '../scoring/riskScoring'

export const preventiveClass = 'com.halvestor.tulan.model.preventive.PreventiveAction'

/** What the `type` of a reference to an action can be. */
export const preventiveTypes = ['PREVENTIVE_ACTION', '.PreventiveAction', preventiveClass]

/** An action is done directly, or as a process of action items. */
export type Behaviour = '.ActionBehaviour' | '.ProcessBehaviour'
export type TimeUnit = 'HOUR' | 'DAY' | 'WEEK' | 'MONTH'

/** A corrective or preventive action. */
export interface Preventive extends TulanRecord {
  description?: string
  cpaType?: 'UNDEFINED' | 'CORRECTIVE' | 'PREVENTIVE'
  capaBehaviour?: { _class?: Behaviour }
  /** "Suspended" and "Canceled" come only from imports. */
  state?: 'Open' | 'AwaitingTaskCompletion' | 'Completed' | 'Suspended' | 'Canceled'
  findingDate?: number | null
  dueDate?: number | null
  completionDate?: number | null
  completionNotes?: string[]
  /** Working time. */
  durationInMilliseconds?: number
  durationAmount?: number
  durationTimeUnit?: TimeUnit
  durationAmountUnit?: string
  departmentRef?: EntityReference
  locationRef?: EntityReference
  zoneRef?: EntityReference
  zoneRefs?: EntityReference[]
  address?: Address
  geolocation?: object
  supervisingUserRef?: EntityReference
  /** The form edits the first. */
  assigneeRefs?: EntityReference[]
  stakeholderRefs?: EntityReference[]
  riskScoring?: RiskScoring
  rootCauseIsRequired?: boolean
  /** Empty while a new analysis is being entered. */
  rootCauseAnalysisRef?: Partial<EntityReference>
  includeInActivityReport?: boolean
  temporary?: boolean
  domainContext?: string | null
  tags?: NamedEntry[]
  channel?: string
  origin?: string
}

/** How a host sets up the form of an action. */
export interface PreventiveFormOptions {
  /** Join the action's own `stemmingEntityRefs` at the save; a function is asked only then. */
  stemmerRefs?: readonly EntityReference[] | (() => readonly (EntityReference | null | undefined)[])
  /** That of the host's own record: the action is for it until the user chooses another. */
  attachedDepartmentRef?: EntityReference | null
  /** The preselected scoring method. */
  method?: string
  /** The action belongs to an open task, and counts once that is completed; a function is asked only at the save. */
  isAwaitingTaskCompletion?: boolean | (() => Promise<boolean>)
  defaultShowInPlan?: boolean
  hideTitle?: boolean
  hideScore?: boolean
  /** Without the switch that demands a root-cause analysis. */
  hideRootCause?: boolean
}

export const preventiveRef = (action: Preventive): EntityReference =>
  createReference(action, 'PREVENTIVE_ACTION')

export const isProcess = ({ capaBehaviour }: Preventive): boolean =>
  capaBehaviour?._class === '.ProcessBehaviour'
