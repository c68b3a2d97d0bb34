import { rendererService } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import type { HealthReport } from '../incident'

const linkTo = rendererService.Renderer('ENTITY_RELATION')

const reportLink = (title: string, text: 'name' | 'uniqueName') =>
  column<HealthReport>(
    title,
    '_id',
    (_id, type, report) => linkTo({ _id, name: report[text], type: report._class }, type),
    { card: 'title', wraps: text === 'name' },
  )

/** The compact form is for the page of the incident itself. */
export const healthReportColumns = ({ compact }: { compact?: boolean } = {}): Column<HealthReport>[] => [
  ...(compact
    ? [reportLink('FORMS.REFERENCE', 'uniqueName')]
    : [column<HealthReport>('FORMS.REFERENCE', 'uniqueName', 'STRING'), reportLink('FORMS.NAME', 'name')]),
  column('FORMS.EMPLOYEE', 'employeeRef', 'ENTITY_RELATION', { card: 'text', wraps: true }),
  column('INCIDENT.RELATED', 'relatedIncidentRef', 'ENTITY_RELATION', { when: () => !compact, wraps: true }),
  column('EXAMINATION_REPORT.BEGIN_DATE', 'beginDate', 'SORTDATE', { card: 'start' }),
  column('EXAMINATION_REPORT.END_DATE', 'endDate', 'SORTDATE', { card: 'end' }),
  column('FORMS.DURATION_IN_DAYS', 'durationInDays', 'INTEGER'),
  column('FORMS.DESCRIPTION', 'description', 'STRING', { wraps: true }),
]
