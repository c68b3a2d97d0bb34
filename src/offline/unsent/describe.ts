/*
 * Puts an entry of unsent writes into words: a name, a kind such as new or changed, a timestamp, a
 * state and possibly a warning. The name and kind come from one write or, where that would say too
 * little, from the record that the writes belong to. The state comes from the first write with a
 * problem, or from the first write if there is none. The warning may come from a later write with
 * a problem than the state does.
 */
import { recordTypes } from '@/catalog/recordTypes'
import { fullClassName } from '@/catalog/recordTypes/recordType'
import { isRecord } from '@/core/http/calls'
import { isRepeatable } from '@/core/http/repeatable'
import { typeInfo } from '@/core/records/typeInfo'
import { serviceMessages } from '@/core/serviceMessages'
import { t } from '@/ui/translate'
import type { OfflineRequestRecord } from '../device/database'
import { queuedRecord } from '../device/patching'
import type { Entry } from './entries'

function typeNameOf({ entityPath }: OfflineRequestRecord): string {
  if (entityPath === 'resource') return t('OFFLINE.UNSENT.FILE')
  const type = recordTypes.find(({ path }) => path === entityPath)
  const info = type && (typeInfo.getTypeInfo(fullClassName(type.class)) ?? typeInfo.getTypeInfo(type.name))
  return info?.name || t('OFFLINE.UNSENT.RECORD')
}

function stateOf({ problem }: OfflineRequestRecord): string {
  if (!problem) return t('OFFLINE.UNSENT.STATE_WAITING')
  if (problem.reason === 'expired') return t('OFFLINE.UNSENT.STATE_EXPIRED')
  if (problem.reason === 'unanswered') return t('OFFLINE.UNSENT.STATE_UNANSWERED')
  if (problem.reason === 'conflict') return t('OFFLINE.UNSENT.STATE_CONFLICT')
  // An error that is no object is read as an empty one, so that only the status can then mark the
  // write as forbidden.
  const { Def, DefParams, removed } = isRecord(problem.error) ? problem.error : {}
  if (problem.status === 403 || removed === false) return t('OFFLINE.UNSENT.STATE_FORBIDDEN')
  const reason = Def && serviceMessages.find(`SERVER.${Def}`, DefParams as unknown[] | undefined)
  // Without a message for the server's code the status takes its place: a 409 with no `Def` gives
  // the reason 409.
  return t('OFFLINE.UNSENT.STATE_REFUSED', { reason: reason || problem.status })
}

/** What sending the write again may do that the user can't want. */
function warningOf({ problem, isOvertaken }: OfflineRequestRecord, name: string): string | undefined {
  // The problem's own reason goes before `isOvertaken`, and a write without a problem gives no
  // warning even when it is overtaken.
  if (problem?.reason === 'unanswered') return t('OFFLINE.UNSENT.UNANSWERED_QUESTION', { name })
  if (problem?.reason === 'conflict') return t('OFFLINE.UNSENT.CONFLICT_QUESTION', { name })
  return problem && isOvertaken ? t('OFFLINE.UNSENT.OVERTAKEN_QUESTION', { name }) : undefined
}

const actions: Record<string, string> = {
  POST: 'OFFLINE.UNSENT.NEW',
  PUT: 'OFFLINE.UNSENT.CHANGED',
  DELETE: 'OFFLINE.UNSENT.DELETED',
}

function describeRecord({ writes, own, owner }: Entry) {
  const [first] = writes
  // A file that is left over says more than the record that it belongs to.
  const write = own ?? (owner && (writes.length > 1 || first!.entityPath !== 'resource') ? undefined : first)
  // Only an entry without a write of its own gets here, so `owner` is set. Two answers of an
  // inspection are named after the inspection, but a single photo is named after its file.
  if (!write) {
    const type = typeInfo.getTypeInfo(owner!.type)?.name || t('OFFLINE.UNSENT.RECORD')
    return { name: owner!.name || owner!.uniqueName || type, kind: t('OFFLINE.UNSENT.CHANGED', { type }) }
  }
  const { name, uniqueName } = queuedRecord(write)
  const type = typeNameOf(write)
  return {
    name: String(name || uniqueName || write.upload?.fileName || type),
    kind: t(isRepeatable(write) ? actions[write.method]! : 'OFFLINE.UNSENT.COMMAND', { type }),
  }
}

/** What has not been sent yet, in the user's words. */
export function describeEntry(entry: Entry) {
  const { writes } = entry
  const { name, kind } = describeRecord(entry)
  const setAside = writes.filter(({ problem }) => problem)
  // `entriesOf` makes no entry without a write, so both the first and the last one exist.
  return {
    name,
    kind,
    timestamp: writes.at(-1)!.timestamp,
    setAside,
    warning: setAside.map((write) => warningOf(write, name)).find(Boolean),
    state: stateOf(setAside[0] ?? writes[0]!),
  }
}
