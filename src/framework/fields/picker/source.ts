import { computed, onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'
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

interface Question<Entry> {
  text: string
  state: 'asked' | 'answered' | 'failed'
  answer?: Promise<Found<Entry>>
}

const pause = 250
/** What comes later still counts. */
const longestWait = 10_000

/** What there is to choose from for a text, which is undefined while nothing is wanted. */
export function useSource<Entry>(choices: () => Choices<Entry>, text: () => string | undefined) {
  const question = shallowRef<Question<Entry>>()
  /** Also for an older text, until the next answer is there. */
  const found = shallowRef<readonly Entry[]>([])

  const listIsThere = (): Promise<readonly Entry[]> =>
    new Promise((resolve) => {
      const isWaiting = () => choices().isWaiting
      watch(isWaiting, () => resolve(choices().entries), { once: true })
    })

  const isMissing = computed(() => {
    const { search, isWaiting } = choices()
    if (!search) return !!isWaiting
    return text() !== undefined && (question.value?.text !== text() || question.value?.state !== 'answered')
  })
  const hasFailed = computed(
    () => isMissing.value && question.value?.state === 'failed' && question.value.text === text(),
  )
  const isWaiting = computed(() => isMissing.value && !hasFailed.value)
  const entries = computed(() => {
    if (!choices().search) return choices().entries
    return hasFailed.value ? [] : found.value
  })

  /** Doesn't wait for a pause. Answers with nothing after a failure, or when there is no answer for long. */
  function ask(asked: string): Promise<Found<Entry>> {
    const { search } = choices()
    const last = question.value
    if (!search && !choices().isWaiting) return Promise.resolve(choices().entries)
    if (last?.text === asked && last.state === 'answered') return Promise.resolve(found.value)
    if (last?.text === asked && last.state === 'asked') return last.answer!
    const own = shallowReactive<Question<Entry>>({ text: asked, state: 'asked' })
    question.value = own
    own.answer = new Promise((resolve) => {
      const stop = clock.after(longestWait, () => take())
      function take(answer?: readonly Entry[]): void {
        stop()
        // The page may have changed meanwhile what can be found.
        resolve(choices().search === search ? answer : ask(asked))
        own.state = answer ? 'answered' : 'failed'
        if (answer && question.value === own) found.value = answer
      }
      void (search?.(asked) ?? listIsThere()).then(take, () => take())
    })
    return own.answer
  }

  /** What is asked next is looked for anew. */
  const forget = () => void (question.value = undefined)

  const search = () => choices().search
  watch(
    search,
    () => {
      forget()
      found.value = []
    },
    { flush: 'sync' },
  )
  let stop = () => {}
  onScopeDispose(() => stop())
  watch(
    [text, search, isWaiting],
    ([asked = '']) => {
      stop()
      if (search() && isWaiting.value) stop = clock.after(asked ? pause : 0, () => void ask(asked))
    },
    { immediate: true },
  )

  return { entries, isWaiting, hasFailed, ask, forget }
}
