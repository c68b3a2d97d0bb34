import { getCurrentInstance, onScopeDispose } from 'vue'
import { clock } from '../clock'

/** Settles when a dialog may open that nobody has pressed for, and with false if there is nothing to ask any more. */
export type Moment = () => Promise<boolean>

/** So long nothing is typed or pressed before. */
const pause = 1000
const checkInterval = 100
const inputs = ['keydown', 'input', 'pointerdown']

/**
 * For a dialog that an answer or a change opens, and no press: it comes in the next pause of the user's work, above no
 * other dialog and no open list, and not at all once its form was left or `stillApplies` says so.
 *
 * @example
 * const atPause = usePause()
 * await confirm({ when: atPause(() => record.code === code), message, confirmLabel, cancelLabel })
 */
export function usePause(): (stillApplies?: () => boolean) => Moment {
  const form = getCurrentInstance()
  let isLeft = false
  onScopeDispose(() => (isLeft = true), true)

  function isCovered(): boolean {
    if (document.querySelector('.v-menu.v-overlay--active')) return true
    const top = [...document.querySelectorAll('.modal-dialog.v-overlay--active')].at(-1)
    return !!top && !top.contains((form?.vnode.el as Node | null | undefined)?.parentElement ?? null)
  }

  return (stillApplies = () => true) =>
    async () => {
      let lastInput = clock.now()
      const note = () => (lastInput = clock.now())
      for (const input of inputs) window.addEventListener(input, note, true)
      const applies = () => !isLeft && stillApplies()
      while (applies() && (isCovered() || clock.now() - lastInput < pause)) await clock.wait(checkInterval)
      for (const input of inputs) window.removeEventListener(input, note, true)
      return applies()
    }
}
