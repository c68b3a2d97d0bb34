import { inject, type InjectionKey, nextTick, onBeforeUnmount, shallowReactive } from 'vue'

/** A field, to the buttons that go on with what it holds. */
export interface ScopeField {
  /** A text stands in it that is still to be chosen. */
  isTyped(): boolean
  settle(): unknown
  /** Says what is wrong, if anything is. */
  check(): string | undefined
  focus(): void
}

/** The fields of a dialog, or of the page outside of dialogs. */
export const newSaveScope = () => shallowReactive(new Set<ScopeField>())
type SaveScope = ReturnType<typeof newSaveScope>
export const saveScopeKey: InjectionKey<SaveScope> = Symbol('save scope')

export function joinSaveScope(field: ScopeField): void {
  const scope = inject(saveScopeKey, undefined)
  scope?.add(field)
  onBeforeUnmount(() => scope?.delete(field))
}

/** Chooses what is typed; `isEnough` then says whether anything is missing, which the first such field tells. */
export async function settleTyped(scope: SaveScope, isEnough: () => boolean): Promise<boolean> {
  await Promise.all([...scope].map((field) => field.settle()))
  await nextTick()
  if (isEnough()) return true
  const [first] = [...scope].filter((field) => field.check())
  first?.focus()
  return false
}
