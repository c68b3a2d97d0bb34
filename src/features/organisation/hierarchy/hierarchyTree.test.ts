/*
 * Checks the building and searching of hierarchies with trees in a short notation. `records` turns
 * a text such as "b<a" into records, and `written` turns the resulting nodes back into text, so
 * that each case reads as one line in and one line out.
 */
import { expect, test } from 'vitest'
import { type HierarchicalRecord, hierarchyTreeUtils, type TreeNode } from './hierarchyTree'

const { buildHierarchyRoots, buildSubtree, collectSubtreeIds, filterByIds } = hierarchyTreeUtils

/** "b<a" is a record whose parent is "a". */
const records = (text: string): HierarchicalRecord[] =>
  text.split(' ').flatMap((word) => {
    // An empty text still splits into one empty word, which is dropped here so that '' gives an
    // empty list.
    const [name, parent] = word.split('<')
    return name ? { _id: name, name, ...(parent && { parentRef: { _id: parent } }) } : []
  })
const written = (nodes: TreeNode[]): string =>
  nodes.map(({ name, children }) => name + (children.length ? `(${written(children)})` : '')).join(' ')

test.each([
  ['', ''],
  ['c<b b<a a d', 'a(b(c)) d'],
  // The parent is archived or of another company.
  ['a c<gone d<c', 'a c(d)'],
  // Stored loops lose nobody.
  ['a b<c c<b d<c e<e', 'a b(c(d)) e'],
])('the forest of "%s" is "%s"', (list, forest) => {
  expect(written(buildHierarchyRoots(records(list)))).toBe(forest)
})

test('a record has everything below it, at any depth', () => {
  const list = records('c<b b<a a d<a e')
  const below = (id: string) => {
    const tree = buildSubtree(
      list,
      list.find(({ _id }) => _id === id),
    )
    return filterByIds(list, collectSubtreeIds(tree, id)).map(({ _id }) => _id)
  }
  // The order is that of the list, not of the tree: the tree yields b, c, d, and `filterByIds`
  // puts c first again.
  expect(below('a')).toEqual(['c', 'b', 'd'])
  expect(below('b')).toEqual(['c'])
  expect(below('e')).toEqual([])
  expect(buildSubtree(list, undefined)).toBeUndefined()
  expect(collectSubtreeIds(undefined, 'a')).toEqual([])
})
