import { inject, type InjectionKey, onScopeDispose } from 'vue'
import type { Read } from '@/core/read/useRead'
import type { StepPayload } from './wizard'

export interface StepOptions {
  /** Stores what the step has gathered. A rejection keeps the user on the step, who may try again. */
  submit?(): StepPayload | void | Promise<StepPayload | void>
  /** The frame waits while this loads, and doesn't move on after it failed. */
  read?: Pick<Read<unknown>, 'isLoading' | 'hasFailed'>
  /** A condition for moving on, beyond the step's `html-form-element`s being valid. */
  isValid?(): boolean
}

export interface StepHost {
  register(options: StepOptions): () => void
  nextStep(): Promise<void>
}

export const stepHostKey: InjectionKey<StepHost> = Symbol('wizard')

/**
 * Makes a component take part in the wizard around it; `nextStep` does what the frame's button does.
 *
 * @example
 * const contracts = useRead(readContracts)
 * const { nextStep } = useWizardStep({ read: contracts, submit: async () => ({ entity: await createJob() }) })
 */
export function useWizardStep(options: StepOptions = {}): Pick<StepHost, 'nextStep'> {
  const host = inject(stepHostKey)
  if (!host) throw new Error('A wizard step needs a wizard frame around it')
  onScopeDispose(host.register(options))
  return { nextStep: host.nextStep }
}
