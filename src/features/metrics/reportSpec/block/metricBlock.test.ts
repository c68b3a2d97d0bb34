/*
 * Checks how the metric blocks of a document are read, changed and made ready to be sent. Small
 * builders make metrics, blocks and specifications whose id doubles as their name, which keeps
 * each case to a few words. The tests go from saving, through targets shared between blocks, to
 * collecting the metrics that a document needs.
 */
import { expect, test } from 'vitest'
import type { Block, RichContent } from '@/framework/fields/editor/blocks'
import type { MetricSpec } from '../../metric/metric'
import type { MetricTarget } from '../metricReportSpec'
import { chosenMetrics, contentToSave, metricsIn, withTarget } from './metricBlock'

/**
 * Without a target the key is left out altogether, while `metric('a', 0)` does carry its 0.
 */
const metric = (id: string, target?: number): MetricTarget => ({
  _id: id,
  name: id,
  type: 'spec',
  ...(target !== undefined && { target }),
})
const block = (id: string, ...metricSpecRefs: MetricTarget[]): Block => ({
  id,
  type: 'metricSpec',
  data: { id, metricSpecRefs, displayType: 'GRAPH', comparisonType: 'COUNTRY', timeFrame: 'ALL_TIMES' },
})
const content = (...blocks: Block[]): RichContent => ({ blocks })
const spec = (_id: string, ...dependentOnMetricSpecIds: string[]) =>
  ({ _id, name: _id, dependentOnMetricSpecIds }) as MetricSpec
const ids = (list: { _id: string }[]) => list.map(({ _id }) => _id).join(' ')

test('a stored document is sent as it came, whatever it holds', () => {
  // Three things that must survive: a target of 0 in a block of another type, an extra field on a
  // metric, and a metric block that lacks its metrics but has an id.
  const stored = {
    _class: 'Content',
    version: '2.29',
    blocks: [
      { id: '1', type: 'chart', data: { metricSpecRefs: [{ _id: 'a', target: 0 }] } },
      block('2', metric('a', 5), { ...metric('b'), ownerId: 't1' }),
      { type: 'metricSpec', data: { id: '3', note: 'from an older version' } },
    ],
  }
  // Copied before the call, so that a change made in place would be noticed as well.
  const before = structuredClone(stored)
  expect(contentToSave(stored)).toEqual(before)
})

test('a new block is completed, and a target that is none is taken away', () => {
  const saved = contentToSave(
    content(block('1', metric('a', 0), metric('b', -2)), { type: 'metricSpec', data: {} }),
  )
  // Neither 0 nor -2 is greater than 0, so both metrics lose their target.
  expect(saved.blocks[0]!.data.metricSpecRefs).toEqual([metric('a'), metric('b')])
  // Data without an id marks a block as new: it gets a record id of 24 hex digits and the default
  // settings.
  expect(saved.blocks[1]!.data).toEqual({
    id: expect.stringMatching(/^[0-9a-f]{24}$/),
    metricSpecRefs: [],
    displayType: 'TABLE',
    comparisonType: 'NO_COMPARISON',
    timeFrame: 'REPORTSPECFRAME',
  })
})

test('all blocks with a metric share its target, also once it is cleared', () => {
  const blocks = [block('1', metric('a'), metric('b')), block('2', metric('a', 3))]
  const set = withTarget(blocks, 'a', 8)
  expect(set.map(({ data }) => data.metricSpecRefs)).toEqual([
    [metric('a', 8), metric('b')],
    [metric('a', 8)],
  ])
  // The block had b already, which stays as it was; a is new to it and takes over the 8 from the
  // other blocks.
  expect(chosenMetrics([metric('b'), metric('a')], [metric('b')], set)).toEqual([metric('b'), metric('a', 8)])
  const cleared = withTarget(set, 'a', null)
  expect(cleared.map(({ data }) => data.metricSpecRefs)).toEqual([[metric('a'), metric('b')], [metric('a')]])
})

test.each<[string, Block[], included: string, needed: string]>([
  ['nothing chosen', [block('1')], '', ''],
  [
    'each metric once, from the first block',
    [block('1', metric('x', 4)), block('2', metric('x', 9))],
    'x',
    '',
  ],
  [
    'inputs after what needs them, each once',
    [block('1', metric('rate'), metric('double'))],
    'rate double',
    'cases hours shifts',
  ],
  [
    'an input that is shown itself',
    [block('1', metric('rate'), metric('hours'))],
    'rate hours',
    'cases shifts',
  ],
  ['metrics that depend on each other', [block('1', metric('chicken'))], 'chicken', 'egg'],
  ['a metric that no longer exists', [block('1', metric('gone'))], 'gone', ''],
])('metrics of a document: %s', (_, blocks, included, needed) => {
  // From rate the walk reaches cases, hours and then shifts, and skips unknown, which has no
  // specification; double adds only itself. Without the two that are named, 'cases hours shifts'
  // remains. Chicken and egg name each other, so the walk ends only because it remembers whom it
  // has met.
  const specs = [
    spec('x'),
    spec('rate', 'cases', 'hours', 'unknown'),
    spec('double', 'rate', 'cases'),
    spec('cases'),
    spec('hours', 'shifts'),
    spec('shifts'),
    spec('chicken', 'egg'),
    spec('egg', 'chicken'),
  ]
  const found = metricsIn(content({ type: 'paragraph', data: {} }, ...blocks), specs)
  expect([ids(found.metricSpecRefs), ids(found.dependentOnMetricSpecRefs)]).toEqual([included, needed])
  // Of the targets 4 and 9 for x, the one in the first block wins.
  expect(found.metricSpecRefs[0]?.target).toBe(included === 'x' ? 4 : undefined)
})
