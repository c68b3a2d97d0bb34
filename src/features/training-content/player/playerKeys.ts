import { onBeforeUnmount, onMounted } from 'vue'

export interface KeyTarget {
  element(): HTMLElement | null
  /** True when the player has dealt with the key. */
  press(key: string): boolean
}

/** In the order in which they were last used. */
let players: KeyTarget[] = []

const fields = 'input, textarea, select, [contenteditable], [role=textbox], [role=combobox], [role=listbox]'
const pressed = 'button, a, summary, [role=button], [role=menuitem], [role=tab], [role=checkbox]'

function receiverOf({ target, key }: KeyboardEvent): KeyTarget | undefined {
  const control = target instanceof Element ? target : undefined
  const own = control && players.find((player) => player.element()?.contains(control))
  if (control?.closest(fields)) return undefined
  // A button does what it says; in the player itself the arrows still move the video.
  if (control?.closest(pressed) && !(own && key !== ' ')) return undefined
  const layer = control?.closest('[role=dialog]')
  return own ?? players.find((player) => !layer || layer.contains(player.element()))
}

function onKey(event: KeyboardEvent): void {
  if (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return
  if (!receiverOf(event)?.press(event.key)) return
  event.preventDefault()
  event.stopPropagation()
}

/**
 * Space and the arrows work anywhere on the page, except in fields and on buttons. Of several players they
 * reach the one that holds the focus, or else the one that was used last; the answer says that it is used.
 */
export function usePlayerKeys(player: KeyTarget): () => void {
  const others = () => players.filter((other) => other !== player)
  onMounted(() => {
    if (!players.length) document.addEventListener('keydown', onKey, { capture: true })
    players.push(player)
  })
  onBeforeUnmount(() => {
    players = others()
    if (!players.length) document.removeEventListener('keydown', onKey, { capture: true })
  })
  return () => void (players = [player, ...others()])
}
