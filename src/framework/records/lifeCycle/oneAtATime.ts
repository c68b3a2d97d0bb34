import { type Ref, ref } from 'vue'
import { NotSaved } from '../entityDetail'

type Action<Args extends unknown[], Result> = (...args: Args) => Promise<Result>

/** Actions that exclude each other: whoever comes while one runs is refused. */
export function oneAtATime(): {
  busy: Readonly<Ref<boolean>>
  alone<Args extends unknown[], Result>(action: Action<Args, Result>): Action<Args, Result>
} {
  const busy = ref(false)
  return {
    busy,
    alone:
      (action) =>
      async (...args) => {
        if (busy.value) throw new NotSaved('Another action is still running')
        busy.value = true
        try {
          return await action(...args)
        } finally {
          busy.value = false
        }
      },
  }
}
