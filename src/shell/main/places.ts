import { href, useState } from '@/framework/router/router'
import { events } from '@/ui/events'
import { keepPlace } from '@/ui/keepInView'
import { alerts } from '@/ui/messages/myalert'

const root = document.documentElement
/** An open dialog holds the page still, and scrolls it there when it closes. */
const heldAt = '--v-body-scroll-y'
const isHeld = () => root.classList.contains('v-overlay-scroll-blocked')

const place = (): number =>
  isHeld() ? -Number.parseFloat(root.style.getPropertyValue(heldAt)) : window.scrollY

function moveTo(top: number): void {
  if (isHeld()) root.style.setProperty(heldAt, `${-top}px`)
  else window.scrollTo({ top })
}

/** Every page begins at its top, and one that the user goes back to where it was left. */
export function keepPlaces(): void {
  const state = useState()
  const places = new Map<string | undefined, number>()
  const shownPage = () => href(state.name, state.params)
  let isLeaving = false
  let returns: boolean | undefined
  let release = () => {}

  // The browser would move the page that is being left.
  window.history.scrollRestoration = 'manual'
  events.on('state-change-start', (change) => {
    release()
    // On its way to another page it stands at its top already.
    if (!isLeaving) places.set(shownPage(), place())
    isLeaving = true
    returns = change.returns
    // One that is only read again stays where it is.
    if (!returns || href(change.state, change.params) !== shownPage()) moveTo(0)
  })
  events.on('state-change-success', () => {
    isLeaving = false
    const top = returns && places.get(shownPage())
    if (top) release = keepPlace(() => moveTo(top))
  })
  events.on('state-change-given-up', () => {
    // What went wrong may stand above the page.
    if (isLeaving && !alerts.length) moveTo(places.get(shownPage()) ?? 0)
    isLeaving = false
  })
}
