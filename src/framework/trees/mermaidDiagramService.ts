/*
 * Writes the records of an analysis as Mermaid text, either a flowchart with a cluster for each
 * kind or a timeline by day. Both writers hand bare lines to `diagram`, which adds the heading and
 * the indentation. Names reach a label through `labelOf`, which shortens before it escapes, so
 * that no character code is cut in half. The exported generators run the writers inside `orElse`,
 * so broken data still gives a diagram. No state is kept between calls.
 */
import type { RelatedRecord } from './visualizationDataBuilder'

/**
 * Either form goes straight to `new Date`: a number as milliseconds since 1970, a string as text
 * to parse.
 */
type StoredDate = number | string

interface SimilarRecord extends RelatedRecord {
  findingDate?: StoredDate
  date?: StoredDate
  creationDate?: StoredDate
}

export interface SimilarityAnalysis {
  similarities?: { similarEntity?: SimilarRecord; similarityDescription?: string }[]
}

/**
 * The keys are also the class names in the flowchart and limit what `kindOf` can return, so
 * renaming one changes all three together.
 */
const styles = {
  risk: 'fill:#f96,stroke:#333',
  incident: 'fill:#f66,stroke:#333',
  action: 'fill:#6f6,stroke:#333',
  other: 'fill:#ccc,stroke:#333',
  operation: 'fill:#FFB6C1,stroke:#333',
  introspection: 'fill:#9f7aea,stroke:#553c9a,color:#fff',
}

const unnamed = 'Unnamed Entity'

/**
 * Case doesn't matter, and the risk check comes first, so a type that contains both words counts
 * as a risk. `x.NearMiss` becomes an incident, and a record without a type is `other`.
 */
function kindOf({ type }: SimilarRecord): keyof typeof styles {
  const name = type?.toLowerCase() ?? ''
  if (name.includes('risk')) return 'risk'
  if (name === 'incident' || name === 'ncr' || name.includes('nearmiss')) return 'incident'
  return name === 'preventive_action' ? 'action' : 'other'
}

/**
 * The dots count towards `max`: of 36 letters, 27 stay and three dots make 30.
 */
const formatLabel = (text: string, max = 30): string =>
  text.length > max ? `${text.slice(0, max - 3)}...` : text

