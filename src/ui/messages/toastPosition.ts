import { shallowRef, watch, type Ref } from 'vue'

/** Distances from the window's top right corner. */
interface Position {
  top: number
  right: number
}

const margin = 16
const gap = 6
/** How many pixels farther from the corner toasts go to leave a field, a link or the title uncovered too. */
const detour = 250

const buttons = `button, .v-btn, [role='button'], .v-app-bar input`
const otherContent = 'a[href], input, textarea, select, h1'

/** Measuring what the browser has skipped as out of sight would make it lay out each such block. */
const isLaidOut = (element: Element) => element.checkVisibility?.({ contentVisibilityAuto: true }) ?? true

/** The boxes of the visible matches; while a dialog is open, only its own can be used. */
function boxesOf(selector: string, host: HTMLElement): DOMRect[] {
  const layer = [...document.querySelectorAll('.v-dialog.v-overlay--active')].at(-1) ?? document
  return [...layer.querySelectorAll(selector)]
    .filter((element) => !host.contains(element) && isLaidOut(element))
    .map((element) => element.getBoundingClientRect())
    .filter((box) => box.width > 1 && box.right > 0 && box.bottom > 0 && box.top < window.innerHeight)
}

/** The position nearest to the corner that covers no button; `current` is kept while it covers none. */
function findPosition(host: HTMLElement, current?: Position): Position | undefined {
  const { offsetWidth: width, offsetHeight: height } = host
  const { clientWidth, clientHeight } = document.documentElement
  const covers = ({ top, right }: Position, boxes: DOMRect[]) =>
    boxes.some(
      (box) =>
        box.bottom > top &&
        box.top < top + height &&
        box.left < clientWidth - right &&
        box.right > clientWidth - right - width,
    )

  const controls = boxesOf(buttons, host)
  if (current && !covers(current, controls)) return current
  const content = boxesOf(otherContent, host)
  const tops = new Set([margin, ...[...controls, ...content].map((box) => Math.ceil(box.bottom) + gap)])
  const rights = new Set([margin, ...controls.map((box) => Math.ceil(clientWidth - box.left) + gap)])

  let best = { position: current, cost: Infinity }
  for (const top of tops) {
    for (const right of rights) {
      const position = { top, right }
      const distance = Math.hypot(top, right)
      const fits = top + height <= clientHeight && right + width <= clientWidth
      if (!fits || distance >= best.cost || covers(position, controls)) continue
      const cost = distance + (covers(position, content) ? detour : 0)
      if (cost < best.cost) best = { position, cost }
    }
  }
  return best.position
}

/** Keeps the toasts at the top right but clear of buttons, also while the page below them changes. */
export function useToastPosition(host: () => HTMLElement | undefined, count: Ref<number>): Ref<Position> {
  const position = shallowRef({ top: margin, right: margin })

  watch(
    count,
    (now, before, onCleanup) => {
      const element = host()
      if (!now || !element) return
      position.value = findPosition(element, before ? position.value : undefined) ?? position.value

      let frame = 0
      const update = () => {
        frame ||= requestAnimationFrame(() => {
          frame = 0
          position.value = findPosition(element, position.value) ?? position.value
        })
      }
      const changes = new MutationObserver(update)
      changes.observe(document.body, { childList: true, subtree: true })
      const events = ['scroll', 'resize', 'transitionend']
      for (const name of events) window.addEventListener(name, update, { capture: true, passive: true })
      onCleanup(() => {
        cancelAnimationFrame(frame)
        changes.disconnect()
        for (const name of events) window.removeEventListener(name, update, { capture: true })
      })
    },
    { flush: 'post' },
  )
  return position
}
