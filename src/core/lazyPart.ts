import {
  type AsyncComponentLoader,
  type Component,
  defineAsyncComponent,
  h,
  inject,
  type InjectionKey,
  onScopeDispose,
  shallowReactive,
} from 'vue'
import { clock } from '@/ui/clock'
import { files, loadFile } from '@/ui/loadFile'
import ReadFailure from './read/ReadFailure.vue'
import type { Read } from './read/useRead'

type Loading = Pick<Read<unknown>, 'isLoading' | 'hasFailed' | 'reload'>

/** What a form is given of each part in it that is not there yet: nothing may be saved without it. */
export const missingPartKey: InjectionKey<(part: Loading) => void> = Symbol('missing part')

const pause = 5000

/**
 * A component whose file is loaded when it is first drawn. Where the file doesn't come, its place says so and offers
 * to try again, which also happens by itself.
 *
 * @example export const RiskTable = lazyPart(() => import('./risk/RiskTable.vue'))
 */
export function lazyPart<Part extends Component>(load: AsyncComponentLoader<Part>): Part {
  let arrive: (part: ReturnType<typeof load>) => void
  const arrived: ReturnType<typeof load> = new Promise((resolve) => (arrive = resolve))
  const loading = shallowReactive({ isLoading: false, hasFailed: false, reload })

  let running: Promise<void> | undefined
  function reload(): Promise<void> {
    running ??= tryToLoad().finally(() => (running = undefined))
    return running
  }
  async function tryToLoad(): Promise<void> {
    loading.isLoading = true
    try {
      const part = loadFile(load)
      await part
      // It goes on loading until it stands in its place: a form would be saved in between.
      arrive(part)
      loading.hasFailed = false
    } catch (failure) {
      if (!loading.hasFailed) console.error(failure)
      Object.assign(loading, { isLoading: false, hasFailed: true })
    }
  }

  const place = {
    // To Vue this is no component yet: a `ref` stays empty, and `@vue:mounted` waits for the part itself.
    __asyncLoader: load,
    inheritAttrs: false,
    props: { label: String },
    setup(props: { label?: string }) {
      inject(missingPartKey, undefined)?.(loading)
      void reload()
      onScopeDispose(clock.every(pause, () => void (loading.hasFailed && !files.areGone() && reload())))
      return () => (loading.hasFailed ? h(ReadFailure, { read: loading, label: props.label }) : null)
    },
  }
  return defineAsyncComponent({
    loader() {
      void reload()
      return arrived
    },
    delay: 0,
    loadingComponent: place as Component,
  })
}