/** Shortened, on one line, and with character codes for whatever could end the label or be taken for markup. */
const labelOf = (text: string): string =>
  formatLabel(text)
    .replace(/[\p{Cc}\u2028\u2029]/gu, ' ')
    .replace(/["#%&;<>[\\\]`{|}]/g, (character) => `#${character.charCodeAt(0)};`)

/**
 * Keeps only letters and digits, so `o.1` with the prefix `nodeOp` becomes `nodeOpo1`. The prefix
 * also keeps an id such as `end` from being read as a Mermaid keyword.
 */
const nodeId = (id: string, prefix = 'node') => prefix + id.replace(/[^a-z\d]/gi, '')

/**
 * An empty array within `flatMap` adds nothing, so a missing reference or one without an id is
 * dropped instead of giving an edge to nowhere.
 */
const idsOf = (references?: (RelatedRecord | undefined)[]) =>
  references?.flatMap((one) => one?._id || []) ?? []

/**
 * Operations and resolvers point to the record, while the entities that stem from it are reached
 * by a dotted line. Both ends must be built by `nodeId` in the same way, or Mermaid would draw a
 * second node.
 */
function edgesOf(record: SimilarRecord, node: string): string[] {
  const operations = record.operationReferences?.map(({ operationRef }) => operationRef)
  return [
    ...idsOf(operations).map((id) => `${nodeId(id, 'nodeOp')} --> ${node}`),
    ...idsOf(record.stemmingEntityRefs).map((id) => `${node} -..-> ${nodeId(id)}`),
    ...idsOf(record.riskResolverRefs).map((id) => `${nodeId(id)} --> ${node}`),
  ]
}

/**
 * An empty line gets no indentation, so it stays a true blank line between the sections.
 */
const diagram = (heading: string, lines: string[]) =>
  `${heading}\n${lines.map((line) => (line ? `    ${line}\n` : '\n')).join('')}`

function flowchart({ similarities }: SimilarityAnalysis): string {
  // A map keeps the order of insertion, so the first record with an id wins and sets its place.
  // Records without an id are skipped, as no edge or class line could name them.
  const records = new Map<string, SimilarRecord>()
  for (const { similarEntity: record } of similarities ?? [])
    if (record?._id && !records.has(record._id)) records.set(record._id, record)
  // Id and kind are worked out once, so that clusters, edges and class lines agree on them.
  const nodes = [...records].map(([id, record]) => ({ id: nodeId(id), kind: kindOf(record), record }))
  // The set holds kinds in the order they first appear, and a kind without records gets no
  // cluster.
  const clusters = [...new Set(nodes.map(({ kind }) => kind))].flatMap((cluster) => [
    `subgraph ${cluster}`,
    ...nodes
      .filter(({ kind }) => kind === cluster)
      .map(({ id, record }) => `    ${id}["${labelOf(record.name || unnamed)}"]`),
    'end',
  ])
  // Clusters come before edges, so a listed node has its label and its cluster before an edge
  // names it.
  return diagram('graph TD', [
    ...clusters,
    ...nodes.flatMap(({ id, record }) => edgesOf(record, id)),
    '',
    '%% Styles',
    ...Object.entries(styles).map(([kind, style]) => `classDef ${kind} ${style}`),
    '',
    'class nodeIntrospection introspection',
    ...nodes.map(({ id, kind }) => `class ${id} ${kind}`),
  ])
}

function timeline({ similarities }: SimilarityAnalysis): string {
  // The formatter uses the local time zone, as `setHours` below does. With two different zones the
  // day shown could be off by one.
  const format = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric', year: 'numeric' })
  const entries = (similarities ?? []).flatMap(({ similarEntity: record, similarityDescription }) => {
    // The first date that is set wins, and 0 counts as not set.
    const date = record?.findingDate || record?.date || record?.creationDate
    if (!record || !similarityDescription || !date) return []
    // Local midnight as a number serves both for sorting and for the text, so the hour plays no
    // part in the order.
    const day = new Date(date).setHours(0, 0, 0, 0)
    // Gives `N-1: Evening`, or just `Morning` where there is no unique name.
    const content = [record.uniqueName, record.name || unnamed].filter(Boolean).join(': ')
    return { day, line: `${format.format(day)} : ${labelOf(content)}` }
  })
  // The sort is stable, so records of one day stay in the order of the analysis.
  const lines = entries.toSorted((one, other) => one.day - other.day).map(({ line }) => line)
  return diagram('timeline', lines)
}

/**
 * The writer takes its argument apart only when called, within the `try`, so even a null analysis
 * ends in the failure text.
 */
const orElse = (write: (analysis: SimilarityAnalysis) => string, failure: string) => {
  return (analysis: SimilarityAnalysis): string => {
    try {
      return write(analysis)
    } catch {
      return failure
    }
  }
}

/** From one "#rrggbb" to another, both included. */
function createColorGradient(start: string, end: string, steps: number): string[] {
  // One step would divide zero by zero below and give NaN for a colour.
  if (steps < 2) throw new RangeError('A gradient needs at least two steps')
  const channel = (colour: string, at: number) => parseInt(colour.replace('#', '').slice(at, at + 2), 16)
  return Array.from({ length: steps }, (_, step) => {
    const mixed = [0, 2, 4].map((at) => {
      // The first step adds nothing and the last adds the whole difference, so both ends come out
      // exactly.
      const from = channel(start, at)
      return Math.round(from + ((channel(end, at) - from) * step) / (steps - 1))
    })
    return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`
  })
}

/**
 * Three items to a row, 100 apart: index 4 lands at x 100, y 100. The items are copied, and an `x`
 * or `y` they already have is replaced.
 */
const autoLayout = <Item extends object>(items: readonly Item[]) =>
  items.map((item, index) => ({ ...item, x: (index % 3) * 100, y: Math.floor(index / 3) * 100 }))

/**
 * Writes the records that an analysis found similar as the text of a flowchart or a timeline.
 *
 * @example mermaidDiagramService.generateTimelineDiagramForAiIntrospection({ similarities })
 */
export const mermaidDiagramService = {
  generateRelationshipsDiagramForAiIntrospection: orElse(
    flowchart,
    'graph TD\n    error["Diagram oluşturulamadı"]',
  ),
  generateTimelineDiagramForAiIntrospection: orElse(
    timeline,
    'timeline\n    Error : Timeline oluşturulamadı',
  ),
  diagramUtils: { formatLabel, createColorGradient, autoLayout },
}
