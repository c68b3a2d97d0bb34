import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { clock } from '@/ui/clock'

const pause = 250

/** What the server finds for a text, asked once the user pauses; the text is undefined while nothing is wanted. */
export function useFoundEntries<Entry>(
  text: () => string | undefined,
  search: (text: string) => Promise<readonly Entry[]>,
) {
  const answer = shallowRef<{ text: string; entries: readonly Entry[] }>()
  const failedFor = ref<string>()
  const isMissing = () => text() !== undefined && answer.value?.text !== text()

  let question: { text: string; isOver: Promise<void> } | undefined
  function ask(asked: string): Promise<void> {
    if (question?.text === asked) return question.isOver
    failedFor.value = undefined
    const isNewest = () => question === own
    const own = {
      text: asked,
      isOver: search(asked)
        .then((entries) => void (isNewest() && (answer.value = { text: asked, entries })))
        .catch(() => void (isNewest() && (failedFor.value = asked)))
        .finally(() => isNewest() && (question = undefined)),
    }
    question = own
    return own.isOver
  }

  let stop = () => {}
  onScopeDispose(() => stop())
  watch(
    text,
    (asked) => {
      stop()
      if (isMissing()) stop = clock.after(asked ? pause : 0, () => void ask(asked!))
    },
    { immediate: true },
  )

  const hasFailed = computed(() => text() !== undefined && failedFor.value === text())
  return {
    /** Also older ones, until the next answer is there. */
    entries: computed(() => (!hasFailed.value && answer.value?.entries) || []),
    isWaiting: computed(() => isMissing() && !hasFailed.value),
    hasFailed,
    isMissing,
    /** Doesn't wait for a pause. */
    ask,
  }
}
