import { inject, type InjectionKey, onBeforeUnmount, onMounted, provide, type Ref, ref } from 'vue'

const key: InjectionKey<Ref<number>> = Symbol('refused reads')

/** How many reads the user was refused within this component. */
export function provideRefusals(): Readonly<Ref<number>> {
  const refusals = ref(0)
  provide(key, refusals)
  return refusals
}

export function useRefusal(): void {
  const refusals = inject(key, undefined)
  if (!refusals) return
  onMounted(() => refusals.value++)
  onBeforeUnmount(() => refusals.value--)
}
