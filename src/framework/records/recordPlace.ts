import { inject } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import { go, useRouter } from '@/framework/router/router'
import type { Redirects } from './entityDetail'
import { useHostRecord } from './hostRecord'
import { recordDialogKey } from './recordDialog'

/** What the state's address has a place for. */
function paramsOf(state: string, event: string, { _id }: TulanRecord) {
  const url = String(useRouter().stateRegistry.get(state)?.url ?? '')
  const idParam = /:(\w+Id)\b/.exec(url)?.[1]
  return {
    ...(idParam && { [idParam]: _id }),
    ...(event === 'create' && url.includes('justSaved') && { justSaved: 'true' }),
  }
}

async function redirect<Kind extends TulanRecord>(
  after: Redirects<Kind>,
  event: keyof Redirects<Kind>,
  record: Kind,
): Promise<boolean> {
  const target = after[event]
  const destination =
    typeof target === 'string' ? { state: target, params: paramsOf(target, event, record) } : target?.(record)
  return !!destination && go(destination.state, destination.params)
}

/** The list of the company that a record belongs to, or of all companies. */
export const listOf =
  (list: string) =>
  ({ companyRef, companyRefs }: TulanRecord) => {
    const companyId = (companyRef ?? companyRefs?.[0])?._id
    return companyId ? { state: `company.list.${list}`, params: { companyId } } : { state: list }
  }

/** Where a record screen stands, and how it ends there. */
export function useRecordPlace<Kind extends TulanRecord>(after: Redirects<Kind> = {}) {
  const host = useHostRecord()
  const dialog = inject(recordDialogKey, undefined)
  const place: 'page' | 'dialog' | 'part' = host ? 'part' : dialog ? 'dialog' : 'page'
  return {
    host,
    place,
    /** True when another page is shown: only a page goes elsewhere by itself. */
    async leave(event: keyof Redirects<Kind>, record: Kind): Promise<boolean> {
      const isSaved = event === 'create' || event === 'update'
      if (place === 'dialog') dialog?.close(isSaved ? { ...record } : undefined)
      return place === 'page' && redirect(after, event, record)
    },
  }
}
