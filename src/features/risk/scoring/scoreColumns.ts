import { column, type ColumnOptions, type ValueColumn } from '@/framework/table/columns'

interface ScoreColumnOptions extends ColumnOptions {
  /** Where a row has its scoring. */
  path?: string
}

/**
 * The band of each row's score.
 *
 * @example riskBandColumn<NearMiss>({ card: 'end' })
 */
export const riskBandColumn = <Row extends object>({
  path = 'riskScoring',
  ...options
}: ScoreColumnOptions = {}): ValueColumn<Row> =>
  column<Row>('LIST.GENERAL.RISK_SCORE', path as never, 'RISK_BAND', options)

/** The score itself, for exports only. */
export const riskScoreColumn = <Row extends object>({
  path = 'riskScoring',
  ...options
}: ScoreColumnOptions = {}): ValueColumn<Row> =>
  column<Row>('LIST.GENERAL.RISK_SCORE_NUMBER', path as never, 'RISK_SCORE', { exportOnly: true, ...options })
