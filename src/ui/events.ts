/**
 * Events between screens and services that don't know each other.
 * A module adds its own by declaration merging:
 * `declare module '@/ui/events' { interface AppEvents { 'my-event': Payload } }`
 */
export interface AppEvents {
  /** A person did something; restarts idle detection. */
  activity: undefined
}

type Listener<K extends keyof AppEvents> = (payload: AppEvents[K]) => void
const listeners = new Map<keyof AppEvents, Set<Listener<never>>>()

export const events = {
  on<K extends keyof AppEvents>(name: K, listener: Listener<K>): () => void {
    const set = listeners.get(name) ?? new Set()
    listeners.set(name, set)
    set.add(listener)
    return () => set.delete(listener)
  },
  emit<K extends keyof AppEvents>(
    name: K,
    ...payload: AppEvents[K] extends undefined ? [] : [AppEvents[K]]
  ): void {
    for (const listener of [...(listeners.get(name) ?? [])])
      (listener as Listener<K>)(payload[0] as AppEvents[K])
  },
}
