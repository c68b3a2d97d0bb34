import { onScopeDispose, shallowReactive, watch } from 'vue'

/** A read as a screen shows it: on its way, failed, or there. */
export interface Read<Data> {
  /** Missing until the answer is there, and after a failure. A screen may set it to what it has just saved. */
  data: Data | undefined
  readonly isLoading: boolean
  readonly hasFailed: boolean
  /** It has failed because the user may not see it: its place stays empty. */
  readonly isRefused?: boolean
  /** Reads again; the last answer stays meanwhile. Never rejects. */
  reload(): Promise<void>
}

/** What a source gives while there is nothing to read. */
type Idle = undefined | null | false

/**
 * Reads something for a screen, and again whenever `source` gives other contents; only the newest answer
 * counts. Nothing is read while the source is undefined, null or false. `<read-state>` shows the result.
 *
 * For all that the page can open without: a state whose `resolve` rejects doesn't open.
 *
 * @example
 * const zones = useRead(
 *   () => company._id,
 *   (id) => entityService.queryList<Zone>('zone', { companyIds: [id] }),
 * )
 * const countries = useRead(referenceService.getCountries)
 */
export function useRead<Data>(load: () => Promise<Data>): Read<Data>
export function useRead<Source, Data>(
  source: () => Source | Idle,
  load: (source: Source) => Promise<Data>,
): Read<Data>
export function useRead(first: () => unknown, second?: (source: unknown) => Promise<unknown>): Read<unknown> {
  const source = second ? first : () => true
  const load = second ?? (() => first())
  const read = shallowReactive({
    data: undefined as unknown,
    isLoading: false,
    hasFailed: false,
    isRefused: false,
    reload,
  })
  let newest = 0

  async function reload(): Promise<void> {
    const call = ++newest
    const wanted = source()
    const isIdle = wanted === undefined || wanted === null || wanted === false
    Object.assign(read, { isLoading: !isIdle, hasFailed: false, isRefused: false })
    if (isIdle) return
    try {
      const data = await load(wanted)
      if (call === newest) Object.assign(read, { data, isLoading: false })
    } catch (failure) {
      const isRefused = Object(failure).status === 403
      if (call === newest)
        Object.assign(read, { data: undefined, isLoading: false, hasFailed: true, isRefused })
      // The request layer has told of a failed request; anything else is a fault in the code.
      if (!Object(failure)._ignorable) console.error(failure)
    }
  }

  watch(
    () => JSON.stringify(source()),
    () => {
      read.data = undefined
      void reload()
    },
    { immediate: true },
  )
  onScopeDispose(() => newest++, true)
  return read
}
