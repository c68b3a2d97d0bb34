/*
 * Checks the text of both Mermaid diagrams and the small drawing helpers, mostly by comparing
 * whole strings, so that a change in order, indentation or escaping shows. Records go in through
 * `analysisOf`, and broken input goes through the exported functions, since these turn an error
 * into a diagram.
 */
import { expect, test } from 'vitest'
import { mermaidDiagramService } from './mermaidDiagramService'

const {
  generateRelationshipsDiagramForAiIntrospection: flowchart,
  generateTimelineDiagramForAiIntrospection: timeline,
  diagramUtils,
} = mermaidDiagramService
/**
 * Each record gets a description, because the timeline leaves out records that have none.
 */
const analysisOf = (...records: object[]) => ({
  similarities: records.map((similarEntity) => ({ similarEntity, similarityDescription: 'Alike' })),
})

test('a flowchart has each record once, in the cluster of its kind, with its edges', () => {
  // The second operation reference is empty and must add no edge. The dash and the dot in the ids
  // must be gone from the node ids.
  const fall = {
    _id: 'a-1',
    type: 'NCR',
    name: 'Fall',
    operationReferences: [{ operationRef: { _id: 'o.1' } }, {}],
    stemmingEntityRefs: [{ _id: 's1' }],
    riskResolverRefs: [{ _id: 'p1' }],
  }
  // The record `fall` comes in a second time here. Its first place counts, which also puts the
  // incident cluster before the risk cluster.
  const others = [{ _id: 'r', type: 'x.Risk' }, fall, { _id: 'n', type: 'x.NearMiss', name: 'n'.repeat(36) }]
  // Blank lines part the text into nodes with edges, style definitions and class lines. The styles
  // are skipped.
  const [body, , classes] = flowchart(analysisOf(fall, ...others)).split('\n\n')
  expect(body).toBe(`graph TD
    subgraph incident
        nodea1["Fall"]
        noden["${'n'.repeat(27)}..."]
    end
    subgraph risk
        noder["Unnamed Entity"]
    end
    nodeOpo1 --> nodea1
    nodea1 -..-> nodes1
    nodep1 --> nodea1`)
  expect(classes).toBe(`    class nodeIntrospection introspection
    class nodea1 incident
    class noder risk
    class noden incident
`)
})

test('a name can neither end its label nor add a statement', () => {
  // The date is made in local time, as the timeline reads it, so the expected day holds in any
  // time zone.
  const analysis = analysisOf({ _id: 'a', name: 'ş"]\nclick a;<b>', date: new Date(2026, 0, 5).getTime() })
  expect(flowchart(analysis)).toContain('nodea["ş#34;#93; click a#59;#60;b#62;"]\n')
  expect(timeline(analysis)).toBe('timeline\n    Jan 5, 2026 : ş#34;#93; click a#59;#60;b#62;\n')
})

test('a timeline has the dated and described records, the oldest day first', () => {
  const at = (month: number, hour = 0) => new Date(2026, month, 3, hour).getTime()
  // Evening's `findingDate` wins over its January `date`. Evening and Morning fall on one day, so
  // they keep their given order although Morning is earlier by the hour.
  const { similarities } = analysisOf(
    { name: 'Evening', uniqueName: 'N-1', findingDate: at(3, 20), date: at(0) },
    { name: 'Morning', date: at(3, 8), creationDate: at(0) },
    { name: 'Undated' },
    { name: 'First', creationDate: at(1) },
  )
  expect(
    timeline({ similarities: [...similarities, { similarEntity: { name: 'Bare', date: at(0) } }] }),
  ).toBe('timeline\n    Feb 3, 2026 : First\n    Apr 3, 2026 : N-1: Evening\n    Apr 3, 2026 : Morning\n')
})

test('a broken analysis gives a diagram that says so', () => {
  expect(flowchart(null as never)).toMatch(/^graph TD\n {4}error\[/)
  // The text gives an invalid date, on which the formatter throws.
  expect(timeline(analysisOf({ date: 'never' }))).toMatch(/^timeline\n {4}Error : /)
})

test('labels, gradients and places', () => {
  expect(diagramUtils.formatLabel('x'.repeat(30))).toHaveLength(30)
  // Halfway, green goes from 10 to 5, which must be written as 05, and 127.5 rounds up to 128, or
  // 80 in hex.
  expect(diagramUtils.createColorGradient('#000aff', '#ff0000', 3)).toEqual(['#000aff', '#800580', '#ff0000'])
  expect(diagramUtils.autoLayout([{}, {}, {}, {}, { id: 5 }]).at(-1)).toEqual({ id: 5, x: 100, y: 100 })
})
