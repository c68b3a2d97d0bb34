import { href, shownAddress, useState } from '@/framework/router/router'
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

const nameOf = (control: Element) => control.getAttribute('href') ?? control.textContent
const controlsCalled = (name: string) =>
  [...document.querySelectorAll<HTMLElement>('main :is(a, button)')].filter((one) => nameOf(one) === name)

/** Finds the link or button with the focus again once its page is shown anew, as that of a list's row. */
function rememberFocus(): () => HTMLElement | undefined {
  const control = document.activeElement?.closest<HTMLElement>('main :is(a, button)')
  if (!control) return () => undefined
  const name = nameOf(control)
  const index = controlsCalled(name).indexOf(control)
  return () => controlsCalled(name)[index]
}

/** Every page begins at its top. One that is read again stays where it is, and one gone back to where it was left. */
export function keepPlaces(): void {
  const state = useState()
  const places = new Map<string | null, { top: number; findFocus: () => HTMLElement | undefined }>()
  let isLeaving = false
  let returns: boolean | undefined
  let release = () => {}

  // The browser would move the page that is being left.
  window.history.scrollRestoration = 'manual'
  events.on('state-change-start', (change) => {
    release()
    // On its way to another page it stands at its top already.
    if (!isLeaving) places.set(shownAddress(), { top: place(), findFocus: rememberFocus() })
    isLeaving = true
    const isSameState = change.state === state.name
    // A form that has gone on at its stored record's address opens as another page there.
    const isReadAgain = isSameState && href(change.state, change.params) === shownAddress()
    returns = change.returns || isReadAgain
    if (!isReadAgain) moveTo(0)
  })
  events.on('state-change-success', () => {
    isLeaving = false
    const left = returns && places.get(shownAddress())
    if (!left) return
    // Rows that come into the room kept for them change no size.
    const changes = new MutationObserver(() => {
      const control = left.findFocus()
      // Whoever is at work elsewhere by now stays there.
      if (document.activeElement?.contains(control ?? null)) control?.focus({ preventScroll: true })
    })
    changes.observe(document.body, { childList: true, subtree: true })
    const letGo = keepPlace(
      () => left.top && moveTo(left.top),
      () => changes.disconnect(),
    )
    release = () => {
      letGo()
      changes.disconnect()
    }
  })
  events.on('state-change-given-up', () => {
    // What went wrong may stand above the page, and whoever works on has moved it.
    if (isLeaving && !alerts.length && !place()) moveTo(places.get(shownAddress())?.top ?? 0)
    isLeaving = false
  })
}
