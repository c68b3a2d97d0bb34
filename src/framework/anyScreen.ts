// What `recordScreen`, `listScreen` and `importScreen` have in common. Every screen loads all of this, so it
// holds only what the page frame needs anyway.
export { page } from '@/core/page'
export { useRead } from '@/core/read/useRead'
export { entityService } from '@/core/records/entityService'
export type { EntityQuery, EntityReference, TulanRecord } from '@/core/records/types'
export { confirm, inform, openForm } from '@/ui/dialogs/dialogs'
export { events } from '@/ui/events'
export { myalert } from '@/ui/messages/myalert'
export { t } from '@/ui/translate'
export { canCreateRecord, openRecordDialog, openStoredRecordDialog } from './fields/picker/recordForms'
export { go, useNavigation } from './router/router'
export type { NextStep } from './states/callToAction'
export { type Column, column } from './table/columns'
