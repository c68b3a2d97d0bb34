import { inject } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import { continueAs, forgetVisit, useNavigation, useRouter, useState } from '@/framework/router/router'
import type { Destination, RecordState, Redirects } from './entityDetail'
import { useHostRecord } from './hostRecord'
import { recordDialogKey } from './recordDialog'
import { recordStepKey } from './recordStep'

/** The record's id and `justSaved`, as far as the state's address has these parameters. */
function paramsOf(state: string, event: string, { _id }: TulanRecord) {
  const url = String(useRouter().stateRegistry.get(state)?.url ?? '')
  const idParam = /:(\w+Id)\b/.exec(url)?.[1]
  return {
    ...(idParam && { [idParam]: _id }),
    ...(event === 'create' && url.includes('justSaved') && { justSaved: 'true' }),
  }
}

/** Whether a record screen is a page, a dialog, a wizard's step or part of another record, and how it ends there. */
export function useRecordPlace<Kind extends TulanRecord>(after: Redirects<Kind> = {}) {
  const { go, isLeft } = useNavigation()
  const host = useHostRecord()
  const dialog = inject(recordDialogKey, undefined)
  const step = host || dialog ? undefined : inject(recordStepKey, undefined)
  const place: RecordState<Kind>['place'] = host ? 'part' : dialog ? 'dialog' : step ? 'step' : 'page'

  function destinationAfter(event: keyof Redirects<Kind>, record: Kind): Destination | undefined {
    const target = after[event]
    return typeof target === 'string'
      ? { state: target, params: paramsOf(target, event, record) }
      : target?.(record)
  }

  async function redirect(event: keyof Redirects<Kind>, record: Kind): Promise<boolean> {
    const destination = destinationAfter(event, record)
    // Back must lead neither to the empty form nor to a record that is gone, and not to the same page again.
    const staysHere = event === 'update' && destination?.state === useState().name
    const replace = event === 'create' || event === 'delete' || staysHere
    // Some may make records that they may not open: what they have saved stays on the page, which no way back finds.
    const onRefused = event === 'create' ? () => continueAs('home') : undefined
    return !!destination && go(destination.state, destination.params, { replace, onRefused })
  }

  return {
    host,
    /** The wizard that saves the record, if one does. */
    wizard: step?.savesRecord ? step : undefined,
    place,
    /** Whoever closes a dialog before all is saved leaves a stored record behind. */
    tellStored: (record: Kind) => void (place === 'dialog' && dialog?.onStored?.({ ...record })),
    /** A new record is stored, and its form still open: a reload and the way back lead on, and not to another one. */
    showAsStored(record: Kind): void {
      const next = place === 'page' && !isLeft() && destinationAfter('create', record)
      if (!next) return
      continueAs(next.state, next.params)
      forgetVisit()
    },
    /** True when another page is shown: only a page goes elsewhere by itself. */
    async leave(event: keyof Redirects<Kind>, record: Kind): Promise<boolean> {
      const isSaved = event === 'create' || event === 'update'
      if (place === 'dialog' && (event === 'revision' || event === 'rollback')) {
        await dialog?.showRevision?.(record, event === 'revision')
        return true
      }
      if (place === 'dialog' && event === 'delete') dialog?.onDeleted?.()
      // A dialog that was opened for reading goes back to that.
      const staysOpen = event === 'cancel' && dialog?.isForViewing
      if (place === 'dialog' && !staysOpen) dialog?.close(isSaved ? { ...record } : undefined)
      return place === 'page' && redirect(event, record)
    },
  }
}
