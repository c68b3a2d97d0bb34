import { reactive, shallowReactive } from 'vue'
import { entityService } from '@/core/records/entityService'
import { otherwise } from '@/core/records/requests'
import type { EntityQuery, ReportQuery, TulanRecord } from '@/core/records/types'
import { viewer } from '@/core/session/viewer'
import type { ListReport } from '@/framework/charts/reportChart'
import { openForm } from '@/ui/dialogs/dialogs'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import {
  type CompanyContainer,
  eachSelected,
  groupings,
  groupsOfSelected,
  noSelections,
  type Selections,
} from './companyGroups'

/** What every query of a list says of the wanted report. */
export interface ReportConfig {
  /** Per group of companies. */
  comparisonNeeded: boolean
  companyContainers?: CompanyContainer[]
  /** Names of the only charts that are wanted. */
  reportsToFilter?: string[]
  /** Only the report is looked at. */
  listHidden?: boolean
}

/** A comparison that was saved, with the query of its list. */
export interface ReportSpec extends TulanRecord {
  name: string
  reportConfigWithQuery: ReportConfig & (EntityQuery | ReportQuery)
  /** Address of the listed records. */
  reportPathId: string
}

export interface ComparedList {
  readonly options: {
    entityPath?: string
    hideReport?: boolean
    onReportSpec?(spec: ReportSpec): Promise<void>
  }
  readonly report?: ListReport
  reportConfig: ReportConfig
  getQueryParams(): EntityQuery | ReportQuery
  getList(): Promise<void>
}

export interface Comparison {
  readonly selections: Selections
  /** Selections that were put together under a name. */
  readonly groups: CompanyContainer[]
  readonly specs: readonly ReportSpec[]
  /** The list's report shows a comparison. */
  readonly isShown: boolean
  /** The saved comparison that is shown. */
  readonly shownSpec?: ReportSpec
  /** Asks for a name for what is selected. */
  createGroup(): Promise<void>
  removeGroup(group: CompanyContainer): void
  performComparison(): Promise<void>
  saveAsReportSpec(): Promise<void>
  loadSpec(spec: ReportSpec): Promise<void>
  /** The list is as it was before. */
  hideComparison(): Promise<void>
}

export const comparableNames = ({ aggregates = [] }: ListReport = {}): string[] =>
  aggregates.filter(({ comparable }) => comparable).map(({ name }) => name)

/** False, or a rejection, leaves the dialog open. */
async function askName(title: string, onSave: (name: string) => Promise<void> | void): Promise<boolean> {
  const entry = reactive({ name: '' })
  const { default: body } = await import('./NameEntry.vue')
  return openForm({
    title,
    body,
    props: { entry },
    saveLabel: t('ACTIONS.SAVE'),
    size: 'small',
    onSave: () => onSave(entry.name),
  })
}

/** Compares groups of companies in the report of a list. */
export function useComparison(list: ComparedList): Comparison {
  const selections = reactive(noSelections()) as Selections
  const groups = shallowReactive<CompanyContainer[]>([])

  let comparables: string[] = []
  /** After an answer without charts, those of the one before. */
  function reportsToFilter(): string[] {
    const names = comparableNames(list.report)
    if (names.length) comparables = names
    return comparables
  }

  const compared = (): ReportConfig => ({
    comparisonNeeded: true,
    listHidden: true,
    reportsToFilter: reportsToFilter(),
    companyContainers: [...eachSelected(selections), ...groups],
  })

  async function show(config: ReportConfig, shownSpec?: ReportSpec): Promise<void> {
    Object.assign(comparison, { isShown: true, shownSpec })
    list.reportConfig = config
    await list.getList()
  }

  async function readSpecs(): Promise<void> {
    const { entityPath, hideReport } = list.options
    if (!entityPath || hideReport || !viewer()?.hasPermission('REPORT_SPEC_LIST')) return
    comparison.specs = await entityService
      .queryList<ReportSpec>('report-spec', {
        reportPathIds: [entityPath],
      })
      .catch(otherwise(comparison.specs))
  }

  const comparison = shallowReactive({
    selections,
    groups,
    specs: [] as readonly ReportSpec[],
    isShown: false,
    shownSpec: undefined as ReportSpec | undefined,

    async createGroup() {
      await askName(t('REPORT.GENERAL.ENTER_GROUP_NAME'), (name) => {
        groups.push(...groupsOfSelected(selections, name))
        for (const grouping of groupings) selections[grouping] = []
      })
    },
    removeGroup: (group: CompanyContainer) => void groups.splice(groups.indexOf(group), 1),

    performComparison: () => show(compared()),

    async saveAsReportSpec() {
      const isSaved = await askName(t('BOOTBOX.REPORT_SPEC.REPORT_SPEC_TITLE'), async (name) => {
        await entityService.create('report-spec', {
          name,
          reportConfigWithQuery: { ...list.getQueryParams(), ...compared() },
          reportPathId: list.options.entityPath,
        })
      })
      if (!isSaved) return
      myalert('pop-success', t('REPORT.SPEC.SAVED'))
      await readSpecs()
    },
    async loadSpec(spec: ReportSpec) {
      await list.options.onReportSpec?.(spec)
      await show({ ...spec.reportConfigWithQuery, reportsToFilter: reportsToFilter() }, spec)
    },

    async hideComparison() {
      if (!comparison.isShown) return
      Object.assign(comparison, { isShown: false, shownSpec: undefined })
      // A saved query narrowed the list, too.
      list.reportConfig = { comparisonNeeded: false, listHidden: false }
      await list.getList()
    },
  })
  void readSpecs()
  return comparison
}
