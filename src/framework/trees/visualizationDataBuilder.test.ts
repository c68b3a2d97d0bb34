/*
 * Checks which relations of a record become a tree and under which headings, then how a node grows
 * when clicked. `outline` turns a tree into a line of nested names, which leaves out the random
 * ids and the colours. Types are registered once for the file, the texts are set before each test,
 * and the test server answers the reads.
 */
import { beforeEach, expect, test } from 'vitest'
import { computed } from 'vue'
import { testServer } from '@/core/http/testServer'
import { useRealTexts } from '@/ui/testTexts'
import { typeInfo } from '../typeInfo/typeInfo'
import { type RelatedRecord, type RelationNode, visualizationDataBuilder } from './visualizationDataBuilder'

const { buildVisualization, expand } = visualizationDataBuilder
const server = testServer()
beforeEach(() => useRealTexts('en'))
// `Job` and `Unknown` stay unregistered on purpose. Only a group of references needs its type to
// be known, so a `Job` can still be the root or an operation.
for (const name of ['Site', 'Area', 'Step']) typeInfo.setTypeInfo(name, { name })

/**
 * The name is also the id, which is why `Dock` ends the request path below.
 */
const ref = (type: string, name: string) => ({ type, _id: name, name })
const outline = ({ name, children }: RelationNode): string =>
  children.length ? `${name}(${children.map(outline).join(', ')})` : name

const risk = { _class: 'com.halvestor.tulan.model.risk.Risk', name: 'R', companyRef: ref('Site', 'Yard') }
/**
 * Two references to the same operation, which must become one `Weld` node with both steps.
 */
const operationReferences = ['Cut', 'Grind'].map((step) => ({
  operationRef: ref('Job', 'Weld'),
  operationStepRef: ref('Step', step),
}))

// In the first row `J-1: ` takes 5 of the 50 letters, so 45 are left before the dots. In the last
// row the empty list of groups still gives its heading.
test.each<[RelatedRecord, string]>([
  [{ ...ref('Job', 'x'.repeat(50)), uniqueName: 'J-1' }, `J-1: ${'x'.repeat(45)} ...`],
  [{ ...ref('Job', 'J'), tags: [ref('Unknown', 'a'), { name: 'b' }] }, 'J'],
  [{ ...ref('Job', 'J'), tags: [ref('Area', 'a'), ref('Area', 'b')] }, 'J(Area(a, b))'],
  [{ ...ref('Job', 'J'), tags: [ref('Area', 'a'), ref('Site', 'b')] }, 'J(Tags(Area(a), Site(b)))'],
  [{ ...ref('Job', 'J'), operationReferences }, 'J(Operations(Weld(Cut, Grind)))'],
  [{ ...ref('com.halvestor.tulan.model.operation.Operation', 'O'), steps: [ref('Step', 's')] }, 'O(Step(s))'],
  [risk, 'R(Hazard sources(Site(Yard)))'],
  [
    { ...risk, zoneRefs: [ref('Area', 'Dock'), ref('Area', 'Gate')] },
    'R(Hazard sources(Related places(Site(Yard), Area(Dock, Gate))))',
  ],
  [
    {
      ...risk,
      zoneRef: ref('Area', 'Dock'),
      operationReferences,
      requirementStrategy: { dynamicGroupRefs: [] },
    },
    'R(Hazard sources(Related places(Site(Yard), Area(Dock)), Operations(Weld(Cut, Grind))), People affected)',
  ],
])('the relations of record %# are drawn', (record, expected) => {
  expect(outline(buildVisualization(record)!)).toBe(expected)
})

test('a record of no type has no tree', () => {
  expect(buildVisualization({ name: 'R' })).toBeUndefined()
})

test('a clicked record grows its own relations, once they can be read', async () => {
  const root = buildVisualization({ ...ref('Job', 'J'), stemmingEntityRefs: [ref('Area', 'Dock')] })!
  // A computed text is worked out anew only when reactive data changes, so this also shows that
  // `expand` changes the tree in a way Vue notices.
  const drawn = computed(() => outline(root))
  const dock = root.children[0]!.children[0]!
  // The failed read comes first, to show that it neither throws nor spoils the node for a second
  // click.
  server.answer = () => ({ status: 404 })
  await expand(dock)
  expect(drawn.value).toBe('J(Area(Dock))')
  // The answer has no name, yet `Dock` keeps its own, as only its relations are taken over.
  server.answer = () => ({ body: { _class: 'Area', tags: [ref('Site', 'Yard')] } })
  await expand(dock)
  expect(server.seen.at(-1)?.path).toBe('tulan/entity/any-entity/Area/Dock')
  expect(drawn.value).toBe('J(Area(Dock(Site(Yard))))')
})
