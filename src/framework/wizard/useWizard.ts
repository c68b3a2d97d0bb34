import { computed, onScopeDispose, provide, ref, shallowReactive, watch } from 'vue'
import { missingPartKey } from '@/core/lazyPart'
import { page } from '@/core/page'
import { viewer } from '@/core/session/viewer'
import { attempt, useAttempt } from '@/ui/attempt'
import { provideRecordForm } from '../fields/form'
import { useFormFields } from '../fields/formFields'
import { recordStepKey } from '../records/recordStep'
import { useNavigation, useRouter, useState } from '../router/router'
import { stepHostKey, type StepOptions } from './useWizardStep'
import { prepareSteps, type StepPayload, type Wizard, type WizardStep } from './wizard'

export interface WizardHost {
  wizard: Wizard
  /** Awaited before the next step is shown; a rejection keeps the user on this one. */
  onStepCompleted?(step: WizardStep, payload: StepPayload | undefined): unknown
  /** The last step that has something to do is completed. */
  onCompleted?(): unknown
}

/** Where a wizard stands and how it moves; the steps inside find it by injection. */
export function useWizard(host: WizardHost) {
  const state = useState()
  const { stateRegistry } = useRouter()
  const dataOf = (step?: WizardStep) =>
    step?.stateName ? stateRegistry.get(step.stateName)?.data : undefined
  const steps = prepareSteps(
    host.wizard.steps,
    dataOf(host.wizard.steps[0]) ?? state.data,
    (module) => !!viewer()?.isModuleEnabled(module),
  )

  const index = ref(0)
  const currentStep = computed(() => steps[index.value]!)
  const completed = ref(!!host.wizard.completed)
  const fields = useFormFields()
  const parts = shallowReactive(new Set<StepOptions>())
  const { isRunning, run } = useAttempt()
  const some = (test: (part: StepOptions) => boolean | undefined) => [...parts].some(test)

  const isWaiting = computed(() => isRunning.value || some(({ read }) => read?.isLoading))
  const isBlocked = computed(
    () =>
      !!fields.unfinished.value.length ||
      some(({ read, isValid }) => read?.hasFailed || isValid?.() === false),
  )

  function follow(): void {
    const shown = steps.findIndex(({ stateName }) => stateName === state.name)
    if (shown >= 0) index.value = shown
  }
  watch(() => state.name, follow, { immediate: true })

  const { isLeft, go } = useNavigation()

  /**
   * False when the user rather stays, as for something unsaved on the step. Steps stay out of the browser's history, so
   * that its Back button can't return into a finished wizard.
   */
  async function show(wanted: number): Promise<boolean> {
    if (isLeft() || page.stateBeingChanged) return true
    const stateName = steps[wanted]?.stateName
    if (!stateName) index.value = wanted
    else if (stateName !== state.name) return go(stateName, { action: null }, { replace: true })
    return true
  }

  async function submit({ submit: kind, noop }: WizardStep): Promise<StepPayload | undefined> {
    if (kind === 'bypass' || noop) return undefined
    let payload: StepPayload | undefined
    for (const part of Array.from(parts)) {
      const given = await part.submit?.()
      if (given) payload = { ...payload, ...given }
    }
    return payload
  }

  async function completeStep(): Promise<void> {
    const step = currentStep.value
    const next = index.value + 1
    if (!(await fields.check())) return
    const payload = await submit(step)
    await host.onStepCompleted?.(step, payload)
    if (next < steps.length && !(await show(next))) return
    if (next === steps.length || (next === steps.length - 1 && steps[next]!.noop)) {
      completed.value = true
      void attempt(() => host.onCompleted?.())
    }
  }

  async function nextStep(): Promise<void> {
    if (!isWaiting.value && !isBlocked.value && !completed.value) await run(completeStep)
  }

  function register(part: StepOptions): () => void {
    parts.add(part)
    return () => parts.delete(part)
  }

  provide(stepHostKey, { register, nextStep })
  provideRecordForm({ beingEdited: ref(true), register: fields.register })
  // Nobody passes a step that has not loaded; its place says so.
  provide(missingPartKey, (read) => onScopeDispose(register({ read })))
  provide(recordStepKey, {
    // A state's view is made before the step that it belongs to becomes current.
    get savesRecord() {
      const step = steps.find(({ stateName }) => stateName === state.name) ?? currentStep.value
      return !!(step.disableActions ?? state.data.disableActions)
    },
    register: (save) => register({ submit: async () => ({ entity: await save() }) }),
  })

  return {
    steps,
    index,
    currentStep,
    completed,
    isWaiting,
    isBlocked,
    unfinished: fields.unfinished,
    nextStep,
    previousStep: () => run(() => show(index.value - 1)),
    /** Opens the current step's state, where the address names none of the steps. */
    showCurrent: () => show(index.value),
  }
}
