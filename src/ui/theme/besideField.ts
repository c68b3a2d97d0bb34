import { onScopeDispose, watch } from 'vue'
import type { VMenu } from 'vuetify/components/VMenu'

type Strategy = Extract<VMenu['$props']['locationStrategy'], (...given: never[]) => unknown>

/** Between a list and the window's edge. */
const margin = 12
/** A field's label stands on its upper line. */
const labelHeight = 8
/** So little more room is no reason to cover what stands above: a dialog's question, and the field before. */
const littleMore = 80

/** Chips of what is ticked would push the list from under the pointer. Until it is closed only the last line is seen. */
function keepHeight(field: Element): () => void {
  const content = field.closest('.record-picker')?.querySelector<HTMLElement>('div.v-field__input')
  if (!content) return () => {}
  const padding = 7
  content.style.cssText = `height: ${content.offsetHeight}px; overflow: hidden; clip-path: inset(${padding}px 0)`
  const input = content.querySelector('input')!
  const changed = new MutationObserver(() => {
    const last = (input.previousElementSibling ?? input).getBoundingClientRect()
    content.scrollTop += last.bottom + padding - content.getBoundingClientRect().bottom
  })
  changed.observe(content, { childList: true, characterData: true, subtree: true })
  return () => {
    changed.disconnect()
    content.style.cssText = ''
  }
}

/**
 * Places a list below its field, or above it if it finds more room there: never over it, as the kit does in a low
 * window. Needs a `maxHeight` in pixels. `minHeight` is for a list whose entries are on their way: it begins where they
 * will have room.
 */
export const besideField: Strategy = ({ target, contentEl }, props, styles) => {
  let isAbove = false
  let height = Infinity

  function updateLocation(): void {
    const list = contentEl.value
    const given = target.value as HTMLElement | undefined
    if (!list || !given?.isConnected) return
    const element = given.closest('.v-field') ?? given
    const field = element.getBoundingClientRect()
    const page = list.parentElement!.getBoundingClientRect()
    // The keyboard of a phone makes it smaller.
    const { offsetTop = 0, height: seen = innerHeight } = window.visualViewport ?? {}
    const top = field.top - (element.querySelector('label') ? labelHeight : 0)
    const above = top - offsetTop - margin
    const below = offsetTop + seen - field.bottom - margin

    const most = Number(props.maxHeight)
    // One that fills its room may be longer.
    const wanted =
      list.offsetHeight < height ? Math.max(list.offsetHeight, Number(props.minHeight ?? 0)) : most
    if (wanted > (isAbove ? above : below)) isAbove = above > below + littleMore
    height = Math.floor(Math.min(most, isAbove ? above : below))

    const width = Math.max(list.offsetWidth, field.width)
    const left = props.location?.endsWith('end') ? field.right - width : field.left
    styles.value = {
      left: `${Math.max(margin, Math.min(left, page.width - margin - width)) - page.left}px`,
      ...(isAbove ? { bottom: `${page.bottom - top}px` } : { top: `${field.bottom - page.top}px` }),
      minWidth: `${field.width}px`,
      maxWidth: `${page.width - 2 * margin}px`,
      minHeight: '0',
      maxHeight: `${height}px`,
    }
  }

  const sizes = new ResizeObserver(updateLocation)
  watch(
    [target, contentEl],
    ([field, list], _before, onCleanup) => {
      sizes.disconnect()
      if (field instanceof Element) onCleanup(keepHeight(field))
      // What grows around the field moves it.
      const around = field instanceof Element && (field.closest('.v-overlay__content') ?? document.body)
      for (const element of [field, list, around]) if (element instanceof Element) sizes.observe(element)
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(() => sizes.disconnect())
  return { updateLocation }
}
