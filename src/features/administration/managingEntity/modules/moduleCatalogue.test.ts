import { expect, test } from 'vitest'
import type { TreeNode } from '@/framework/trees/treeNode'
import { moduleRows, moduleTree } from './moduleCatalogue'

const catalogue = [
  { _id: 'child', parentId: 'top', productName: 'A' },
  { _id: 'guest', parentId: 'top', productName: 'B' },
  { _id: 'top', name: 'Top', productName: 'A' },
  { _id: 'hidden', productName: 'A', hideFromModuleList: true },
  { _id: 'orphan', parentId: 'hidden', productName: 'A' },
  { _id: 'belowOrphan', parentId: 'orphan', productName: 'A' },
]
const active = [{ module: { _id: 'child' } }, { module: { _id: 'hidden', name: 'Own name' } }]

const outline = ({ name, style, children = [] }: TreeNode): string =>
  `${name}${style?.fill === 'green' ? '*' : ''}${children.length ? `(${children.map(outline).join(' ')})` : ''}`

test('the tree groups by product and leaves out what hangs below a hidden module', () => {
  expect(outline(moduleTree(active, catalogue, { root: 'All', active: '' }))).toBe(
    'All(B(guest) A(Top(child*)))',
  )
})

test('a row has its parent and the last video that describes it', () => {
  const video = (name: string, moduleDescriptor: boolean) => ({
    name,
    path: '',
    moduleDescriptor,
    moduleIds: ['child', 'hidden'],
  })
  const videos = [video('first', true), video('second', true), video('other', false)]
  expect(moduleRows(active, catalogue, videos)).toMatchObject([
    { parentName: 'Top', descriptiveVideo: { name: 'second' } },
    { name: 'Own name', descriptiveVideo: undefined },
  ])
})
