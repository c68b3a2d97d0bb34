/*
 * Counts the records of a list request into four labelled figures. Both reports come from one
 * function and differ only in the label of the total.
 */
import type { ListReport, ReportRequest } from '../../records/reports.ts'

/** How much of the listed work is open, late and done. */
const reportOf =
  (total: string) =>
  ({ list }: ReportRequest): Partial<ListReport> => {
    // Late ones are counted among the open ones, so a completed record past its date isn't late.
    // Suspended records count in the total alone.
    const open = list.filter(({ state }) => state === 'Open')
    return {
      statValues: [
        { name: total, value: list.length },
        { name: 'TASK.STATES.Open', value: open.length },
        {
          name: 'PREVENTIVE.OVERDUE',
          value: open.filter(({ dueDate }) => dueDate && Number(dueDate) < Date.now()).length,
        },
        { name: 'TASK.STATES.Completed', value: list.filter(({ state }) => state === 'Completed').length },
      ],
    }
  }

export const actionReport = reportOf('PREVENTIVE.MULTIPLE_NAME')
export const itemReport = reportOf('ACTION_ITEM.MULTIPLE_NAME')
