import { computed, type Ref, ref, shallowRef } from 'vue'
import { useFormCondition } from './formCondition'

interface CheckedField {
  name(): string
  label(): string | undefined
  element: Readonly<Ref<HTMLElement | null>>
  /** What is wrong with the value. */
  findProblem(): string | undefined
  /** Whether it is to be said before the user has left the field. */
  isUrgent(): boolean
}

const layerOf = (element: Element | null | undefined) => element?.closest('.v-overlay__content')

/** When a field says what is wrong with it; the forms around it know at once. */
export function useFieldValidity({ name, label, element, findProblem, isUrgent }: CheckedField) {
  /** With a text that stands for no value. */
  const typedProblem = shallowRef<string>()
  const problem = computed(() => typedProblem.value ?? findProblem())
  /** Nobody is told off for what they are still typing. */
  const wasLeft = ref(false)

  /** The field is edited anew. */
  function begin(): void {
    typedProblem.value = undefined
    wasLeft.value = false
  }

  useFormCondition({
    get name() {
      return name()
    },
    get label() {
      return label()
    },
    problem: () => problem.value,
    onCheck: () => void (wasLeft.value = true),
    focus() {
      element.value?.scrollIntoView({ block: 'center', behavior: 'smooth' })
      element.value
        ?.querySelector<HTMLElement>('input:not([type=hidden]), textarea, button, [tabindex]')
        ?.focus({ preventScroll: true })
    },
    startAnew: begin,
  })

  return {
    shownProblem: computed(() => (wasLeft.value || isUrgent() ? problem.value : undefined)),
    onTypedProblem: (found: string | undefined) => void (typedProblem.value = found),
    onFocusOut({ relatedTarget }: FocusEvent): void {
      const next = relatedTarget as Element | null
      const isInMenu = next && layerOf(next) !== layerOf(element.value)
      if (!element.value?.contains(next) && !isInMenu) wasLeft.value = true
    },
    begin,
  }
}
