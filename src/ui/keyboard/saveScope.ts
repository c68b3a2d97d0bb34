import { inject, type InjectionKey, nextTick, onBeforeUnmount, shallowReactive } from 'vue'

/** A field, to the buttons that go on with what it holds. */
interface ScopeField {
  /** A text stands in it that is no value yet. */
  isTyped(): boolean
  settle(): unknown
  /** Says what is wrong, if anything is. */
  check(): string | undefined
  focus(): void
}

/** The fields of a record's form, of a dialog, or of the page outside of both. */
interface SaveScope {
  fields: Set<ScopeField>
  /** Its buttons check all of them before they save. */
  isChecked?: boolean
}
export const newSaveScope = (isChecked?: boolean): SaveScope => ({
  fields: shallowReactive(new Set()),
  isChecked,
})
export const saveScopeKey: InjectionKey<SaveScope> = Symbol('save scope')

export function joinSaveScope(field: ScopeField): void {
  const fields = inject(saveScopeKey, undefined)?.fields
  fields?.add(field)
  onBeforeUnmount(() => fields?.delete(field))
}

export const typedIn = (scope?: SaveScope): ScopeField[] =>
  [...(scope?.fields ?? [])].filter((field) => field.isTyped())

/** Chooses what is typed; false if that stands for nothing, or `isEnough` still misses something: the fields tell what. */
export async function settleTyped({ fields }: SaveScope, isEnough: () => boolean): Promise<boolean> {
  const typed = typedIn({ fields })
  await Promise.all(typed.map((field) => field.settle()))
  await nextTick()
  const checked = new Set([...typed, ...(isEnough() ? [] : fields)])
  const [first] = [...checked].filter((field) => field.check())
  first?.focus()
  return !first && isEnough()
}
