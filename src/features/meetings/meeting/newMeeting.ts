import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import type { PendingValues } from '@/framework/router/stateDef'
import { clock } from '@/ui/clock'
import { type Meeting, readNextMandatoryDate } from './meeting'

/** What a new meeting of a company starts with. It has its id at once, so that agenda items can refer to it. */
export async function newMeeting(values: PendingValues): Promise<Meeting> {
  const company = await values.company
  const [_id, next] = await Promise.all([
    entityService.getNewId(),
    readNextMandatoryDate(company._id, new Date(clock.now()).toISOString()),
  ])
  const location = company.address?.addressText
  return {
    _id,
    companyRefs: [createReference(company)],
    attendeeRefs: [],
    agendaItems: [],
    decisions: [],
    meetingReminderEmailEnabled: true,
    ...next,
    ...(location && { location }),
  }
}
