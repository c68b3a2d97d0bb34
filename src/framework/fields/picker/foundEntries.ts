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

  type Found = readonly Entry[] | undefined
  let question: { text: string; found: Promise<Found> } | undefined
  function ask(asked: string): Promise<Found> {
    if (question?.text === asked) return question.found
    failedFor.value = undefined
    const own = { text: asked, found: search(asked).then(take, () => take()) }
    function take(entries?: readonly Entry[]): Found {
      if (question !== own) return entries
      question = undefined
      if (entries) answer.value = { text: asked, entries }
      else failedFor.value = asked
      return entries
    }
    question = own
    return own.found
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
    /** Doesn't wait for a pause; answers with nothing after a failure. */
    ask,
  }
}
