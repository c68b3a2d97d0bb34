import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { newRecordId } from '@/core/recordId'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { AreaRecord } from '@/features/organisation'
import { type MethodChoice, methodOf, type RiskScoring } from '@/features/risk'
import { showNumber } from '@/core/i18n/numberFormat'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import { type Ncr, ncrClass } from '../ncr/ncr'

/** One day's audit of a company, with the findings that were recorded or taken up in it. */
export interface NcrSet extends AreaRecord {
  dateOfAudit?: number
  attendeeRefs?: EntityReference[]
  /** Every finding of the audit is scored by it. */
  riskAssessmentMethod?: string
  ncrRefs?: EntityReference[]
  saved?: boolean
  _offlineEnabled?: boolean
  // Only in the answers to queries.
  openNcrCount?: number
  totalNcrCount?: number
  maturityPercentage?: number
}

/** So many open findings can be pulled in at once. */
export const mostOpenNcrs = 100

/** The name follows the date of the audit until the user gives it another. */
export function nameFor({ name, dateOfAudit }: NcrSet): string {
  const ending = t('NCR_SET.DATED')
  if (name && !name.endsWith(ending)) return name
  return `${dayjs(dayHere(dateOfAudit || clock.now())).format('DD-MM-YYYY')} ${ending}`
}

export function startSet(set: NcrSet): void {
  set._id = newRecordId()
  set.dateOfAudit = dayjs(clock.now()).startOf('day').valueOf()
  set.name ||= nameFor(set)
}

/** Gives a finding the set as an origin, and the set's place. */
export function prepareNcrForSaving(ncr: Ncr, set: NcrSet): Ncr {
  const others = (ncr.stemmingEntityRefs ?? []).filter(({ _id }) => _id !== set._id)
  return Object.assign(ncr, {
    stemmingEntityRefs: [createReference(set), ...others],
    zoneRefs: set.zoneRefs,
    locationRef: set.locationRef,
  })
}

export function createNewNonConformity(set: NcrSet, method?: MethodChoice): Ncr {
  const ncr: Ncr = {
    _id: newRecordId(),
    _class: ncrClass,
    ownerId: set.ownerId,
    companyRef: set.companyRefs?.[0],
    state: 'Open',
    _offlineEnabled: true,
    ...(method && { riskScoring: { _class: method.className } }),
  }
  return prepareNcrForSaving(ncr, set)
}

/** How a score came about, as "4 x 3 = 12"; nothing while an input is missing. */
export function scoreFigures(scoring: RiskScoring = {}): string {
  const { severity, probability, frequency, probabilityLetter, effect } = scoring
  const method = methodOf(scoring._class)
  if (!method || method === 'SIMPLIFIED') return ''
  if (method === 'KESTRA') {
    const inputs = [probabilityLetter, effect, severity]
    return inputs.every(Boolean) ? inputs.join(' x ') : ''
  }
  const factors = [severity ?? 0, probability ?? 0, ...(method === 'FINE_KINNEY' ? [frequency ?? 0] : [])]
  const product = Number(factors.reduce((one, other) => one * other).toFixed(4))
  return product ? `${factors.map((factor) => showNumber(factor)).join(' x ')} = ${showNumber(product)}` : ''
}

/** What an action copies from its finding without being an answer to it. */
const context = /nonconformityset|ncrset|machinery|subcontractor|preventive/i

/** Whether an action of a finding also answers another record. */
export const answersAnother = (action: TulanRecord, ncr: Ncr): boolean =>
  !!action.stemmingEntityRefs?.some(({ _id, type = '' }) => _id !== ncr._id && !context.test(type))
