const isBusy = (element: Element) =>
  element.matches('input, textarea, select') || element.closest('.v-overlay')

/** After a navigation the keyboard goes on in the new page, unless the user is already at work somewhere. */
export function focusPage(main: HTMLElement): void {
  const active = document.activeElement
  if (!active || (!main.contains(active) && !isBusy(active))) main.focus({ preventScroll: true })
}
