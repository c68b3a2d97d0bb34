/*
 * Turns a menu entry into what is shown of it and carries out a click on it. Both sides ask
 * `destinationOf` for the page, so an entry whose state isn't registered has no link from its
 * `sref` and its click opens nothing.
 */
import { deviceDetectorService } from '@/core/deviceDetector'
import { page } from '@/core/page'
import { go, href } from '@/framework/router/router'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import { destinationOf, isCurrent } from './destination'
import type { MenuItem, MenuItemView } from './menuItem'
import { evaluate } from './menuScope'
import { runAction } from './onAction'

function labelOf({ label = '', translateValues }: MenuItem): string {
  // Without a user `evaluate` gives undefined, which ends as an empty label.
  if (typeof label === 'function') return evaluate(label)?.trim() ?? ''
  // A dot marks a translation key: "COMPANY.AUDIT" is translated, "Tasks" is shown as it stands.
  return label.includes('.') ? t(label, evaluate(translateValues)) : label
}

/** Worked out when it is read, so that an entry follows its page without a new tree. */
export function viewOf(item: MenuItem, marksPage: boolean): MenuItemView {
  const { sref, active, testId = sref && `menu-item-${sref}` } = item
  return {
    testId,
    get label() {
      return labelOf(item)
    },
    get href() {
      if (item.href) return evaluate(item.href)
      const destination = destinationOf(item)
      return destination ? href(destination.state, destination.params) : undefined
    },
    get isActive() {
      // With `marksPage` false only the entry's own `active` can mark it.
      return Boolean(evaluate(active) || (marksPage && isCurrent(item)))
    },
  }
}

/** What a click on an entry does; an `href` is left to the browser. */
export function follow(item: MenuItem): void {
  // Returns before the sidebar is closed, so on a phone it stays as it was.
  if (item.customOnClick) return item.customOnClick(item)
  if (deviceDetectorService.isPhoneOrTablet || deviceDetectorService.isPhoneApp) page.sidebarClosed = true
  if (item.sref) {
    const destination = destinationOf(item)
    if (!destination) return
    if (item.action) void runAction(item.action, destination)
    else void go(destination.state, destination.params)
  } else if (item.event) {
    events.emit(item.event)
  }
}
