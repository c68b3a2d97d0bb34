/*
 * Renders the columns of a record's change history: what was changed, the value before and after,
 * and the number of the change. The class of an entry decides both the name of the change and how
 * its values are shown, through two tables searched by parts of the class name. `entryOf` first
 * settles whether the row or the cell's value is the entry. Wording for risk scores is plugged in
 * through `describeRisksWith` and kept in a module variable that is read at each rendering.
 */
import type { EntityReference } from '@/core/records/types'
import { codeText } from '@/ui/translate'
import { labelService } from '../../modules/labels'
import { isMissing } from '../factories'
import { referenceLink } from '../recordLinks'
import type { Cell, ListItem, RendererKind, RenderType } from '../rendererKind'
import { storedFile } from './storedFiles'

/** One change in the life of a record. */
export interface HistoryEntry {
  _class?: string
  messageId?: string
  activityDescription?: string
  /** Key of the property's name. */
  changedProperty?: string
  fromValue?: unknown
  toValue?: unknown
  relatedRecordRef?: EntityReference
}
type HistoryKind = RendererKind<unknown, HistoryEntry>

interface RiskScoring {
  riskScore?: number
  finalScore?: number
}
export type DescribeRisk = (scoring: RiskScoring) => string | undefined
/**
 * Until a description is registered, risks fall back to their scores.
 */
let describeRisk: DescribeRisk = () => undefined

/** Says what a risk score is called, such as "High". */
export function describeRisksWith(describe: DescribeRisk): void {
  describeRisk = describe
}

/** A history is shown by its rows, a single entry by its value. */
const entryOf = (value: unknown, row: HistoryEntry): HistoryEntry =>
  row._class || typeof value !== 'object' ? row : (value ?? row)

/**
 * Compares by substring, so a kind also matches longer class names that contain it.
 */
const isOf = ({ _class = '' }: HistoryEntry, kind: string) => _class.includes(kind)

const changes = {
  StateHistory: 'BOOTBOX.TASK_STATE.STATE_CHANGED',
  RiskValueChangeHistory: 'BOOTBOX.TASK_STATE.RISK_SCORE_CHANGED',
  AddCommitNoteHistory: 'FORMS.ENTITY_HISTORY.DESCRIPTION_ADDED_WITHSAVE',
  LocationChangeHistory: 'LOCATION.NAME',
  ZoneChangeHistory: 'ZONE.NAME_SHORT',
  EmployeeOccupationChangeHistory: 'FORMS.OCCUPATION',
  EmployeeOccupationCodeChangeHistory: 'EMPLOYEE.OCCUPATION_CODE',
  CompanyChangeHistory: 'COMPANY.NAME',
  SubcontractorEmployeeSubcontractorRefChangeHistory: 'SUBCONTRACTOR_EMPLOYEE.TRANSFER_HISTORY_DESCRIPTION',
}

/**
 * Three kinds of entry are settled first, by a key they carry or a fixed one. The others use
 * `changedProperty`, and the table only when that is empty; with no match the result is undefined.
 */
function changeKey(entry: HistoryEntry): string | undefined {
  if (isOf(entry, 'ApprovalCommandOnEntityHistory')) return entry.messageId
  if (isOf(entry, 'RelatedRecordChangeHistory')) return entry.activityDescription
  if (isOf(entry, 'ArchivalActionChangeHistory')) return 'BOOTBOX.TASK_STATE.ARCHIVE_STATE_CHANGED'
  return entry.changedProperty || Object.entries(changes).find(([kind]) => isOf(entry, kind))?.[1]
}

/** What was changed. */
export const historyChange: HistoryKind = (value, _type, row) => {
  const key = changeKey(entryOf(value, row))
  return key && codeText(key)
}

type Show<Value> = (value: Value, type: RenderType, binding: Parameters<HistoryKind>[3]) => Cell
type Plain = string | number | { name?: string }

const referenceCell = referenceLink()
const fileCell = storedFile()

/**
 * Passes an empty row, so the link is made from the reference alone and not from fields of the
 * history entry.
 */
const reference: Show<EntityReference | EntityReference[]> = (value, type, binding) =>
  referenceCell(value, type, {}, binding)

/**
 * Files are told from other records by their type, and their cell takes the id as its value and
 * the record as its row.
 */
const relatedRecord: Show<EntityReference> = (record, type, binding) =>
  record.type?.includes('BinaryResource')
    ? fileCell(record._id, type, record, binding)
    : reference(record, type, binding)

const plain: Show<Plain> = (value) => (typeof value === 'object' ? value.name : String(value))

const plainOrReference: Show<Plain | EntityReference | EntityReference[]> = (value, type, binding) =>
  Array.isArray(value) || (typeof value === 'object' && '_id' in value)
    ? reference(value, type, binding)
    : plain(value, type, binding)

const state: Show<string> = (value, _type, { stateLabels }) =>
  stateLabels ? labelService.label(stateLabels, value) : value

/**
 * `||` also skips a score of 0: without a description, `finalScore: 0` and `riskScore: 6` show 6.
 */
const risk: Show<RiskScoring | string | number> = (value) =>
  typeof value === 'object' ? describeRisk(value) || value.finalScore || value.riskScore : value

const relatedRecordChange = 'RelatedRecordChangeHistory'

/**
 * The first match wins. The dot in `.ValueChangeHistory` keeps it from matching
 * `RiskValueChangeHistory`, which would otherwise never reach `risk`.
 */
const values: Record<string, Show<never>> = {
  ApprovalCommandOnEntityHistory: (state: string) => codeText(`COMMAND.STATE.${state}`),
  ArchivalActionChangeHistory: (key: string) => codeText(key),
  StateHistory: state,
  '.ValueChangeHistory': plainOrReference,
  RiskValueChangeHistory: risk,
  ZoneChangeHistory: reference,
  LocationChangeHistory: reference,
  EmployeeOccupationChangeHistory: plain,
  // Shows the code along with the name, such as `7212 / Welder`.
  EmployeeOccupationCodeChangeHistory: ({ _id, name }: EntityReference) => `${_id} / ${name}`,
  CompanyChangeHistory: plain,
  SubcontractorEmployeeSubcontractorRefChangeHistory: reference,
  [relatedRecordChange]: plain,
}

/** What stood there before the change, or stands there since. */
export const historyValue =
  (field: 'fromValue' | 'toValue'): HistoryKind =>
  (cellValue, type, row, binding) => {
    const entry = entryOf(cellValue, row)
    const { [field]: value, relatedRecordRef } = entry
    const show = Object.entries(values).find(([kind]) => isOf(entry, kind))?.[1]
    // Missing values go on only to `reference`, recognised by identity, so a wrapper around it in
    // the table would lose this. 0 and false don't count as missing. A value whose class has no
    // entry in the table gives undefined.
    if (!isMissing(value) || show === reference) return show?.(value as never, type, binding)
    // An added related record has no value of its own; it appears in the `toValue` column only,
    // and `fromValue` stays empty.
    const isAdded = field === 'toValue' && relatedRecordRef && isOf(entry, relatedRecordChange)
    return isAdded ? relatedRecord(relatedRecordRef, type, binding) : ''
  }

/** The number of a change: the list has the newest, which is the highest, first. */
export const historyIndex: RendererKind<unknown, ListItem> = (_value, _type, row, { list }) => {
  const entries = typeof list === 'function' ? list() : list
  if (!Array.isArray(entries)) return ''
  // Found by identity, so the row must be the very object in the list; a copy gets no number. Of
  // three entries, the first is 3 and the last 1.
  const index = entries.indexOf(row)
  return index < 0 ? '' : entries.length - index
}
