/*
 * One flag is shared by the actions wrapped through the same call; whoever comes while it is set
 * gets a rejected promise, not a place in a queue.
 */
import { type Ref, ref } from 'vue'
import { NotSaved } from '../entityDetail'

type Action<Args extends unknown[], Result> = (...args: Args) => Promise<Result>

/** Wraps actions so that each is refused while another one runs. */
export function oneAtATime(): {
  busy: Readonly<Ref<boolean>>
  exclusive<Args extends unknown[], Result>(action: Action<Args, Result>): Action<Args, Result>
} {
  const busy = ref(false)
  return {
    busy,
    exclusive:
      (action) =>
      async (...args) => {
        if (busy.value) throw new NotSaved('Another action is still running')
        // Set before the first await, so a second call finds it even in the same tick.
        busy.value = true
        try {
          return await action(...args)
        } finally {
          busy.value = false
        }
      },
  }
}
