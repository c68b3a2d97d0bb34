import {
  computed,
  inject,
  type InjectionKey,
  onBeforeUnmount,
  provide,
  type Ref,
  ref,
  shallowReactive,
  shallowRef,
} from 'vue'
import { type FormCondition, useFormCondition } from './formCondition'

/** What is typed where something is to be chosen. */
export interface OpenText {
  /** Undefined while there is none, and empty as long as nothing is wrong with it. */
  problem(): string | undefined
  /** Chooses what it stands for. */
  settle(): Promise<void>
}
const openTextsKey: InjectionKey<Set<OpenText>> = Symbol('open texts of a field')

/** The field around an input answers for its text; where there is none, the input does so itself. */
export function useOpenText(text: OpenText, alone: Pick<FormCondition, 'label' | 'focus'>): void {
  const texts = inject(openTextsKey, undefined)
  if (!texts)
    return useFormCondition({
      name: '',
      get label() {
        return alone.label
      },
      focus: alone.focus,
      problem: () => text.problem() || undefined,
      isTyped: () => text.problem() !== undefined,
      settle: text.settle,
    })
  texts.add(text)
  onBeforeUnmount(() => texts.delete(text))
}

interface CheckedField {
  name(): string
  label(): string | undefined
  element: Readonly<Ref<HTMLElement | null>>
  /** What is wrong with the value. */
  findProblem(): string | undefined
  /** Whether it is to be said before the user has left the field. */
  isUrgent(): boolean
}

/** Not the buttons of what is chosen already. */
const focusable = `:is(input:not([type='hidden']), textarea, button, [tabindex]):not([tabindex='-1'])`

const layerOf = (element: Element | null | undefined) => element?.closest('.v-overlay__content')

/** When a field says what is wrong with it; the forms around it know at once. */
export function useFieldValidity({ name, label, element, findProblem, isUrgent }: CheckedField) {
  /** With a text that stands for no value. */
  const typedProblem = shallowRef<string>()
  const openTexts = shallowReactive(new Set<OpenText>())
  provide(openTextsKey, openTexts)
  const textProblem = () => [...openTexts].map((text) => text.problem()).find((found) => found !== undefined)
  const problem = computed(() => (typedProblem.value ?? textProblem() ?? findProblem()) || undefined)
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
    isTyped: () => (typedProblem.value ?? textProblem()) !== undefined,
    settle: () => Promise.all([...openTexts].map((text) => text.settle())),
    onCheck: () => void (wasLeft.value = true),
    focus() {
      element.value?.scrollIntoView({ block: 'center', behavior: 'smooth' })
      element.value?.querySelector<HTMLElement>(focusable)?.focus({ preventScroll: true })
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
