import { get } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { ItemGroups, PlannedItem } from '@/framework/planning/planningTableService'

/** A piece of work that is done once: a corrective action, a task, a training. */
export interface Scheduleable extends TulanRecord, PlannedItem {
  state?: string
  assigneeRefs?: EntityReference[]
  userRef?: EntityReference
}

export interface ActivityReport {
  /** By the names that the server has for the groups. */
  groupedScheduleables?: ItemGroups<Scheduleable>
}

/** Stands for the work of all years. */
export const allYears = '0'

export const readReport = (
  companyId?: string,
  jobId?: string,
  year: string = allYears,
): Promise<ActivityReport> => get(['simple-task/activity-report/company', companyId, 'job', jobId, year])

const preventiveClass = 'com.halvestor.tulan.model.preventive.PreventiveAction'

export const isPreventive = ({ _class }: TulanRecord): boolean => _class === preventiveClass

/** The first assignee of an action also counts as its user; records with states say in these that they are done. */
const planned = (item: Scheduleable): Scheduleable => ({
  ...item,
  completed: item.completed ?? item.state === 'Completed',
  ...(isPreventive(item) && item.assigneeRefs?.length && { userRef: item.assigneeRefs[0] }),
})

export const preparedGroups = ({ groupedScheduleables = {} }: ActivityReport): ItemGroups<Scheduleable> =>
  Object.fromEntries(Object.entries(groupedScheduleables).map(([name, items]) => [name, items.map(planned)]))
