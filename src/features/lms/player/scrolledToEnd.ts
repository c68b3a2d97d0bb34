import { onScopeDispose, reactive, ref, watch, type Ref } from 'vue'

/** Some browsers never scroll to the last pixel. */
const tolerance = 8

export const isAtEnd = ({ scrollHeight, clientHeight, scrollTop }: HTMLElement): boolean =>
  scrollHeight - clientHeight - Math.max(scrollTop, 0) <= tolerance

/**
 * Whether an element was scrolled to its end; one whose content fits is there already. It follows scrolling and
 * any change of size, of the element and of what is in it.
 */
export function useScrolledToEnd(
  area: Readonly<Ref<HTMLElement | null | undefined>>,
  {
    isReady = () => true,
    staysReached = false,
  }: {
    /** Before its content is drawn, an area has no end. */
    isReady?: () => boolean
    /** Scrolling back up doesn't undo it. */
    staysReached?: boolean
  } = {},
) {
  const isReached = ref(false)
  function measure(): void {
    const isThere = !!area.value && isReady() && isAtEnd(area.value)
    isReached.value = isThere || (staysReached && isReached.value)
  }

  let stop = () => {}
  watch(
    [area, isReady],
    ([element]) => {
      stop()
      measure()
      if (!element) return
      const sizes = new ResizeObserver(measure)
      for (const watched of [element, ...element.children]) sizes.observe(watched)
      element.addEventListener('scroll', measure, { passive: true })
      stop = () => {
        sizes.disconnect()
        element.removeEventListener('scroll', measure)
      }
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(() => stop())

  return reactive({
    isReached,
    measure,
    /** Forgets that the end was reached. */
    restart() {
      isReached.value = false
      measure()
    },
  })
}
