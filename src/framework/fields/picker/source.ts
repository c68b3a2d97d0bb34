import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { clock } from '@/ui/clock'

/** A list of the host's, which may be on its way, or a search. Another function is another search. */
export interface Choices<Entry> {
  entries: readonly Entry[]
  isWaiting?: boolean
  search?: (text: string) => Promise<readonly Entry[]>
}

/** A search whose answers count as long as its limits are the same. */
export function useLimitedSearch<Entry>(limits: () => unknown, search: (text: string) => Promise<Entry[]>) {
  const known = computed(() => JSON.stringify(limits()))
  return computed(() => {
    void known.value
    return (text: string) => search(text)
  })
}

type Found<Entry> = readonly Entry[] | undefined

const pause = 250
/** What comes later still counts. */
const longestWait = 10_000

/** What there is to choose from for a text, which is undefined while nothing is wanted. */
export function useSource<Entry>(choices: () => Choices<Entry>, text: () => string | undefined) {
  const search = () => choices().search
  const question = shallowRef<{ text: string; answer: Promise<Found<Entry>> }>()
  const state = ref<'asked' | 'answered' | 'failed'>('asked')
  /** Also for an older text, until the next answer is there. */
  const found = shallowRef<readonly Entry[]>([])

  const isAsked = () => question.value?.text === text()
  const isMissing = computed(() =>
    search() ? text() !== undefined && !(isAsked() && state.value === 'answered') : !!choices().isWaiting,
  )
  const hasFailed = computed(() => isMissing.value && isAsked() && state.value === 'failed')
  const isWaiting = computed(() => isMissing.value && !hasFailed.value)

  const listIsThere = (): Promise<readonly Entry[]> =>
    new Promise((resolve) => {
      const isOnItsWay = () => choices().isWaiting
      watch(isOnItsWay, () => resolve(choices().entries), { once: true })
    })

  /** Doesn't wait for a pause. Answers with nothing after a failure, or when there is no answer for long. */
  function ask(asked: string): Promise<Found<Entry>> {
    const find = search()
    if (!find && !choices().isWaiting) return Promise.resolve(choices().entries)
    if (question.value?.text === asked && state.value !== 'failed') return question.value.answer
    const answer = new Promise<Found<Entry>>((resolve) => {
      function take(entries?: readonly Entry[]): void {
        stop()
        // The page may have changed meanwhile what can be found.
        resolve(search() === find ? entries : ask(asked))
        if (question.value !== own) return
        own.answer = Promise.resolve(entries)
        state.value = entries ? 'answered' : 'failed'
        found.value = entries ?? []
      }
      const stop = clock.after(longestWait, take)
      void (find?.(asked) ?? listIsThere()).then(take, () => take())
    })
    const own = { text: asked, answer }
    // A name that was entered before leaves the search for what is typed now alone.
    if (asked !== text()) return answer
    question.value = own
    state.value = 'asked'
    return answer
  }

  /** What is asked next is looked for anew. */
  const forget = () => void (question.value = undefined)

  let stop = () => {}
  onScopeDispose(() => stop())
  watch(
    [text, search, isWaiting],
    ([asked = '', now], [, before]) => {
      stop()
      if (now !== before) {
        forget()
        found.value = []
      }
      if (now && isWaiting.value) stop = clock.after(asked ? pause : 0, () => void ask(asked))
    },
    { immediate: true },
  )

  return {
    entries: computed(() => (search() ? found.value : choices().entries)),
    isWaiting,
    hasFailed,
    ask,
    forget,
  }
}
