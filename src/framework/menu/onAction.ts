import { nextTick, onScopeDispose } from 'vue'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import { go, useState } from '@/framework/router/router'
import { events } from '@/ui/events'
import { isChooser, type Destination } from './destination'
import type { MenuEvent } from './menuItem'

const current = useState()
let pending: { name: MenuEvent; state: string } | undefined

/**
 * Handles the `action` of menu entries while the component lives, also of the entry that opened its page.
 * @example
 * onAction('NewDocument', openUploadDialog)
 */
export function onAction(name: MenuEvent, handler: () => void): void {
  onScopeDispose(events.on(name, handler))
  if (pending?.name !== name) return
  pending = undefined
  void nextTick(handler)
}

// On the way there may be a question for the page's company or the like.
events.on('state-change-success', ({ state }) => {
  if (state !== pending?.state && !isChooser(state)) pending = undefined
})
events.on('state-change-error', ({ reason }) => {
  if (!(reason instanceof EntityNotSpecified)) pending = undefined
})

/** Opens the page that knows the action, unless it is shown already. */
export async function runAction(name: MenuEvent, { state, params }: Destination): Promise<void> {
  if (current.name === state) return events.emit(name)
  pending = { name, state }
  await go(state, params)
}
