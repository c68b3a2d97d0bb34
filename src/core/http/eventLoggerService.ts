import { myrest } from '@/core/http/myrest'
import type { RestResult } from '@/core/http/types'
import { knownUser } from '@/core/page'

export interface ViewedRecord {
  _id?: string
  name?: string
  ownerId?: string
}

/** Records that the user viewed a record; `type` names its kind, such as "EMPLOYEE" or "NCR". */
export async function logViewEvent(record: ViewedRecord, type: string): Promise<RestResult<unknown>> {
  const user = await knownUser()
  return myrest({
    method: 'POST',
    root: 'tulan',
    segments: ['event-log'],
    data: {
      _class: 'com.halvestor.tulan.log.ViewLog',
      createdByRef: user.createRef(),
      logOwnerRefs: [{ _id: record._id, name: record.name, type }],
      ...(record.ownerId && { ownerId: record.ownerId }),
    },
  })
}
