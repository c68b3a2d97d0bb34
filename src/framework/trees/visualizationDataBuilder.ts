/*
 * Turns a record into a reactive tree of its relations, grouped under headings. `recordNode` and
 * `childrenOf` call each other, by way of the group functions, as deep as the given data nests.
 * Group functions return undefined when they have nothing to show, and `present` drops that. A
 * reference usually brings few relations of its own, so `expand` reads the whole record on a click
 * and puts its relations below the same node.
 */
import { reactive } from 'vue'
import { entityService } from '@/core/records/entityService'
import { t } from '@/ui/translate'
import { typeInfo } from '../typeInfo/typeInfo'
import type { NodeColour, TreeNode } from './treeNode'

/** A record, or a reference to one, as far as its relations go. */
export interface RelatedRecord {
  _id?: string
  _class?: string
  type?: string
  name?: string
  uniqueName?: string
  steps?: RelatedRecord[]
  companyRef?: RelatedRecord
  zoneRef?: RelatedRecord
  /**
   * Where this list is given, `zoneRef` is ignored.
   */
  zoneRefs?: RelatedRecord[]
  locationRef?: RelatedRecord
  departmentRef?: RelatedRecord
  chemicalProductRefs?: RelatedRecord[]
  /**
   * Each entry pairs an operation with at most one step, so an operation with several steps occurs
   * several times.
   */
  operationReferences?: { operationRef?: RelatedRecord; operationStepRef?: RelatedRecord }[]
  /**
   * For a risk even an empty list counts, as it brings up the heading for the people affected.
   */
  requirementStrategy?: { dynamicGroupRefs?: RelatedRecord[] }
  relatedMachineryRefs?: RelatedRecord[]
  tags?: RelatedRecord[]
  stemmingEntityRefs?: RelatedRecord[]
  riskResolverRefs?: RelatedRecord[]
}

export interface RelationNode extends TreeNode {
  id: string
  /**
   * Required here, unlike in `TreeNode`, so that steps can be pushed to it without a check.
   */
  children: RelationNode[]
  /** What a click loads; groups have none. */
  record?: { _id: string; type: string }
}

const operationClass = 'com.halvestor.tulan.model.operation.Operation'
const riskClass = 'com.halvestor.tulan.model.risk.Risk'
/**
 * Counts the letters before the dots, so a shortened label has 54.
 */
const longestLabel = 50

const present = <Item>(items: readonly (Item | null | undefined)[]): Item[] =>
  items.filter((item): item is Item => !!item)

/**
 * Groups come in the order in which their keys first appear. An item without a key is dropped, so
 * a reference without a type, or an operation without an id, gets no node this way.
 */
function grouped<Item>(items: Item[], keyOf: (item: Item) => string | undefined): [string, Item[]][] {
  const groups = new Map<string, Item[]>()
  for (const item of items) {
    const key = keyOf(item)
    if (key) groups.set(key, [...(groups.get(key) ?? []), item])
  }
  return [...groups]
}

/**
 * The id is random because one heading can occur many times in a tree. There is no `record`, so a
 * click on a group loads nothing.
 */
const group = (name: string, fill: NodeColour, children: RelationNode[], prefix = 'auto_'): RelationNode => ({
  id: `${prefix}${Math.random()}`,
  name,
  style: { fill },
  children,
})

/** References of a single type are headed by the name of that type, not by the title. */
function referenceGroup(
  references: (RelatedRecord | undefined)[] | undefined,
  title: string,
  fill: NodeColour,
) {
  // One group for each type. A type without registered info is left out along with its records.
  const types = grouped(present(references ?? []), ({ type }) => type).flatMap(([type, records]) => {
    const info = typeInfo.getTypeInfo(type)
    const nodes = records.map((record) => recordNode(record, fill))
    return info ? group(info.name ?? type, fill, nodes) : []
  })
  // Tags of the types Area and Site become `Tags(Area(a), Site(b))`, while two of type Area become
  // just `Area(a, b)`. Without any group `types[0]` is undefined, so the heading vanishes too.
  return types.length > 1 ? group(t(title), fill, types) : types[0]
}

function operationsGroup({ operationReferences }: RelatedRecord) {
  const operations = grouped(operationReferences ?? [], ({ operationRef }) => operationRef?._id).map(
    ([, references]) => {
      // Both assertions hold because of `grouped`: a group has at least one item, and its key was
      // read from this very `operationRef`.
      const node = recordNode(references[0]!.operationRef!, 'blue')
      const steps = present(references.map(({ operationStepRef }) => operationStepRef))
      // Steps go after whatever relations the operation reference brought along.
      node.children.push(...steps.map((step) => recordNode(step, 'blue')))
      return node
    },
  )
  return operations.length ? group(t('OPERATION.MULTIPLE_NAME'), 'blue', operations) : undefined
}

