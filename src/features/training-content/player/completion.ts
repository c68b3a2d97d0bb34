/*
 * Prepares the storing of a finished viewing and hands back a function that does the sending, so
 * that collecting the data and sending it can fail and be repeated apart. A trainee with a token
 * is served by his own addresses, without any lookup of a user. For the others an unfinished event
 * of the same user and video is completed, and a new one is posted only where none is found.
 */
import { rest } from '@/core/http/myrest'
import { knownUser } from '@/core/page'
import { newRecordId } from '@/core/recordId'
import { createReference } from '@/core/records/references'
import { otherwise, post, put } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import type { OfflineTrainingVideoEvent, VideoResource } from '../onlineTraining'
import { type Trainee, traineeAddresses } from '../trainee'

const eventClass = 'com.halvestor.tulan.model.resource.video.OfflineTrainingVideoEvent'
const employeeUser = { alias: '.EmployeeUser', class: 'com.halvestor.tulan.model.EmployeeUser' }

interface Viewing {
  video: VideoResource
  trainee: Trainee
  relatedSpecRef: EntityReference
  startDate: number
  endDate: number
}

/** Notes on the server that a trainee has watched a video to its end: one note, however often it is stored. */
export async function noteOf({ video, trainee, ...viewing }: Viewing): Promise<() => Promise<unknown>> {
  // Built once, outside the returned functions: each further call of them sends the same _id.
  const event: OfflineTrainingVideoEvent = {
    _id: newRecordId(),
    _class: eventClass,
    ...viewing,
    completed: true,
    videoRef: createReference(video),
    ownerId: video.ownerId,
  }
  if (trainee.tokenId)
    return () =>
      rest({ method: 'POST', ...traineeAddresses(trainee).videoEvents(), data: event, unattended: true })
  const user = await knownUser()
  const query = { createdByActorIds: [user._id], completed: false, videoIds: [video._id] }
  const open = await post<{ list?: OfflineTrainingVideoEvent[] }>('video-event/query', {
    data: query,
    cacheable: false,
  }).catch(otherwise(undefined))
  const begun = open?.list?.[0]
  // The event found keeps its own _id, and only completed changes.
  return begun
    ? () => put('video-event', { data: { ...begun, completed: true } })
    : () => post('video-event', { data: { ...event, createdByRef: viewerRef(user) }, unattended: true })
}

/** Here the server wants the whole name of the class. */
function viewerRef(user: Parameters<typeof createReference>[0]): EntityReference {
  // A type of ".EmployeeUser" is replaced by the full class name, while other types pass
  // unchanged.
  const reference = createReference(user!)
  return reference.type === employeeUser.alias ? { ...reference, type: employeeUser.class } : reference
}
