/*
 * Works out from the rows, each an employee with their permits, which kinds of work lack an
 * approved permit, and sums that up as tiles. What is lacking goes by the newest permit for a kind
 * of work, so a later refusal outweighs an earlier approval.
 */
import { type Coverage, type CoverageRow, type CoverageTile, coverageTiles } from '@/features/employees'
import {
  type ActivityCode,
  type ActivityPermission,
  newestPermit,
} from '../activityPermission/activityPermission'

type Row = CoverageRow<ActivityPermission>

export const permitFor = ({ records }: Row, { _id }: ActivityCode): ActivityPermission | undefined =>
  newestPermit(records, _id)

/**
 * Without a permit the status is undefined, which differs from APPROVED, so the work counts as
 * lacking.
 */
export const lackingCodes = (row: Row, codes: readonly ActivityCode[]): ActivityCode[] =>
  codes.filter((code) => permitFor(row, code)?.approvalStatus !== 'APPROVED')

export const permitTiles = (
  coverage: Coverage<ActivityPermission>,
  codes: readonly ActivityCode[],
): CoverageTile[] =>
  coverageTiles(coverage, {
    needed: codes.length,
    // Counts kinds of work, not permits: two refused permits for one code add 1.
    lacking: (row) => lackingCodes(row, codes).length,
    present: coverage.rows
      .flatMap(({ records }) => records)
      .filter((one) => one.approvalStatus === 'APPROVED').length,
    labels: [
      'ACTIVITY_PERMISSION.TOTAL_EMPLOYEES',
      'ACTIVITY_PERMISSION.PERMITTED_EMPLOYEES',
      'ACTIVITY_PERMISSION.MISSING_EMPLOYEES',
      'ACTIVITY_PERMISSION.TOTAL_PERMISSIONS_GIVEN',
      'ACTIVITY_PERMISSION.TOTAL_PERMISSIONS_REQUIRED',
      'ACTIVITY_PERMISSION.TOTAL_MISSING_PERMISSIONS',
    ],
  })
