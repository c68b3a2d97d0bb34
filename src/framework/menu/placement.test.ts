/*
 * Adds placements to one small fixed tree and compares the resulting main tree, written as a line
 * of ids with children in brackets. The cases can share the tree because `arrange` works on
 * copies.
 */
import { expect, test } from 'vitest'
import type { MenuItem } from './menuItem'
import { arrange, type Placement } from './placement'

const tree: MenuItem[] = [
  { label: 'Home' },
  {
    label: 'MENU.IMPORT.IMPORT',
    subItems: [{ label: 'MENU.HEALTHCARE.HEALTHCARE', id: 'menu-import-healthcare' }],
  },
]

/** "home import(health)" */
const outline = (items: MenuItem[]): string =>
  items.map(({ id, subItems }) => id + (subItems?.length ? `(${outline(subItems)})` : '')).join(' ')

const add = (id: string, parentPath?: string, after?: string, index?: number): Placement => ({
  tree: 'main',
  item: { id, index },
  parentPath,
  after,
})
/**
 * Labels only: the second gives "menu-healthcare-healthcare", which differs from the branch's id,
 * so it has to be found by its label.
 */
const health = 'MENU.IMPORT.IMPORT/MENU.HEALTHCARE.HEALTHCARE'

// In the case of the lost neighbour, the first round places only a. The second places nothing, so
// lost is forced to the end, being the one that waits for no other waiting entry; b follows it in
// the third, which gives "a lost b".
test.each<[string, Placement[], string]>([
  [
    'a path of labels leads to a branch with another id',
    [add('a', health)],
    'home menu-import-import(menu-import-healthcare(a))',
  ],
  [
    'entries follow neighbours that come later',
    [add('c', '', 'b'), add('b', '', 'a'), add('a', '', 'HOME')],
    'home a b c menu-import-import(menu-import-healthcare)',
  ],
  [
    'an entry whose neighbour never comes closes its branch, and others can follow it',
    [add('lost', health, 'nowhere'), add('b', health, 'lost'), add('a', health)],
    'home menu-import-import(menu-import-healthcare(a lost b))',
  ],
  [
    'a wished index counts among the siblings',
    [add('first', '', '', 0), add('second', '', '', 1), add('last')],
    'first second home menu-import-import(menu-import-healthcare) last',
  ],
  [
    'entries wait for a branch that another feature adds',
    [add('a', 'zones'), add('zones')],
    'home menu-import-import(menu-import-healthcare) zones(a)',
  ],
  [
    'a branch that nobody adds is made',
    [add('a', 'New Zone/B.C')],
    'home menu-import-import(menu-import-healthcare) new zone(b-c(a))',
  ],
])('%s', (_, placements, expected) => {
  expect(outline(arrange({ main: tree, additional: [], hidden: [] }, placements).main)).toBe(expected)
})
