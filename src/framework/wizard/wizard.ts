import type { ModuleCondition } from '@/catalog'
import type { TulanRecord } from '@/core/records/types'
import type { ViewComponent } from '../router/stateDef'

/** The key of a text, or a function that gives the finished text. */
export type StepText = string | (() => string)

export interface WizardStep {
  /** By which state data leaves the step out or changes it. */
  id?: string
  /** On the step's pill. */
  name: StepText
  /** The heading above its content. */
  desc?: StepText
  /** A state below the wizard's own, whose view is the content. */
  stateName?: string
  /** The content of a step without a state. */
  view?: ViewComponent
  /** Props of `view`. */
  props?(): Record<string, unknown>
  /** "bypass": moving on submits nothing. */
  submit?: 'bypass'
  /** The record form in the step shows no buttons: moving on saves it and gives it as `entity`. */
  disableActions?: boolean
  /** The step is only there for users with these modules. */
  module?: ModuleCondition
  /** A last page with nothing to submit; reaching it completes the wizard. */
  noop?: boolean
}

export interface Wizard {
  /** A finished text. */
  name: string
  steps: WizardStep[]
  /** It had ended before it was opened, so it offers no move. */
  completed?: boolean
}

/** What a step hands to the wizard's host. Hosts add their own fields by `declare module`. */
export interface StepPayload {
  /** The record that the step has saved. */
  entity?: TulanRecord
}

export interface WizardStateData {
  /** Ids of the steps that are left out. */
  wizardExcludedSteps?: string[]
  /** Fields that replace those of a step, by its id. */
  wizardConf?: Record<string, Partial<WizardStep>>
  /** As the step's field of this name. */
  disableActions?: boolean
}

declare module '@/framework/router/stateDef' {
  interface StateData extends WizardStateData {}
}

/** The steps that a user goes through. */
export const prepareSteps = (
  steps: readonly WizardStep[],
  { wizardExcludedSteps = [], wizardConf = {} }: WizardStateData,
  isModuleEnabled: (module: ModuleCondition) => boolean,
): WizardStep[] =>
  steps
    .filter(({ module }) => !module || isModuleEnabled(module))
    .filter(({ id = '' }) => !wizardExcludedSteps.includes(id))
    .map((step) => ({ ...step, ...wizardConf[step.id ?? ''] }))
