import { rendererService } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import type { HealthReport } from '../incident'

const linkTo = rendererService.Renderer('ENTITY_RELATION')

export const healthReportColumns = ({ compact }: { compact?: boolean } = {}): Column<HealthReport>[] => [
  column('FORMS.REFERENCE', 'uniqueName', 'STRING'),
  column('FORMS.NAME', '_id', (_id, type, { name, _class }) => linkTo({ _id, name, type: _class }, type), {
    card: 'title',
    wraps: true,
  }),
  column('FORMS.EMPLOYEE', 'employeeRef', 'ENTITY_RELATION', { card: 'text' }),
  column('INCIDENT.RELATED', 'relatedIncidentRef', 'ENTITY_RELATION', { when: () => !compact }),
  column('EXAMINATION_REPORT.BEGIN_DATE', 'beginDate', 'SORTDATE', { card: 'start' }),
  column('EXAMINATION_REPORT.END_DATE', 'endDate', 'SORTDATE', { card: 'end' }),
  column('FORMS.DURATION_IN_DAYS', 'durationInDays', 'INTEGER'),
  column('FORMS.DESCRIPTION', 'description', 'STRING', { when: () => !compact, wraps: true }),
]
