import { nextTick } from 'vue'

const scopeOf = (element: Element | null) => element?.closest('[data-save-scope], .v-overlay__content')

/** In the topmost dialog, or else in the page: the Save button of the innermost form around the focus. */
function findSaveButton(): HTMLElement | undefined {
  const dialog = [...document.querySelectorAll('.v-dialog.v-overlay--active')].at(-1)
  const buttons = [
    ...(dialog ?? document).querySelectorAll<HTMLElement>(
      dialog ? `[data-save-button], button[type='submit']` : '[data-save-button]',
    ),
  ]
  for (let scope = scopeOf(document.activeElement); scope; scope = scopeOf(scope.parentElement)) {
    const own = buttons.find((button) => scopeOf(button) === scope)
    if (own) return own
  }
  return buttons[0] ?? (dialog && mainButtonOf(dialog))
}

/** What a dialog with fields does with them. A question is answered by a plain Enter. */
const mainButtonOf = (dialog: Element): HTMLElement | undefined =>
  dialog.querySelector('.modal-dialog__body :is(input, textarea)')
    ? [...dialog.querySelectorAll<HTMLElement>('.modal-dialog__actions > .bg-primary')].at(-1)
    : undefined

/**
 * Ctrl+Enter (Cmd+Enter) presses a dialog's submit or main button, or a button marked `data-save-button`.
 *
 * @example <v-btn data-save-button @click="send">Send</v-btn>
 */
export async function saveOnShortcut(event: KeyboardEvent): Promise<void> {
  if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || event.repeat) return
  // On a link these keys open a new tab.
  const button = document.activeElement?.matches('a[href]') ? undefined : findSaveButton()
  if (!button) return
  event.preventDefault()
  event.stopPropagation()
  // Some inputs tidy their value when they are left.
  button.focus({ preventScroll: true })
  await nextTick()
  button.click()
}
