/*
 * Checks the planning and saving of changes to the organizational chart against one small tree and
 * a test server that records its requests. deletionOf works out who takes over the children of a
 * unit, deleteUnit carries that out, and unitAdder creates a unit and links it to its parent. The
 * order of requests matters in the saving tests, because a failure between two of them must leave
 * no unit lost or made twice.
 */
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { type ChartNode, deleteUnit, deletionOf, pathTo, unitAdder } from './organizationalChart'

const company = 'com.halvestor.tulan.model.company.HseCompany'
/**
 * Keeps childrenRefs in step with childParties, as the tests compare the references while the tree
 * is walked through the parties.
 */
const unit = (_id: string, ...childParties: ChartNode[]): ChartNode => ({
  _id,
  name: _id.toUpperCase(),
  originType: '.Unit',
  childrenRefs: childParties.map((child) => ({ _id: child._id! })),
  childParties,
})
const site = (_id: string): ChartNode => ({ _id, originType: company })

const leaf = unit('leaf')
const middle = unit('middle', unit('below'), site('mill'))
const closed = unit('closed', site('quarry'))
const plant = unit('plant', leaf, middle, closed)
const empty = unit('empty', site('yard'))
/**
 * Two units form the top level: plant holds leaf, middle and closed, and empty holds nothing but
 * the company yard.
 */
const root: ChartNode = { _id: 'root', childParties: [plant, empty] }

const ids = (refs?: { _id?: string }[]) => refs?.map(({ _id }) => _id).join(' ')

// Units below a top-level unit become top-level themselves. When middle goes, plant takes over
// both its unit "below" and its company "mill". When closed goes, its sole child is the company
// "quarry", which plant does not take over, so companies are lost.
test.each<[ChartNode, Record<string, string | boolean | undefined>, movesUnits: boolean, loses: boolean]>([
  [plant, { leaf: true, middle: true, closed: true }, true, false],
  [empty, {}, false, true],
  [middle, { plant: 'leaf closed below mill' }, true, false],
  [leaf, { plant: 'middle closed' }, false, false],
  [closed, { plant: 'leaf middle' }, false, true],
])('before $name goes, others take over what is below it', (node, changes, movesUnits, losesCompanies) => {
  const found = deletionOf(root, node)
  expect(found).toMatchObject({ movesUnits, losesCompanies })
  // A change either marks a unit as top-level or rewrites its children, so one value per unit
  // describes it.
  expect(
    Object.fromEntries(found.changes.map(({ node: one, to }) => [one._id, to.root ?? ids(to.childrenRefs)])),
  ).toEqual(changes)
})

test('the path leads from the top level to the unit', () => {
  expect([root, plant, middle].map((node) => pathTo(root, node).join('/'))).toEqual([
    '',
    'PLANT',
    'PLANT/MIDDLE',
  ])
})

const sentTo = ({ seen }: ReturnType<typeof testServer>) =>
  seen
    .filter(({ method }) => method !== 'GET')
    .map(({ method, body }) => [method, (body as ChartNode | undefined)?.name])

test('a parent that could not be told of its new unit is told by the next save, and nothing is made twice', async () => {
  let isDown = true
  // The spread comes last, so a body with its own id keeps it: the new unit gets "new", while the
  // parent stays "middle".
  const server = testServer(({ method, body }) =>
    method === 'PUT' && isDown ? { status: 500 } : { body: { _id: 'new', ...(body as object) } },
  )
  const add = unitAdder(middle, 'tenant')
  await expect(add({ name: 'Welding' })).rejects.toThrow()
  isDown = false
  // The same function is called again: it remembers the unit made by the first call, so the second
  // sends just the parent's PUT. That gives one POST and two PUTs in all.
  await add({ name: 'Welding' })
  expect(sentTo(server)).toEqual([
    ['POST', 'Welding'],
    ['PUT', 'MIDDLE'],
    ['PUT', 'MIDDLE'],
  ])
  const parent = server.seen.at(-1)!.body as ChartNode
  expect(ids(parent.childrenRefs)).toBe('below mill new')
  // The nested childParties and the originType of the chart node must not be sent along.
  expect(Object.keys(parent).toSorted()).toEqual(['_class', '_id', 'childrenRefs', 'name'])
})

// After a 504 the unit may exist although no answer came. A unit of that name which the chart
// already links is a different one, so the error stands; one that the chart doesn't contain is
// taken as the result of the failed call.
test.each([
  ['below another unit is another one', leaf, undefined],
  ['that is linked nowhere is the lost one', { ...leaf, _id: 'lost' }, 'lost'],
])('a unit of the same name %s', async (_what, { _id, name }, found) => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  testServer(({ method, path, body }) => {
    if (path.endsWith('/query')) return { body: [{ _id, name, ownerId: 'tenant' }] }
    if (method === 'POST') return { status: 504 }
    return { body: path.includes('cached') ? root : (body as object) }
  })
  const adding = unitAdder(empty, 'tenant')({ name })
  if (found) expect(await adding).toMatchObject({ _id: found })
  else await expect(adding).rejects.toThrow()
})

test('when a unit can not be deleted, its parent gets it back', async () => {
  const server = testServer(({ method, body }) =>
    method === 'DELETE' ? { status: 500 } : { body: body as object },
  )
  expect(await deleteUnit(leaf, deletionOf(root, leaf))).toBe(false)
  const kept = server.seen.flatMap(({ method, body }) =>
    method === 'PUT' ? ids((body as ChartNode).childrenRefs) : [],
  )
  // The parent is saved without the leaf before the DELETE; once that fails, a second save
  // restores the old children in their old order.
  expect(kept).toEqual(['middle closed', 'leaf middle closed'])
})
