import { reactive } from 'vue'

/** How many calls run under each name; overlays are bound to the names. */
const running = reactive(new Map<string, number>())

/** Registers a running call; the answer ends it (once, however often it is called). */
export function beginWaiting(name: string): () => void {
  running.set(name, (running.get(name) ?? 0) + 1)
  let ended = false
  return () => {
    if (ended) return
    ended = true
    const left = (running.get(name) ?? 1) - 1
    if (left > 0) running.set(name, left)
    else running.delete(name)
  }
}

/** True while a call of one of the names runs; without names, while any call runs. */
export function waitingData(names?: string | string[]): boolean {
  if (names === undefined || names === '') return running.size > 0
  return [names].flat().some((name) => running.has(name))
}
