import { page } from '@/core/page'
import type { ListReport, StatValue } from '@/framework/charts/reportChart'

/** What a narrowed list calls its figures. */
const narrowedNames: Record<string, string> = { 'INCIDENT.ALL': 'REPORT.INCIDENT.INCIDENTS' }

/** The report as its list shows it; `isNarrowed` while the list has a filter. */
export function shownReport(report: ListReport, isNarrowed: boolean): ListReport {
  const isForUser = ({ name }: StatValue) => name !== 'NCR.AVERAGE_AGE' || !page.user?.isEmployeeUser()
  const renamed = (stat: StatValue) => ({ ...stat, name: narrowedNames[stat.name] ?? stat.name })
  const statValues = report.statValues?.filter(isForUser)
  return { ...report, statValues: isNarrowed ? statValues?.map(renamed) : statValues }
}
