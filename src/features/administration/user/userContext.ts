import type { InjectionKey } from 'vue'

/** Starts the deactivation of the user whose page it is. */
export const deactivationKey: InjectionKey<() => unknown> = Symbol('deactivation')
