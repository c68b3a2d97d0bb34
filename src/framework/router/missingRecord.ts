import { rejectionReasons } from '@/core/constants'
import { events } from '@/ui/events'
import { go, type StateChange, type StateParams } from './router'

export type RecordKind = 'company' | 'drug' | 'employee' | 'machinery' | 'managing-entity' | 'subcontractor'

/** Thrown by a resolve that was given no record and can't pick one itself. */
export class EntityNotSpecified extends Error {
  constructor(readonly kind: RecordKind) {
    super(rejectionReasons.ENTITY_NOT_SPECIFIED)
  }
}

/** `choose` says where a navigation goes that lacks its company, employee or the like. */
export function onMissingRecord(
  choose: (missing: StateChange & { kind: RecordKind }) => { state: string; params: StateParams },
): () => void {
  return events.on('state-change-error', (error) => {
    if (!(error.reason instanceof EntityNotSpecified)) return
    error.handled = true
    const target = choose({ state: error.state, params: error.params, kind: error.reason.kind })
    void go(target.state, target.params, { replace: error.fromAddress })
  })
}
