import { ref, type Ref, watch } from 'vue'

/**
 * The least height of an element, once `state` has changed: what it was before. So the next rows stay under the
 * pointer when a decision leaves fewer buttons in this one.
 *
 * @example <li ref="row" :style="{ minHeight }">
 */
export function useHeldHeight(element: Readonly<Ref<HTMLElement | null>>, state: () => unknown): Ref<string> {
  const minHeight = ref('')
  watch(state, () => (minHeight.value = `${element.value?.getBoundingClientRect().height ?? 0}px`))
  return minHeight
}
