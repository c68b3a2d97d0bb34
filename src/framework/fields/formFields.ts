import { computed, nextTick, shallowReactive, shallowRef } from 'vue'
import type { FormField } from './form'

/** The fields of one form, in the order in which they appeared. */
export function useFormFields() {
  const fields = shallowReactive(new Set<FormField>())
  const refused = shallowRef<FormField[]>([])

  /** Takes over what is typed; false if some of it stands for nothing. */
  async function settle(): Promise<boolean> {
    await Promise.all([...fields].map((field) => field.settle?.()))
    // What was taken over may ask for more.
    await nextTick()
    return ![...fields].some((field) => field.isTyped?.())
  }

  return {
    register(field: FormField): () => void {
      fields.add(field)
      return () => fields.delete(field)
    },
    settle,
    /** With `whileTyping` nobody has pressed for it: what is being typed stays as it is, and has the focus. */
    async check(whileTyping = false): Promise<boolean> {
      if (!whileTyping) await settle()
      const all = [...fields]
      const valid = await Promise.all(all.map((field) => field.valid()))
      refused.value = all.filter((_field, index) => !valid[index])
      // A field may have to become visible first.
      await nextTick()
      if (!whileTyping) refused.value[0]?.focus()
      return !refused.value.length
    },
    forget: (): void => void (refused.value = []),
    startAnew(): void {
      for (const field of fields) field.startAnew?.()
    },
    unfinished: computed(() => [...fields].filter((field) => field.isUnfinished?.())),
    /** Those that the last check found, as long as they have something to say. */
    invalid: computed(() => refused.value.filter((field) => fields.has(field) && field.message())),
  }
}
