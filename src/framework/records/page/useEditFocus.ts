import { nextTick, type Ref, watch } from 'vue'
import { useDisplay } from 'vuetify'
import { firstFieldInView } from '@/ui/keyboard/firstField'
import { focusContainer } from '@/ui/keyboard/keepFocus'

/** Moves the focus into the form when editing begins, without scrolling away from what the user was reading. */
export function useEditFocus(root: Ref<HTMLElement | null>, beingEdited: () => boolean): void {
  const { mobile } = useDisplay()

  watch(beingEdited, async (isEdited) => {
    await nextTick()
    const content = root.value?.querySelector<HTMLElement>('.record-content')
    if (!isEdited || !content || content.contains(document.activeElement)) return
    const headerEnd = root.value?.querySelector('.record-header')?.getBoundingClientRect().bottom
    // On a phone the keyboard would cover half of the form.
    const field = mobile.value ? undefined : firstFieldInView(content, headerEnd)
    if (field) field.focus({ preventScroll: true })
    else focusContainer(content)
  })
}
