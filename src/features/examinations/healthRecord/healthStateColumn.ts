import { column, type ColumnOptions, type ValueColumn } from '@/framework/table/columns'

/** Whether the record is complete, or waits for somebody who may complete it. */
export const healthStateColumn = <Row extends object>(options: ColumnOptions = {}): ValueColumn<Row> =>
  column<Row>('FORMS.HEALTHDATA_STATE.STATE', 'state' as never, 'HEALTHDATA_STATE', {
    module: 'HEALTHDATA_STATE',
    wraps: true,
    ...options,
  })
