import { nextTick, onBeforeUnmount, watch, type Ref } from 'vue'
import { useDisplay } from 'vuetify'

const focusOn = (element?: Element | null) =>
  element instanceof HTMLElement && element.isConnected && element.focus({ preventScroll: true })

/** Lists that fields open lie outside the dialog. */
const isInList = (target: EventTarget | null) => target instanceof Element && !!target.closest('.v-menu')

/** Leads the focus into a dialog as it opens, holds it there, and gives it back in the end. */
export function useDialogFocus(open: Ref<boolean>, body: Ref<HTMLElement | null>): void {
  const { mobile } = useDisplay()
  const frame = () => body.value?.closest<HTMLElement>('.v-overlay__content')
  let opener: Element | null = null
  /** What has the focus in here, also while a list that it opened has taken it over. */
  let current: Element | null = null

  function takeFocus(): void {
    const dialog = frame()
    if (!dialog || dialog.contains(document.activeElement)) return
    // On a phone the keyboard would cover half of the dialog.
    const firstField = mobile.value ? null : body.value?.querySelector('input, textarea')
    focusOn(dialog.querySelector('[autofocus]') ?? firstField ?? dialog)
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
