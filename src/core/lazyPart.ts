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

/** What a form is given of each part in it that has not loaded: nothing may be saved without it. */
export const missingPartKey: InjectionKey<(part: Loading) => void> = Symbol('missing part')

/** Most parts are there before that. */
const patience = 1000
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
      arrive(part)
      loading.hasFailed = false
    } catch (failure) {
      if (!loading.hasFailed) console.error(failure)
      loading.hasFailed = true
    }
    loading.isLoading = false
  }

  const place: Component = {
    inheritAttrs: false,
    props: { label: String },
    setup(props) {
      inject(missingPartKey, undefined)?.(loading)
      void reload()
      const tryAgain = async () => loading.hasFailed && !(await files.areGone()) && reload()
      onScopeDispose(clock.every(pause, () => void tryAgain()))
      return () => h(ReadFailure, { read: loading, label: props.label })
    },
  }
  return defineAsyncComponent({
    loader() {
      void reload()
      return arrived
    },
    delay: patience,
    loadingComponent: place,
  })
}
