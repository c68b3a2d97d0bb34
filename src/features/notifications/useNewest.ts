import { computed, reactive, ref } from 'vue'
import type { UserNotification } from './notification'

/** Thousands at once would keep the page from answering. */
const atOnce = 50

/** The newest notifications of a list, and more of them whenever the user asks. */
export function useNewest(list: () => readonly UserNotification[]) {
  const most = ref(atOnce)
  const ordered = computed(() =>
    list().toSorted((one, other) => Number(other.creationDate ?? 0) - Number(one.creationDate ?? 0)),
  )
  return reactive({
    shown: computed(() => ordered.value.slice(0, most.value)),
    /** How many are not shown yet. */
    rest: computed(() => Math.max(0, ordered.value.length - most.value)),
    showMore: (): void => void (most.value += atOnce),
  })
}
