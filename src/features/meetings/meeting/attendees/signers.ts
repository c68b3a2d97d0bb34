import type { MeetingAttendeeRow } from './attendees'

/** The address of the minutes with a field for each signer, in the order of the rows. */
export function withSigners(report: string, rows: readonly MeetingAttendeeRow[]): string {
  if (!report || !rows.length) return report
  const ids = rows.flatMap(({ entityRef, signatureRequired }) => (signatureRequired ? entityRef._id : []))
  return `${report}${report.includes('?') ? '&' : '?'}signatureFieldsInfo=${ids.join()}`
}

export function moved<Row>(rows: readonly Row[], from: number, to: number): Row[] {
  return rows.toSpliced(from, 1).toSpliced(to, 0, rows[from]!)
}
