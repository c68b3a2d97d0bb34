/*
 * Maps changing and deleting agenda items and decisions to permission keys, with separate keys for
 * other users' records.
 */
import type { RecordRights } from '@/framework/records/entityDetail'
import type { ContentItem } from './contentItem'

export const contentRights: RecordRights<ContentItem> = {
  modify: 'MEETING_MODIFY_CREATEDBY_SELF',
  delete: 'MEETING_DELETE_CREATEDBY_SELF',
  modifyOthers: 'OTHERUSER_RELATED_DATA_MODIFY_MEETINGDECISION',
  deleteOthers: 'OTHERUSER_RELATED_DATA_DELETE_MEETINGDECISION',
}
