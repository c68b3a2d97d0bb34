/*
 * Builds the columns of the scorecard: fixed ones about the company, its score and its staff, then
 * one for each group passed in. The cell functions return markup for display and plain values
 * otherwise, so that sorting works on numbers where there are some. Percentages and tones come
 * from `completion` and `scoreTone`.
 */
import { showNumber } from '@/core/i18n/numberFormat'
import { emptyCell, status, type Tone } from '@/framework/renderers/markup'
import { type Cell, rendererService, type RenderType } from '@/framework/renderers/rendererService'
import { type Column, column } from '@/framework/table/columns'
import { html } from '@/ui/html'
import { codeText, findText, t } from '@/ui/translate'
import type { AlertSummary, SummaryGroup } from '../summary'
import { groupName } from '../summaryCells'
import { type CompanyScorecardRow, completion, scoreTone } from './scorecard'

type Row = CompanyScorecardRow

/** Spelled out, because the build keeps only the classes that the sources name. */
const colours = { success: 'text-success', info: 'text-info', error: 'text-error' }

/**
 * Tests the type rather than truth, so a score of 0 is shown and not taken for an empty cell.
 */
function scoreCell(score: number | undefined, type: RenderType): Cell {
  if (typeof score !== 'number') return emptyCell(type)
  if (type !== 'display') return score
  return html`<strong class="scorecard__score ${colours[scoreTone(score)]}">${showNumber(score)}</strong>`
}

/**
 * A class that is not listed here is shown as plain text without a tone.
 */
const hazardTones: Record<string, Tone> = { HIGH: 'error', NORMAL: 'info' }

function hazardCell(hazardClass: string | undefined, type: RenderType): Cell {
  if (!hazardClass) return emptyCell(type)
  const text = codeText(`COMPANY.WARNING_CLASSIFICATION.${hazardClass}`)
  const tone = hazardTones[hazardClass]
  return type === 'display' && tone ? status(tone, text) : text
}

function yesNoCell(isMissing: boolean, type: RenderType): Cell {
  // On the scale of the percentages, which may stand in the same column.
  if (type === 'sort') return isMissing ? 0 : 100
  const text = t(isMissing ? 'LIST.SCORECARD.MISSING' : 'LIST.SCORECARD.COMPLETE')
  if (type !== 'display') return text
  const icon = isMissing ? 'fas fa-xmark text-error' : 'fas fa-check text-success'
  return html`<i class="scorecard__mark ${icon}" title="${text}"></i
    ><span class="visually-hidden">${text}</span>`
}

/**
 * A missing summary, or one of companies, becomes a yes or no: complete unless it has a count.
 * Others become a share: 3 missing of 12 reads "75% 3 missing".
 */
export function groupCell(summary: AlertSummary | undefined, type: RenderType): Cell {
  if (!summary || summary._class === '.CompaniesSummary') return yesNoCell(!!summary?.count, type)
  // Sorts by the unrounded share, so 66.67 stays below 67 although both are shown as 67%.
  if (type === 'sort') return completion(summary)
  const percentage = `${Math.round(completion(summary))}%`
  const missing = t('LIST.SCORECARD.MISSING_COUNT', { val: summary.count ?? 0 })
  if (type !== 'display') return `${percentage} ${missing}`
  return html`${percentage} <small class="scorecard__missing quiet">${missing}</small>`
}

/**
 * Keeps the order of `groups`. `includedGroups` puts those of one category next to each other, so
 * the columns under one heading adjoin.
 */
export function scorecardColumns(groups: readonly SummaryGroup[]): Column<Row>[] {
  const companyCell = rendererService.Renderer('COMPANY')
  const general = { group: 'FORMS.GENERAL_INFO', fixed: true }
  const health = { module: 'HEALTHCARE', wraps: true } as const
  // A category without a text of its own takes the name of its first group as heading.
  const headingOf = (category: string) =>
    findText(`SUMMARY.CATEGORIES.HEADERS.${category}`) ??
    groups.find((group) => group.category === category)?.name
  // The group columns all name the field `summaries`; each picks its own list out of the row by
  // group id and shows the first entry. A row without summaries, or without that group, passes
  // undefined and so reads as complete.
  return [
    column(
      'company-detail.BRANCH_CODE',
      'company',
      (_, type, { company }) => company.uniqueName || company.sgkNo || emptyCell(type),
      general,
    ),
    column(
      'LIST.SCORECARD.COMPANY',
      '_id',
      (_, type, { company }) => companyCell(company._id, type, company),
      general,
    ),
    column('LIST.SCORECARD.SCORE', 'score', scoreCell, { ...general, numeric: true }),
    column('drct_consolidated-summary-report.EMPLOYEES', 'company.totalEmployeeCount', 'INTEGER'),
    column('drct_consolidated-summary-report.HAZARD_CLASS', 'company.warningClassification', hazardCell),
    column('LIST.SCORECARD.EXPERT', 'safetySpecialist', 'ENTITY_RELATION', { wraps: true }),
    column('LIST.SCORECARD.MD', 'doctor', 'ENTITY_RELATION', health),
    column('LIST.SCORECARD.SUPPORT', 'healthSupport', 'ENTITY_RELATION', health),
    ...groups.map(({ _id, name, category }) =>
      column<Row>(
        findText(`LIST.SCORECARD.${_id}`) ?? groupName({ _id, name }),
        'summaries',
        (_, type, { summaries }) => groupCell(summaries?.[_id]?.[0], type),
        { group: headingOf(category), numeric: false, wraps: true },
      ),
    ),
  ]
}
