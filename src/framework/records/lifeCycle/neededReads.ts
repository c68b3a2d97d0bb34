import { nextTick, onScopeDispose, shallowReactive, watch } from 'vue'
import type { Read } from '@/core/read/useRead'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { NotSaved } from '../entityDetail'

export type NeededRead = Pick<Read<unknown>, 'isLoading' | 'hasFailed' | 'isRefused' | 'reload'>

const wantsAnotherTry = () =>
  confirm({
    title: t('RECORD.NOT_WHOLE.TITLE'),
    message: t('RECORD.NOT_WHOLE.MESSAGE'),
    confirmLabel: t('RECORD.TRY_AGAIN'),
    cancelLabel: t('ACTIONS.CANCEL'),
  })

/** What a form reads in order to store it. Saved without it, the record would say that there is none. */
export function useNeededReads() {
  const needs = shallowReactive(new Set<{ read: NeededRead; isNeeded(): boolean }>())
  // No other try gives the user what they may not see: the form is saved without it.
  const isMissing = ({ isLoading, hasFailed, isRefused }: NeededRead) =>
    isLoading || (hasFailed && !isRefused)
  const missing = () =>
    [...needs].filter(({ read, isNeeded }) => isMissing(read) && isNeeded()).map(({ read }) => read)
  const isOnItsWay = () => missing().some(({ isLoading }) => isLoading)

  const arrival = () =>
    new Promise<void>((resolve) => {
      const stop = watch(isOnItsWay, () => resolve(stop()), { flush: 'post' })
    })

  return {
    add(read: NeededRead, isNeeded = () => true): void {
      // Several places may wait for the same.
      const need = { read, isNeeded }
      needs.add(need)
      onScopeDispose(() => needs.delete(need), true)
    },

    /** Resolves when everything is in the form; rejects when the user gives up what can't be read. */
    async arrive(): Promise<void> {
      if (!needs.size) return
      while (true) {
        // The form takes over what has arrived, and may read more because of it.
        await nextTick()
        const waiting = missing()
        if (!waiting.length) return
        if (isOnItsWay()) await arrival()
        else if (await wantsAnotherTry()) await Promise.all(waiting.map((read) => read.reload()))
        else throw new NotSaved('What the form stores could not be read')
      }
    },
  }
}
