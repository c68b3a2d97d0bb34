/*
 * Draws cells that refer to other records: class names, links to details, groups, forms and audit
 * costs. In several renderers the value only decides whether there is a cell, while the text and
 * address come from the row. Addresses go to `createLink`, which shows just the name when there is
 * none, so the renderers pass on an undefined address without checking it.
 */
import type { EntityReference } from '@/core/records/types'
import { classToDisplayName } from '@/framework/formats'
import { typeInfo } from '@/framework/typeInfo/typeInfo'
import { html } from '@/ui/html'
import { iconClass } from '@/ui/theme/icons'
import { t } from '@/ui/translate'
import { labelService } from '../../modules/labels'
import { createLink, emptyCell, lines } from '../markup'
import { referenceLink } from '../recordLinks'
import type { ListItem, RendererKind } from '../rendererKind'
import { wholeAmount } from './values'

const referenceCell = referenceLink()

interface Classified {
  _class?: string
  type?: string
}

/**
 * The class is preferred to the type when an object has both.
 */
export const recordClass: RendererKind<string | Classified | null | undefined> = (value, type) => {
  const name = typeof value === 'string' ? value : value?._class || value?.type
  return name ? classToDisplayName(name) : emptyCell(type)
}

/** The row's own record, by its number. */
export const uniqueNameLink: RendererKind<unknown, EntityReference & { _class?: string }> = (
  value,
  type,
  row,
) => {
  if (!value) return emptyCell(type)
  // A second try for rows whose own `type` leads to no address: the copy carries the class as its
  // type, and the row itself stays unchanged.
  const ofClass = row._class && { ...row, type: row._class }
  const address = typeInfo.getDetailAddress(row) ?? (ofClass && typeInfo.getDetailAddress(ofClass))
  return address ? createLink({ address, name: row.uniqueName }) : row.uniqueName
}

const formItem = 'com.halvestor.tulan.model.form.FormInputItem'

interface RelatedEntity extends EntityReference {
  typeInfo?: { href?: string }
}

/** A record that brings its own type info. */
export const relatedEntity: RendererKind<RelatedEntity | null | undefined> = (value, type) => {
  if (!value) return emptyCell(type)
  // `createLink` encodes only addresses given as parts. This one is a finished string, so the id
  // is encoded here: `a/b` with the id `x/1` gives `a/b/x%2F1`.
  const href = value.typeInfo?.href
  // The address of an item within a form is complete.
  const address = !href || value.type === formItem ? href : `${href}/${encodeURIComponent(value._id)}`
  return createLink({ address, name: value.uniqueName })
}

interface RequirementStrategy {
  _class?: string
  dynamicGroupRefs?: EntityReference[]
  companyContainerRefs?: EntityReference[]
  stdGroupSpecRef?: EntityReference
}

/** Whom a requirement is for: the chosen groups, or a kind of employees. */
export const requirementStrategy: RendererKind<
  RequirementStrategy | null | undefined,
  { requirementStrategy?: RequirementStrategy }
> = (value, type, row, binding) => {
  // The column may hold the strategy itself or something empty, in which case the row is asked.
  const strategy = value || row.requirementStrategy
  if (!strategy) return emptyCell(type)
  const { dynamicGroupRefs, companyContainerRefs, stdGroupSpecRef, _class = '' } = strategy
  // Empty lists are skipped, so the order is dynamic groups, then company containers, then the
  // single standard group.
  const groups = [dynamicGroupRefs, companyContainerRefs].find((list) => list?.length) ?? stdGroupSpecRef
  // The row is left out on purpose of the call: the reference cell gets an empty object, as in
  // `capacities`.
  if (groups) return referenceCell(groups, type, {}, binding)
  // The label goes by the last part of the class name: `a.b.Everyone` is looked up as `Everyone`.
  return labelService.label('requirementStrategy', _class.split('.').at(-1)) || emptyCell(type)
}

interface Capacity {
  companyRef: EntityReference
  requiredMinutesPerMonth: number
}

/**
 * An empty list is still a list and gives a cell without lines, not the empty cell.
 */
export const capacities: RendererKind<Capacity[] | null | undefined> = (value, type, _row, binding) =>
  value
    ? lines(
        value,
        ({ companyRef, requiredMinutesPerMonth }) =>
          html`${referenceCell(companyRef, type, {}, binding)} ${requiredMinutesPerMonth}`,
      )
    : emptyCell(type)

export const contractJobs: RendererKind<{ jobRef?: ListItem }[] | null | undefined> = (value, type) =>
  value ? lines(value, ({ jobRef }) => jobRef?.name) : emptyCell(type)

interface FilledForm {
  _id: string
  name?: string
  templateRef?: EntityReference
}

export const filledForms: RendererKind<unknown, FilledForm> = (value, type, row) => {
  // The row's name is required even when the value is a list of forms.
  if (!row.name) return emptyCell(type)
  // Without a list the row itself is the one form to link.
  const forms: FilledForm[] = Array.isArray(value) ? value : [row]
  const links = forms.map(({ _id, name, templateRef }, index) => {
    const link = createLink({ address: ['form', templateRef?._id ?? '', _id], name })
    return html`${index > 0 && ', '}${link}`
  })
  return html`${links}`
}

interface Audited {
  totalAmount?: number
  companyRef?: EntityReference
}

/** What the faults found in a company may cost. */
export const auditTotal: RendererKind<unknown, Audited> = (value, type, { totalAmount, companyRef }) => {
  if (!value) return emptyCell(type)
  // Other uses get the bare number, without icon or grouping. A total of 0 counts as missing here
  // and below.
  if (type !== 'display') return totalAmount || t('UNDEFINED')
  // Without a company there is no address, and the amount stands without a link.
  const address = companyRef && ['company', companyRef._id, 'audit']
  const name = totalAmount ? wholeAmount(totalAmount) : t('UNDEFINED')
  const icon = iconClass(t('CURRENCY_ICON'))
  return html`<i class="${icon}" aria-hidden="true"></i> ${createLink({ address, name })}`
}
