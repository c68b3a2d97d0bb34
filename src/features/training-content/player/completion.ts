import { rest } from '@/core/http/myrest'
import { knownUser } from '@/core/page'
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

/** Notes on the server that a trainee has watched a video to its end. */
export async function storeCompletion({ video, trainee, ...viewing }: Viewing): Promise<void> {
  const event: OfflineTrainingVideoEvent = {
    _class: eventClass,
    ...viewing,
    completed: true,
    videoRef: createReference(video),
    ownerId: video.ownerId,
  }
  if (trainee.tokenId) {
    await rest({ method: 'POST', ...traineeAddresses(trainee).videoEvents(), data: event, unattended: true })
    return
  }
  const user = await knownUser()
  const query = { createdByActorIds: [user._id], completed: false, videoIds: [video._id] }
  const open = await post<{ list?: OfflineTrainingVideoEvent[] }>('video-event/query', {
    data: query,
    cacheable: false,
  }).catch(otherwise(undefined))
  const begun = open?.list?.[0]
  if (begun) await put('video-event', { data: { ...begun, completed: true } })
  else await post('video-event', { data: { ...event, createdByRef: viewerRef(user) }, unattended: true })
}

/** Here the server wants the whole name of the class. */
function viewerRef(user: Parameters<typeof createReference>[0]): EntityReference {
  const reference = createReference(user!)
  return reference.type === employeeUser.alias ? { ...reference, type: employeeUser.class } : reference
}
