/**
 * Whatever loses the focus to a press learns of it when the press ends. A message that comes or goes, or a panel that
 * closes, would move the page under the pointer, and the click would be lost. By then the next field has been entered:
 * what fields share is not for the one that was left to clear. `createPage` calls it.
 */
export function leaveOnRelease(): void {
  let isPressed = false
  let held: FocusEvent[] = []

  function hold(event: FocusEvent): void {
    if (!isPressed || event.target === window) return
    event.stopImmediatePropagation()
    held.push(event)
  }

  function release(): void {
    isPressed = false
    const events = held
    held = []
    for (const { target, type, bubbles, relatedTarget } of events)
      if (target !== document.activeElement)
        target!.dispatchEvent(new FocusEvent(type, { bubbles, relatedTarget }))
  }

  window.addEventListener('blur', hold, true)
  window.addEventListener('focusout', hold, true)
  // A drag has no `mouseup`, and neither has a press that opens the browser's own menu.
  for (const end of ['mousedown', 'mouseup', 'dragend', 'contextmenu', 'keydown'])
    window.addEventListener(end, release, true)
  window.addEventListener('mousedown', () => (isPressed = true), true)
}
