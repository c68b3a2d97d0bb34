/*
 * Checks which views are offered, what each of them draws, and how categories and owners are
 * arranged. The tests share one small category tree, with Z and A at the top and the rest below A.
 * outline writes a drawn tree as text such as "A(B(C D) E)", so its nesting and order can be
 * compared as a string.
 */
import { beforeAll, expect, test } from 'vitest'
import type { TreeNode } from '@/framework/trees/treeNode'
import { useRealTexts } from '@/ui/testTexts'
import { categoryChoices, insightTree } from './categories'
import { offeredViews, shownView, trimNamesForVisualization, visualize } from './diagrams'
import type { MethodInfo, RootCauseCategoryItem, RootCauseLeaf, ViewKind } from './rootCause'

// Without an effect the root is named by a translated text, which the expected "Effect" relies on.
beforeAll(() => useRealTexts('en'))

const item = (_id: string, ...children: RootCauseCategoryItem[]) => ({ _id, name: _id, children })
const flat = (one: RootCauseCategoryItem): RootCauseCategoryItem[] => [one, ...one.children!.flatMap(flat)]
/**
 * Z stands before A, which tells the sorted choices from the Ishikawa view, where the stored order
 * is kept.
 */
const top = [item('Z'), item('A', item('B', item('C'), item('D')), item('E'))]
/**
 * The map has to hold every level, because parentCategoryOf searches its values for the item's
 * parent.
 */
const itemsMap = Object.fromEntries(top.flatMap(flat).map((one) => [one._id, one]))
const list = { _id: 'GENERAL', name: 'General', items: top, itemsMap, onlyLastChildrenSelectable: true }
/**
 * offeredViews recognises this kind of list by its id alone, so the categories can stay the same.
 */
const ishikawa = { ...list, _id: 'ISHIKAWA' }

const outline = ({ name, children = [] }: TreeNode): string =>
  children.length ? `${name}(${children.map(outline).join(' ')})` : name
/**
 * A category that is not in the map, such as "gone", leaves the cause without one.
 */
const cause = (name: string, category?: string, parentLeafId?: string): RootCauseLeaf => ({
  _id: name,
  name,
  parentLeafId,
  categoryItemRef: itemsMap[category ?? ''],
})

// The category tree takes main causes whose category has a parent: p, r and s become C, C and D
// below A > B. It leaves out u, whose category A is at the top, q, which is below p, and t and v,
// which have no category. Ishikawa takes only causes filed directly under a top category, so A
// gets u and Z stays empty.
test.each<[ViewKind, string]>([
  ['TreeRL', 'Effect(p(q) r s t u v)'],
  ['FishBone', 'Effect(p(q) r s t u v)'],
  ['CategoryTree', 'Effect(A(B(C C D)))'],
  ['Ishikawa', 'Effect(Z A(u))'],
])('%s shows %s', (kind, expected) => {
  const items = [cause('p', 'C'), cause('q', 'E', 'p'), cause('r', 'C'), cause('s', 'D')]
  items.push(cause('t'), cause('u', 'A'), cause('v', 'gone'), cause(''))
  expect(outline(visualize(kind, { items, list }))).toBe(expected)
})

// The effect has 54 characters. A fishbone keeps 20 of them, and the space at the cut is trimmed
// before the dots. A tree allows 80, so the text is only broken; "and" would fill the second line
// to exactly 20, but the break falls at the last space within those 20.
test.each<[ViewKind, string]>([
  ['Tree', 'The hand was caught\nbetween conveyor\nand return roller'],
  ['FishBone', 'The hand was caught...'],
])('the effect of %s', (kind, expected) => {
  const effect = 'The hand was caught between conveyor and return roller'
  expect(visualize(kind, { effect, items: [] }).name).toBe(expected)
})

// With no white space to break at, the cut falls at the width and no letter is lost.
test('a word that is too long is broken', () =>
  expect(trimNamesForVisualization('x'.repeat(60), 50)).toBe(`${'x'.repeat(50)}\n${'x'.repeat(10)}`))

const categorised: MethodInfo = { hierarchyType: 'Tree', categoryType: 'WithCategory' }
// A method with categories offers nothing until its list is known, and a "List" hierarchy offers
// nothing at all.
test.each<[MethodInfo, typeof list | undefined, string]>([
  [categorised, list, 'Tree TreeRL CategoryTree CategoryTreeRL FishBone CategoryFishBone'],
  [categorised, ishikawa, 'Tree TreeRL FishBone Ishikawa CategoryFishBone'],
  [categorised, undefined, ''],
  [{ hierarchyType: 'TreeRL', categoryType: 'WithoutCategory' }, list, 'Tree TreeRL FishBone'],
  [{ ...categorised, hierarchyType: 'List' }, ishikawa, ''],
])('views offered for %o', (info, chosen, expected) =>
  expect(offeredViews(info, chosen).join(' ')).toBe(expected),
)

test('a view that the changed properties rule out gives way to the tree', () =>
  expect(shownView({ ...categorised, defaultVisualization: 'Ishikawa' }, list)).toBe('Tree'))

// Z has no children, so it stays selectable when only the last level is; A and B drop out.
test.each([
  [false, 'Z, A > B > C, A > B > D, A > E'],
  [true, 'A, Z, A > B, A > B > C, A > B > D, A > E'],
])('categories are offered by their paths (all of them: %s)', (all, expected) => {
  const names = categoryChoices(list, all).map(({ displayName }) => displayName)
  expect(names.join(', ')).toBe(expected)
})

test('owners hang once below their categories, in the colours of their kinds', () => {
  const analysis = (name: string, type: string | undefined, ...categories: string[]) => ({
    rootCauseAnalysisOwnerEntityRef: { _id: name, name, type, uniqueName: type && '7' },
    content: { items: categories.map((category) => cause('x', category)) },
  })
  // The owner "fall" has two analyses and three causes in C, yet is expected once. Its cause in E
  // doesn't show, as E lies outside B.
  const analyses = [
    analysis('fall', '.Incident', 'C', 'C', 'E'),
    analysis('fall', '.Incident', 'C'),
    analysis('rail', 'NCR', 'C'),
    analysis('fix', 'PREVENTIVE_ACTION', 'C'),
    analysis('other', undefined, 'C'),
  ]
  const options = { hrefOf: (id: string) => `#${id}`, typeNameOf: () => undefined }
  const root = insightTree(list, itemsMap.B!, analyses, options)
  expect(outline(root)).toBe('A(B(C(7 : fall 7 : rail 7 : fix other) D))')
  const owners = root.children![0]!.children![0]!.children!
  expect(owners.map(({ style }) => style?.fill)).toEqual(['red', 'yellow', 'green', 'blue'])
  expect([root.href, owners[0]!.href]).toEqual(['#A', undefined])
  expect(insightTree(list, itemsMap.A!, [], options)).toMatchObject({ name: 'General', href: undefined })
})
