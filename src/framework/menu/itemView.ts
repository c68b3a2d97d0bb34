import { evaluate, evaluateObject } from '@/core/conditions'
import { deviceDetectorService } from '@/core/deviceDetector'
import { page } from '@/core/page'
import { go, href } from '@/framework/router/router'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import { destinationOf, isCurrent } from './destination'
import type { MenuItem, MenuItemView } from './menuItem'
import { menuScope } from './menuScope'
import { runAction } from './onAction'

const valueOf = (expression: string): string => String(evaluate(expression, menuScope) ?? '').trim()

function labelOf({ label = '', labelAsScript, translateValues }: MenuItem): string {
  if (label.startsWith('export.')) return valueOf(label)
  const key = label.replace(/^(['"])(.*)\1$/, '$2')
  if (!key.includes('.')) return key
  const text = t(key, translateValues ? evaluateObject(translateValues, menuScope) : undefined)
  return labelAsScript ? valueOf(text) : text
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
      if (item.href) return valueOf(item.href)
      const destination = sref && destinationOf(sref)
      return destination ? href(destination.state, destination.params) : undefined
    },
    get isMissing() {
      return !!sref && !item.href && !destinationOf(sref)
    },
    get isActive() {
      return Boolean((active && evaluate(active, menuScope)) || (marksPage && sref && isCurrent(sref)))
    },
  }
}

/** What a click on an entry does; an `href` is left to the browser. */
export function follow(item: MenuItem): void {
  if (item.customOnClick) return item.customOnClick(item)
  if (deviceDetectorService.isPhoneOrTablet || deviceDetectorService.isPhoneApp) page.sidebarClosed = true
  if (item.sref) {
    const destination = destinationOf(item.sref)
    if (!destination) return
    if (item.action) void runAction(item.action, destination)
    else void go(destination.state, destination.params)
  } else if (item.event) {
    events.emit(item.event)
  }
}
