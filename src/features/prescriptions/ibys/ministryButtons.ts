import type { ButtonStyle } from '@/ui/dialogs/dialogs'
import { type ActionColumn, rowAction, type RowActionOptions } from '@/framework/table/columns'
import type { ReportedRecord } from './ibys'

const details = 'training-v2.SHOW_DETAILS'

/** What a row's button is called, by the states that have it. */
const buttons: { states: readonly string[]; label: string; style: ButtonStyle }[] = [
  { states: ['NOT_SENT'], label: 'ACTIONS.DETAIL', style: 'success' },
  {
    states: ['SENT_ERROR', 'STEP1_PARTIAL', 'STEP1_ERROR', 'STEP2_ERROR', 'STEP2_PARTIAL'],
    label: 'IBYS.SHOW_ERROR',
    style: 'danger',
  },
  { states: ['SENT_SUCCESSFUL', 'STEP2_SUCCESSFUL', 'STEP1_SUCCESSFUL'], label: details, style: 'warning' },
]

/**
 * For lists of records that are reported to the ministry: one button a row, which says how that went.
 *
 * @example const columns = [...others, ...ministryButtons<Session>((row) => go('training', { trainingId: row._id }))]
 */
export const ministryButtons = <Row extends ReportedRecord>(
  open: (row: Row) => void,
  { when, ...options }: RowActionOptions<Row> = {},
): ActionColumn<Row>[] =>
  buttons.map(({ states, label, style }) =>
    rowAction<Row>(label, open, {
      ...options,
      style,
      when: (row) => states.includes(row.ministerySendState ?? '') && (!when || when(row)),
    }),
  )
