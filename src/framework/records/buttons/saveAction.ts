import { inject, type InjectionKey, onBeforeUnmount, provide, type Ref, shallowRef } from 'vue'

/** What a record's Save button does, for its twin at the end of the form. */
export interface SaveAction {
  readonly label?: string
  readonly disabled: boolean
  readonly loading: boolean
  run(): Promise<void>
}

const saveActionKey: InjectionKey<Ref<SaveAction | undefined>> = Symbol('save action')

export function provideSaveAction(): Readonly<Ref<SaveAction | undefined>> {
  const action = shallowRef<SaveAction>()
  provide(saveActionKey, action)
  return action
}

export function registerSaveAction(action: SaveAction): void {
  const current = inject(saveActionKey, undefined)
  if (!current) return
  current.value = action
  onBeforeUnmount(() => {
    if (current.value === action) current.value = undefined
  })
}
