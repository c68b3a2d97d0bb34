import { nextTick, type Ref, shallowRef, toRaw, watch } from 'vue'

/** What a typed text stands for; neither a value nor a problem for nothing. */
export interface Reading<Value> {
  value?: Value
  problem?: string
  /** May well mean something else when there is more of it: counts once the user has finished. */
  isGuess?: boolean
}

export interface TypedForm<Value> {
  show(value: Value): string
  /** `former` is what there was when the user began to type. */
  read(text: string, former?: Value | null): Reading<Value>
  /** What an emptied input stands for. */
  empty?: Value
  /** False when the value can be replaced, but not taken away. */
  mayBeEmpty?(): boolean
  onProblem?(problem: string | undefined): void
}

/**
 * The text in an input whose model holds another kind of value. While a person types it is left alone; a
 * text without a meaning leaves the model as it was.
 */
export function useTypedText<Value>(
  model: Ref<Value | null | undefined>,
  { show, read, empty, mayBeEmpty = () => true, onProblem }: TypedForm<Value>,
) {
  const shown = () => (model.value === null || model.value === undefined ? '' : show(model.value))
  const text = shallowRef(shown())
  let written = toRaw(model.value)
  let isTyping = false
  let former = model.value
  let problem: string | undefined

  function tell(found: string | undefined): void {
    if (found !== problem) onProblem?.(found)
    problem = found
  }

  watch(model, (value) => {
    if (toRaw(value) === written) return
    written = toRaw(value)
    text.value = shown()
    tell(undefined)
  })

  function take(isFinished: boolean): void {
    const isEmpty = !text.value.trim()
    if (isEmpty && !mayBeEmpty()) return tell(undefined)
    const reading: Reading<Value> = isEmpty ? { value: empty } : read(text.value, former)
    tell(reading.problem)
    if (reading.problem || (reading.isGuess && !isFinished) || reading.value === written) return
    written = reading.value
    model.value = reading.value
  }

  return {
    text,
    /** The value comes from elsewhere, such as a calendar; it may be the one before a text without a meaning. */
    choose(value: Value | undefined): void {
      model.value = value
      text.value = shown()
      tell(undefined)
    },
    type(typed: string | null): void {
      if (!isTyping) former = model.value
      isTyping = true
      text.value = typed ?? ''
      take(false)
    },
    /** The user has finished: what was understood takes the place of what was typed. */
    async settle(): Promise<void> {
      if (!isTyping) return
      isTyping = false
      take(true)
      // Until then the model still has its old value; the host may also have made another one of the new.
      await nextTick()
      if (isTyping || problem) return
      written = toRaw(model.value)
      text.value = shown()
    },
  }
}
