import { nextTick, onScopeDispose } from 'vue'
import { go, useState } from '@/framework/router/router'
import { events } from '@/ui/events'
import type { Destination } from './destination'
import type { MenuEvent } from './menuItem'

const current = useState()
let pending: MenuEvent | undefined

/** While the component lives, `handler` does what a menu entry asks for, also the one that led here. */
export function onAction(name: MenuEvent, handler: () => void): void {
  onScopeDispose(events.on(name, handler))
  if (pending !== name) return
  pending = undefined
  void nextTick(handler)
}

/** Opens the page that knows the action, unless it is shown already. */
export async function runAction(name: MenuEvent, { state, params }: Destination): Promise<void> {
  if (current.name === state) return events.emit(name)
  pending = name
  if (!(await go(state, params))) pending = undefined
}
