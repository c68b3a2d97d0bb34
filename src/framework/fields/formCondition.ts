import { getCurrentInstance, inject, nextTick, onBeforeUnmount, useId, watch } from 'vue'
import { joinSaveScope } from '@/ui/keyboard/saveScope'
import { type FormField, useRecordForm } from './form'

/** What a plain `<v-form>` is to the inputs in it. */
interface PlainForm {
  register(input: {
    id: string
    vm: unknown
    validate(): Promise<string[]>
    reset(): void
    resetValidation(): void
  }): void
  unregister(id: string): void
  update(id: string, isValid: boolean, errorMessages: string[]): void
}
const plainFormKey = Symbol.for('vuetify:form')

export interface FormCondition extends Pick<FormField, 'name' | 'label' | 'settle' | 'isTyped'> {
  /** What is wrong; nothing while the condition holds. */
  problem(): string | undefined
  /** The form is checked: whoever shows the problem may do so now. */
  onCheck?(): void
  focus?(): void
  startAnew?(): void
}

/**
 * Takes part in the validity of the record screen and of the plain form around it, as fields do; also for a
 * condition that no field shows. A form in a form is part of the outer one in the same way.
 */
export function useFormCondition(condition: FormCondition): void {
  const problem = () => condition.problem()
  function check(): string | undefined {
    condition.onCheck?.()
    return problem()
  }

  const isTyped = () => !!condition.isTyped?.()

  joinSaveScope({
    isTyped,
    settle: () => condition.settle?.(),
    check,
    focus: () => condition.focus?.(),
  })
  const recordForm = useRecordForm()
  const leave = recordForm?.register({
    get name() {
      return condition.name
    },
    get label() {
      return condition.label
    },
    settle: () => condition.settle?.(),
    isTyped,
    valid: () => !check(),
    isUnfinished: () => !!problem(),
    message: problem,
    focus: () => condition.focus?.(),
    startAnew: () => condition.startAnew?.(),
  })
  if (leave) onBeforeUnmount(leave)

  const plainForm = inject<PlainForm | null>(plainFormKey, null)
  if (!plainForm) return
  const id = useId()
  const messages = (text: string | undefined) => (text ? [text] : [])
  plainForm.register({
    id,
    vm: getCurrentInstance(),
    async validate() {
      await condition.settle?.()
      await nextTick()
      return messages(check())
    },
    reset() {},
    resetValidation() {},
  })
  watch(problem, (text) => plainForm.update(id, !text, messages(text)), { immediate: true })
  onBeforeUnmount(() => plainForm.unregister(id))
}
