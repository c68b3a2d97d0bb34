import { nextTick, onBeforeUnmount, watch, type Ref } from 'vue'
import { useDisplay } from 'vuetify'

function focusOn(element?: Element | null): boolean {
  if (!(element instanceof HTMLElement && element.isConnected)) return false
  element.focus({ preventScroll: true })
  return true
}

/** Lists that fields open lie outside the dialog. */
const isInList = (target: EventTarget | null) => target instanceof Element && !!target.closest('.v-menu')

const textField = `input:not([type='checkbox'], [type='radio']), textarea, [contenteditable='true']`

/**
 * Leads the focus into a dialog as it opens, holds it there, and gives it back in the end. Whoever types as it opens,
 * or has not asked for it, means none of its buttons: its frame has the focus then.
 */
export function useDialogFocus(open: Ref<boolean>, body: Ref<HTMLElement | null>, isUnasked?: boolean): void {
  const { mobile } = useDisplay()
  const frame = () => body.value?.closest<HTMLElement>('.v-overlay__content')
  let opener: Element | null = null
  /** What has the focus in here, also while a list that it opened has taken it over. */
  let current: Element | null = null

  /** The first one that can be typed in; missing while it is still being loaded. */
  function firstField(): Element | undefined {
    const first = body.value?.querySelector('input, textarea, .form-field:empty')
    return first?.matches('.form-field') ? undefined : (first ?? undefined)
  }
  const arrival = new MutationObserver(() => {
    // A button that gave way to the field had the focus until now.
    const isWaiting = [frame(), document.body].includes(document.activeElement as HTMLElement)
    if (!isWaiting || focusOn(firstField())) arrival.disconnect()
  })

  function takeFocus(): void {
    const dialog = frame()
    if (!dialog || dialog.contains(document.activeElement)) return
    const button = dialog.querySelector('button[autofocus]')
    if (isUnasked || (button && opener?.matches(textField))) return void focusOn(dialog)
    // On a phone the keyboard would cover half of the dialog.
    const field = button ?? dialog.querySelector('[autofocus]') ?? (mobile.value ? dialog : firstField())
    focusOn(field ?? dialog)
    if (!field) arrival.observe(body.value!, { childList: true, subtree: true })
  }

  function follow({ target }: FocusEvent): void {
    if (!isInList(target)) current = target instanceof Element && frame()?.contains(target) ? target : null
  }

  /** When a list closes, the kit leaves the focus nowhere, and Tab would begin at the top again. */
  async function recover({ target, relatedTarget }: FocusEvent): Promise<void> {
    if (relatedTarget || !isInList(target)) return
    await nextTick()
    if (document.activeElement === document.body) focusOn(current)
  }

  async function begin(): Promise<void> {
    opener = document.activeElement
    document.addEventListener('focusin', follow)
    document.addEventListener('focusout', recover)
    await nextTick()
    takeFocus()
  }

  function end(): void {
    arrival.disconnect()
    document.removeEventListener('focusin', follow)
    document.removeEventListener('focusout', recover)
    focusOn(opener)
    opener = null
  }

  watch(
    open,
    async (now, before) => {
      if (now) return begin()
      if (!before) return
      await nextTick()
      end()
    },
    { immediate: true },
  )
  onBeforeUnmount(() => open.value && end())
}
