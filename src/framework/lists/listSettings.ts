import type { RecordAddress, RightId } from '@/catalog'
import type { QueryDate } from '@/core/records/entityQuery'
import { deriveAvailableDateFields, type DateField } from './listDateFilterFields'
import type { EnrichedEntity, EnrichedModule } from '../modules/definition'
import { recordAddress } from '../modules/names'

declare module '@/framework/router/stateDef' {
  interface StateData {
    /** What the list page starts from when it shows a declared list. */
    list?: ListSettings
  }
}

/** Which records a list is about, and what it can be narrowed by. */
export interface ListSettings {
  /** Address of the records, as "incident" or "healthcare/intervention". */
  entityPath: RecordAddress
  /** Without it the list doesn't open, and no menu leads to it. */
  rightId: RightId | null
  userQueryField?: string
  dateQueryField?: QueryDate
  availableDateFields: DateField[]
  dateFilterLabelKey?: string
  /** The list opens with what is newer than so many months. */
  since?: { months: number }
  hideUserFilter: boolean
  hideDateFilter: boolean
  hideCompanyFilter: boolean
  hideReport: boolean
  showArchivementFilter: boolean
}

function userFieldOf(entity: EnrichedEntity): string | undefined {
  if (entity.isAssignableToActor) return 'assigneeIds'
  return entity.isCreatedByActorEntity ? 'createdByActorIds' : undefined
}

function dateFieldOf(entity: EnrichedEntity): QueryDate | undefined {
  if (entity.isDueDatedEntity) return 'dueDate'
  return entity.isCreationDatedEntity ? 'creationDate' : undefined
}

export function listSettingsOf({ primaryEntity: entity, ui: { list = {} } }: EnrichedModule): ListSettings {
  return {
    entityPath: recordAddress(entity),
    rightId: entity.authorizationRights.listRightId ?? list.rightId ?? null,
    userQueryField: list.userQueryField ?? userFieldOf(entity),
    dateQueryField: list.dateQueryField ?? dateFieldOf(entity),
    availableDateFields: deriveAvailableDateFields(list, entity),
    dateFilterLabelKey: list.dateFilterLabelKey,
    since: list.dateMonthFilter ? { months: list.dateMonthFilter } : undefined,
    hideUserFilter: list.hideUserFilter === true,
    hideDateFilter: list.dateIntervalEnabled === false,
    hideCompanyFilter: list.hideCompanyFilter === true || !entity.isCompanyRelated,
    hideReport: list.hideReport === true,
    showArchivementFilter: list.showArchivementFilter ?? entity.isArchivableEntity,
  }
}