/** Steps that come without a type are shown too. */
function stepsGroup({ steps }: RelatedRecord) {
  if (!steps?.length) return undefined
  const nodes = () => steps.map((step) => recordNode(step, 'blue'))
  // The fallback applies when no step has a known type: the steps then stand directly under the
  // general heading.
  return referenceGroup(steps, 'OPERATION.STEPS', 'blue') ?? group(t('OPERATION.STEPS'), 'blue', nodes())
}

const employeeGroups = ({ requirementStrategy }: RelatedRecord) =>
  referenceGroup(requirementStrategy?.dynamicGroupRefs, 'RISK.AFFECTED_SCOPE.EMPLOYEE_SET', 'orange')

function riskGroups(risk: RelatedRecord) {
  const { companyRef, zoneRef, zoneRefs, locationRef, departmentRef, chemicalProductRefs } = risk
  // `flat` merges the lists with the single references. Missing ones stay as undefined until
  // `referenceGroup` drops them.
  const places = [companyRef, zoneRefs ?? zoneRef, locationRef, departmentRef, chemicalProductRefs].flat()
  const sources = [referenceGroup(places, 'RISK_ASSESSMENT.RELATED_LOCATION', 'blue'), operationsGroup(risk)]
  // The heading for the sources is always there, even with nothing below it. The one for the
  // people affected depends on the list being given, not on its having entries.
  return [
    group(t('RISK_ASSESSMENT.DANGER_SOURCES'), 'blue', present(sources), 'resource_'),
    risk.requirementStrategy?.dynamicGroupRefs &&
      group(t('RISK_ASSESSMENT.AFFECTED'), 'orange', present([employeeGroups(risk)]), 'affecteds_'),
  ]
}

/**
 * Serves both a reference within a tree and a whole record from the server. The data must not
 * contain itself, or the recursion would never end; parsed JSON can't.
 */
function childrenOf(record: RelatedRecord): RelationNode[] {
  // `recordNode` prefers `type` instead, as that is what a later read is asked with.
  const recordClass = record._class || record.type
  return present([
    recordClass === operationClass ? stepsGroup(record) : undefined,
    ...(recordClass === riskClass ? riskGroups(record) : [operationsGroup(record), employeeGroups(record)]),
    referenceGroup(record.relatedMachineryRefs, 'MACHINERY.RELATED_MULTIPLE', 'blue'),
    referenceGroup(record.tags, 'TAG.MULTIPLE_NAME', 'blue'),
    referenceGroup(record.stemmingEntityRefs, 'RISK_ASSESSMENT.RELATED_ENTITIES', 'yellow'),
    referenceGroup(record.riskResolverRefs, 'IMPORT.FORM_PRECAUTIONS', 'green'),
  ])
}

/**
 * The random part of the id keeps two nodes of the same record apart. Without an id or a type
 * there is no `record`, and a click does nothing.
 */
function recordNode(record: RelatedRecord, fill?: NodeColour): RelationNode {
  const { _id, uniqueName, name } = record
  const type = record.type || record._class
  const label = present([uniqueName, name]).join(': ')
  return {
    id: `${_id}-${Math.random()}`,
    name: label.length > longestLabel ? `${label.slice(0, longestLabel)} ...` : label,
    children: childrenOf(record),
    ...(fill && { style: { fill } }),
    ...(_id && type && { record: { _id, type } }),
  }
}

/**
 * Makes the tree of what a record is related to, which grows where a record in it is clicked.
 *
 * @example
 * const root = visualizationDataBuilder.buildVisualization(risk, 'red')
 * // <tree-view :root :title @click-node="visualizationDataBuilder.expand" />
 */
export const visualizationDataBuilder = {
  // Making the root reactive covers the nodes below it as well, so children that arrive later are
  // drawn.
  buildVisualization: (record: RelatedRecord, fill?: NodeColour): RelationNode | undefined =>
    record._class || record.type ? reactive(recordNode(record, fill)) : undefined,

  /** Puts the relations of a node's whole record below it. A failed read leaves the node as it is. */
  async expand(clicked: TreeNode): Promise<void> {
    // Vue returns the same proxy for the same object, so the change is noticed even if the click
    // hands over the plain node.
    const node = reactive(clicked as RelationNode)
    if (!node.record) return
    // The request layer tells of a failure.
    const whole = await entityService.findAnyEntityByEntityRef<RelatedRecord>(node.record).catch(() => null)
    // The children are replaced and not added to, so a second click refreshes them without
    // duplicates. Name, colour and id stay.
    if (whole) node.children = childrenOf(whole)
  },
}
