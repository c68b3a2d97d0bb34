import { computed, nextTick, shallowReactive, shallowRef } from 'vue'
import type { FormField } from './form'

/** The fields of one form, in the order in which they appeared. */
export function useFormFields() {
  const fields = shallowReactive(new Set<FormField>())
  const refused = shallowRef<FormField[]>([])

  async function findInvalid(): Promise<FormField[]> {
    await Promise.all([...fields].map((field) => field.settle?.()))
    // What was taken over may ask for more.
    await nextTick()
    const all = [...fields]
    const valid = await Promise.all(all.map((field) => field.valid()))
    return all.filter((_field, index) => !valid[index])
  }

  return {
    register(field: FormField): () => void {
      fields.add(field)
      return () => fields.delete(field)
    },
    findInvalid,
    async check(): Promise<boolean> {
      refused.value = await findInvalid()
      // A field may have to become visible first.
      await nextTick()
      refused.value[0]?.focus()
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
