import { approvals } from '@/core/records/approvals'
import { createReference } from '@/core/records/references'
import { get } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { creationOf } from '@/framework/records/lifeCycle/creation'
import { storeChanges } from '@/framework/records/lifeCycle/newest'
import { attempt } from '@/ui/attempt'

/** What new units are. */
const newUnitClass = 'com.halvestor.tulan.model.managingentity.OrganizationalUnitWithCompanyIdsCompanyBucket'

export interface OrganizationalUnit extends TulanRecord {
  /** The unit's code. */
  businessUniqueName?: string
  /** In the order in which they were added. */
  unitManagerRefs?: EntityReference[]
  /** The units below it, and its companies. */
  childrenRefs?: EntityReference[]
  /** Stands right below the tenant. */
  root?: boolean
}

/** A unit or a company as the server's tree has it; the tree itself is one node with the id "root". */
export interface ChartNode extends OrganizationalUnit {
  /** Stands in for a missing name. */
  title?: string
  /** The class of the node's record. */
  originType?: string
  childParties?: ChartNode[]
}

export async function readChart(tenantId: string): Promise<ChartNode> {
  const path = ['organizational-unit/cached', tenantId] as const
  return (await get<ChartNode | null>(path, { cacheable: false })) ?? { _id: 'root' }
}

export type NodeKind = 'root' | 'company' | 'unit'

export function kindOf({ _id, originType = '' }: ChartNode): NodeKind {
  if (_id === 'root') return 'root'
  return /\.company\.|HseCompany/.test(originType) ? 'company' : 'unit'
}

export const nameOf = ({ name, title = '' }: ChartNode): string => name || title

const childrenOf = ({ childParties = [] }: ChartNode): ChartNode[] => childParties ?? []
const has = (node: ChartNode, id?: string) => childrenOf(node).some(({ _id }) => _id === id)
const allOf = (node: ChartNode): ChartNode[] => [node, ...childrenOf(node).flatMap(allOf)]

const childUnitsOf = (node: ChartNode) =>
  childrenOf(node).filter(({ originType }) => originType && !originType.endsWith('Company'))

export const findNode = (root: ChartNode, id?: string): ChartNode | undefined =>
  allOf(root).find(({ _id }) => _id === id)

const parentsOf = (root: ChartNode, { _id }: ChartNode) => allOf(root).filter((node) => has(node, _id))

/** The names from the top level down to the node; none for the root. */
export function pathTo(root: ChartNode, node: ChartNode): string[] {
  if (kindOf(node) === 'root') return []
  const [parent] = parentsOf(root, node)
  return [...(parent ? pathTo(root, parent) : []), nameOf(node)]
}

/** The unit without what only the tree has. */
function recordOf(node: ChartNode, changes: OrganizationalUnit = {}): OrganizationalUnit {
  const { childParties: _children, originType, title: _title, ...unit } = node
  return { ...unit, ...changes, _class: originType ?? newUnitClass }
}

const update = (unit: OrganizationalUnit, changed: OrganizationalUnit) =>
  storeChanges('organizational-unit', unit, changed)

export const updateUnit = (node: ChartNode, changes: OrganizationalUnit): Promise<OrganizationalUnit> =>
  update(recordOf(node), recordOf(node, changes))

/**
 * Makes a unit below another one. When the parent could not be told of it, the next call goes on there.
 *
 * @example const addUnit = unitAdder(parent, tenant._id); await addUnit({ name: 'Welding' })
 */
export function unitAdder(parent: ChartNode, ownerId: string) {
  const isTop = kindOf(parent) === 'root'
  // No unit is told of the new one yet: what is in the chart already is another one of its name.
  const isOther = async ({ _id }: TulanRecord) => !isTop && !!findNode(await readChart(ownerId), _id)
  const creation = creationOf<OrganizationalUnit>('organizational-unit', isOther)
  let created: OrganizationalUnit | undefined
  let sent = ''
  return async (fields: OrganizationalUnit): Promise<OrganizationalUnit> => {
    const unit = { childrenRefs: [], ...fields, ownerId, _class: newUnitClass, ...(isTop && { root: true }) }
    const isChanged = sent !== JSON.stringify(unit)
    if (!created) created = await creation.create(unit)
    else if (isChanged) created = await update(created, { ...created, ...unit })
    sent = JSON.stringify(unit)
    if (!isTop) {
      const reference = createReference(created, newUnitClass)
      await updateUnit(parent, { childrenRefs: [...(parent.childrenRefs ?? []), reference] })
    }
    return created
  }
}

export interface Deletion {
  /** Units that have to change before this one goes, so that nothing below it is lost. */
  changes: { node: ChartNode; to: OrganizationalUnit }[]
  /** The units below it go up one level. */
  movesUnits: boolean
  /** Its companies leave the chart. */
  losesCompanies: boolean
}

export function deletionOf(root: ChartNode, unit: ChartNode): Deletion {
  const units = childUnitsOf(unit)
  const parents = parentsOf(root, unit)
  const isTop = !parents[0] || kindOf(parents[0]) === 'root'
  const hasCompanies = childrenOf(unit).length > units.length
  const movesUnits = units.length > 0
  if (isTop) {
    const changes = units.map((node) => ({ node, to: { root: true } }))
    return { changes, movesUnits, losesCompanies: hasCompanies }
  }
  const changes = parents.flatMap((node) => {
    if (!node.childrenRefs) return []
    const others = node.childrenRefs.filter(({ _id }) => _id !== unit._id)
    return { node, to: { childrenRefs: [...others, ...(movesUnits ? (unit.childrenRefs ?? []) : [])] } }
  })
  return { changes, movesUnits, losesCompanies: hasCompanies && !movesUnits }
}

/** False when the unit is still there; then the others are as they were, too. */
export async function deleteUnit(unit: ChartNode, { changes }: Deletion): Promise<boolean> {
  const changed: Deletion['changes'] = []
  let isGone = false
  try {
    for (const change of changes) {
      await updateUnit(change.node, change.to)
      changed.push(change)
    }
    const result = await approvals.deleteEntity('organizational-unit', recordOf(unit), { confirmation: '' })
    isGone = !!result && !!result.removed
  } finally {
    if (!isGone)
      for (const { node, to } of changed) await attempt(() => update(recordOf(node, to), recordOf(node)))
  }
  return isGone
}
