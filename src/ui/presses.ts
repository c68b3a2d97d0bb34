import { clock } from './clock'

/** What is pressed as a whole, whichever of its parts is under the pointer. */
const controls = `a, button, label, summary, [role='menuitem'], [role='option'], [role='tab'],
  .v-field, .v-selection-control`
const switchedOn = `:checked, [aria-checked=true], [aria-expanded=true], [aria-pressed=true], [aria-selected=true],
  details[open] > summary`

/** An element may be drawn anew for another entry, and one that was just opened or ticked would undo that. */
function meaningOf(target: Element): unknown[] {
  const control = target.closest(controls)
  if (!control) return [target]
  const input = control instanceof HTMLLabelElement ? control.control : control.querySelector('input')
  const name = control.getAttribute('aria-label') ?? control.textContent
  return [control, name, (input ?? control).matches(switchedOn)]
}

/** They save or go on, which a double click does only once, however quick that was. */
const steps = '[data-save-button], [data-goes-on], [type=submit]'

/** Between two taps that are meant as two. */
const steadyPace = 450
/** A finger doesn't hit the same point twice. */
const reach = 20

let isTouch = false
/** The last press that counted. */
let last: MouseEvent | undefined

/**
 * Many people double-click everything, and after the first click something else may stand under the pointer: only what
 * got the first gets the second. Keys and scripts are left alone. `createPage` calls it.
 */
export function dropStrayPresses(): void {
  let meant: unknown[] = []
  let isStray = false

  function isSecond({ timeStamp, detail, clientX, clientY }: MouseEvent): boolean {
    if (!last) return false
    if (!isTouch) return detail > 1 && detail === last.detail + 1
    // Phones count each tap singly.
    const isQuick = timeStamp - last.timeStamp < steadyPace
    return isQuick && Math.hypot(clientX - last.clientX, clientY - last.clientY) < reach
  }

  function press(event: MouseEvent): void {
    const target = event.target as Element
    const meaning = meaningOf(target)
    const isSame = meaning.every((part, index) => part === meant[index])
    isStray = isSecond(event) && (!isSame || !!target.closest(steps))
    if (isStray) {
      event.stopImmediatePropagation()
      // It would take the focus; within the same field it chooses a word.
      if (meaning[0] !== meant[0]) event.preventDefault()
    } else {
      meant = meaning
      last = event
    }
  }

  function click(event: MouseEvent): void {
    if (!isStray || !event.detail) return
    event.stopImmediatePropagation()
    event.preventDefault()
  }

  window.addEventListener('pointerdown', ({ pointerType }) => (isTouch = pointerType !== 'mouse'), true)
  window.addEventListener('mousedown', press, true)
  window.addEventListener('click', click, true)
}

/** Whether the mouse or a finger was last pressed there. */
export function wasPressedIn({ left, right, top, bottom }: DOMRect): boolean {
  const { clientX = -1, clientY = -1 } = last ?? {}
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom
}

/** So long it takes to see that something else stands there. */
export const noticeTime = 700

/** For a button that goes with its answer: who presses it once more doesn't press what comes in its `place`. */
export function keepPlaceFree(place: DOMRect): void {
  // By now the user may have pressed elsewhere, or a key has done it.
  if (!last || !wasPressedIn(place)) return
  const { clientX, clientY } = last
  const cover = document.createElement('div')
  cover.style.cssText = `position: fixed; z-index: 10050; inset: ${clientY - reach}px auto auto ${clientX - reach}px;
    width: ${2 * reach}px; height: ${2 * reach}px`
  cover.addEventListener('mousedown', (event) => event.preventDefault())
  document.body.append(cover)
  clock.after(noticeTime, () => cover.remove())
}
