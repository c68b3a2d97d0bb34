import { onBeforeUnmount } from 'vue'
import { clock } from '@/ui/clock'

/**
 * Lets an action that follows from a field's value wait until the user has finished with it: has left the
 * input or pressed Enter or, given a `pause`, typed nothing for so many milliseconds. What is chosen with a
 * click counts at once.
 *
 * @example const onEndDate = useAfterTyping(() => recalculate('END_DATE'))
 */
export function useAfterTyping<Args extends unknown[]>(
  action: (...args: Args) => void,
  pause?: number,
): (...args: Args) => void {
  let stopWaiting = () => {}
  onBeforeUnmount(() => stopWaiting())

  return (...args) => {
    stopWaiting()
    const input = document.activeElement
    if (!(input instanceof HTMLInputElement)) {
      action(...args)
      return
    }
    const finish = () => {
      stopWaiting()
      action(...args)
    }
    const onKey = ({ key }: KeyboardEvent) => key === 'Enter' && finish()
    const cancel = pause === undefined ? undefined : clock.after(pause, finish)
    input.addEventListener('blur', finish)
    input.addEventListener('keydown', onKey)
    stopWaiting = () => {
      cancel?.()
      input.removeEventListener('blur', finish)
      input.removeEventListener('keydown', onKey)
    }
  }
}

/** After the last key, in numbers that others follow. */
export const typingPause = 500
