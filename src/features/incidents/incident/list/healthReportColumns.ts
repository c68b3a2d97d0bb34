import { type Column, column } from '@/framework/table/columns'
import type { HealthReport } from '../incident'

/** The compact form is for the page of the incident itself. */
export const healthReportColumns = ({ compact }: { compact?: boolean } = {}): Column<HealthReport>[] => [
  ...(compact
    ? [
        column<HealthReport>('FORMS.REFERENCE', '_id', 'EXAMINATION_REPORT', {
          nameSource: 'uniqueName',
          card: 'title',
        }),
      ]
    : [
        column<HealthReport>('FORMS.REFERENCE', 'uniqueName', 'STRING'),
        column<HealthReport>('FORMS.NAME', '_id', 'EXAMINATION_REPORT', { card: 'title', wraps: true }),
      ]),
  column('FORMS.EMPLOYEE', 'employeeRef', 'ENTITY_RELATION', { card: 'text', wraps: true }),
  column('INCIDENT.RELATED', 'relatedIncidentRef', 'ENTITY_RELATION', { when: () => !compact, wraps: true }),
  column('EXAMINATION_REPORT.BEGIN_DATE', 'beginDate', 'SORTDAY', { card: 'start' }),
  column('EXAMINATION_REPORT.END_DATE', 'endDate', 'SORTDAY', { card: 'end' }),
  column('FORMS.DURATION_IN_DAYS', '_id', 'EXAMINATION_REPORT_DAYS', { byNumber: true }),
  column('FORMS.DESCRIPTION', 'description', 'STRING', { wraps: true }),
]
