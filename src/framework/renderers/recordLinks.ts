import type { EntityReference } from '@/core/records/types'
import { dateFormat } from '@/framework/formats'
import { getByDotNotation } from '@/framework/objectPath'
import { typeInfo } from '@/framework/typeInfo/typeInfo'
import { html, type Html } from '@/ui/html'
import { codeText, t } from '@/ui/translate'
import { visibleNumberOf } from './identityNumbers'
import { type Address, atMost, createLink, emptyCell } from './markup'
import type { Binding, RendererKind } from './rendererKind'

type Shown = Partial<EntityReference> & { archived?: boolean }

export interface RecordLinkOptions<Row> {
  /** Where the record's page is, if it has one; the type info of the kind's name says it unless given. */
  address?: ((id: string, row: Row) => Address | undefined) | null
  /** The list of a name cache that has these records. */
  names?: string
  /** What the record is called where nothing else names it; the row's name unless given. */
  name?: (row: Row, reference: Shown) => string | undefined
  maxLength?: number
  /** Without a name there is no link either. */
  onlyNamed?: boolean
}

/** The name that the column's own source has for a record. */
function boundName(id: string, row: object, { nameSource }: Binding, list?: string): string | undefined {
  const isPath = typeof nameSource === 'string'
  const name = isPath ? getByDotNotation(row, nameSource) : list && nameSource?.get(list, id)
  return name ? String(name) : undefined
}

/** A link to the record whose id, or reference, the value is. */
export function recordLink<Row extends object = Shown>(
  options: RecordLinkOptions<Row> = {},
): RendererKind<string | Shown | null | undefined, Row> {
  const { address, names, name: otherName = (row: Shown) => row.name, maxLength, onlyNamed } = options
  return (value, type, row, binding) => {
    const reference = typeof value === 'string' ? { _id: value } : (value ?? {})
    const id = reference._id
    if (!id) return emptyCell(type)
    const name = reference.name || boundName(id, row, binding, names) || otherName(row, reference)
    if (type !== 'display') return name || t('UNDEFINED')
    if (!name && onlyNamed) return emptyCell(type)
    if (address === null) return name
    return createLink({
      address: address ? address(id, row) : typeInfo.getDetailAddress({ type: binding.kind, _id: id }),
      name: name || t('UNDEFINED'),
      maxLength,
    })
  }
}

type ReferenceName = (reference: Shown, row: object) => string | undefined

interface InterventionRow {
  creationDate?: number
  employeeRef?: EntityReference
  procedure?: { _id?: string }
}

function interventionName(_: Shown, row: InterventionRow): string | undefined {
  const { creationDate, employeeRef, procedure } = row
  if (!creationDate || !employeeRef?.name || !procedure?._id) return undefined
  return `${dateFormat(creationDate)} ${employeeRef.name} ${codeText(`INTERVENTION.PROCEDURE_TYPES.${procedure._id}`)}`
}

const referenceNames = new Map<string, ReferenceName>([
  ['com.halvestor.tulan.model.health.intervention.Intervention', interventionName],
  ['com.halvestor.tulan.model.metric.Metric', ({ name }) => name && codeText(`METRIC.NAME.${name}`)],
])

/** For a type whose references are shown by another name than their own. */
export function nameReferences(type: string, name: ReferenceName): void {
  referenceNames.set(type, name)
}

/** The server also writes a missing one as 0. */
const real = (uniqueName: string | undefined) =>
  uniqueName && String(uniqueName) !== '0' ? uniqueName : undefined

const numberOf = (reference: Shown) => real(visibleNumberOf(reference))

const mostLinks = 20

/** A reference without a name or a number of its own stands for the row itself. */
function referencesOf(value: Shown | Shown[], row: Shown): Shown[] {
  if (Array.isArray(value)) return value.filter(Boolean)
  return [value.name || numberOf(value) || !row._id ? value : row]
}

/** One that was made without a connection has neither name nor number: it says what kind of record it is. */
const nameOf = (reference: Shown, row: object): string =>
  (referenceNames.get(reference.type ?? '')?.(reference, row) ?? reference.name) ||
  (reference._id && !numberOf(reference) && typeInfo.getNameOfOne(reference.type)) ||
  ''

function linkOf(reference: Shown, row: object, withType?: boolean): Html {
  const { _id, type, archived, internalUniqueName } = reference
  const uniqueName = numberOf(reference)
  const name = nameOf(reference, row)
  const target = { ...reference, _id: _id!, uniqueName, internalUniqueName: real(internalUniqueName) }
  const info = _id && (name || uniqueName) && typeInfo.getTypeInfo(type, { ...target, id: _id })
  if (!info) return html`${name}`
  const link = createLink({
    address: typeInfo.getDetailAddress(target),
    name,
    // A type that has a say in it may also say "none".
    uniqueName: 'uniqueName' in info ? info.uniqueName : uniqueName,
    archived,
  })
  return withType ? html`${link}<br /><small class="quiet">${info.name}</small>` : link
}

/** Links to the record that the value refers to, or to each of a list. */
export const referenceLink =
  ({ withType }: Pick<Binding, 'withType'> = {}): RendererKind<Shown | Shown[] | null | undefined, Shown> =>
  (value, type, row, binding) => {
    const isNamed = Array.isArray(value) || value?.name || value?.uniqueName || row.name
    if (!value || !isNamed) return emptyCell(type)
    const references = referencesOf(value, row)
    if (type === 'sort')
      return references.map((reference) => nameOf(reference, row) || (numberOf(reference) ?? '')).join(', ')
    if (type === 'filter')
      return references
        .map((one) =>
          [numberOf(one), real(one.internalUniqueName), nameOf(one, row)].filter(Boolean).join(' '),
        )
        .join(', ')
    const most = atMost(mostLinks)
    const links = references
      .slice(0, most)
      .map(
        (reference, index) =>
          html`${index > 0 && html`<br />`}${linkOf(reference, row, withType ?? binding.withType)}`,
      )
    return html`${links}${references.length > most && html`<br />...`}`
  }
