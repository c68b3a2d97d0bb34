/*
 * Sets the names that the menu offers against those that its entries and placements ask for,
 * without comparing them itself. The built-in trees and the modules' placements are first
 * flattened, sub-items included, into one list of entries, which yields the bare names, the state
 * mentions and the texts. The placements that aren't hidden are also arranged into the trees,
 * whose paths join the known names.
 */
import { idForm, idOf, type MenuItem } from '@/framework/menu/menuItem'
import { arrange, type Trees } from '@/framework/menu/placement'
import type { MenuItemPlacement } from '@/framework/modules/definition'
import type { Mention } from './mentions'

export interface OwnedPlacement extends MenuItemPlacement {
  where: string
  /** The states of the module that adds the entry. */
  states: string[]
}

const withChildren = (items: MenuItem[] = []): MenuItem[] =>
  items.flatMap((item) => [item, ...withChildren(item.subItems)])
const namesOf = (item: MenuItem): string[] => [idOf(item), idForm(item.label)].filter(Boolean)
const targetOf = ({ sref }: MenuItem): string | undefined => sref?.replace(/\(.*/s, '').trim()
const treeOf = ({ type }: MenuItemPlacement) => (type === 'append' ? 'main' : 'additional')

/**
 * The names that the menu has and those that it relies on. A parent is named with its tree and whole path,
 * as "main/menu-general-classification", because the menu makes up a branch that it doesn't find there.
 *
 * @example
 * const { known, mentions, texts } = menuNames(builtInTrees, placements)
 */
export function menuNames(builtIn: Trees, placements: OwnedPlacement[]) {
  const entries = [
    ...withChildren(Object.values(builtIn).flat()).map((item) => ({
      item,
      where: 'src/catalog/menu',
      states: [],
    })),
    ...placements.flatMap(({ config, where, states }) =>
      withChildren([config]).map((item) => ({ item, where, states })),
    ),
  ]
  const known = new Set(entries.flatMap(({ item }) => namesOf(item)))
  // A branch that `arrange` makes up has a label that no entry brought, so `addPaths` skips it
  // with all below it, and a wrong parent stays unknown.
  const labels = new Set(entries.map(({ item }) => item.label))
  // Hidden placements get no paths and no parent check, but their names, states and texts still
  // count through `entries`.
  const shown = placements.filter(({ config }) => !config.hiddenOnMenu)
  const trees = arrange(
    builtIn,
    shown.map((one) => ({ tree: treeOf(one), item: one.config, parentPath: one.parent, after: one.after })),
  )

  // An entry with both an id and a label is reachable by either, so its children are walked under
  // both paths.
  function addPaths(above: string, items: MenuItem[] = []): void {
    for (const item of items.filter(({ label }) => labels.has(label)))
      for (const path of new Set(namesOf(item).map((name) => `${above}/${name}`))) {
        known.add(path)
        addPaths(path, item.subItems)
      }
  }
  addPaths('main', trees.main)
  addPaths('additional', trees.additional)

  const mentions: Mention[] = []
  for (const placement of shown) {
    const { parent = '', after, where } = placement
    // With type 'append', 'top/MENU.INNER' becomes 'main/top/menu-inner'. No parent leaves an
    // empty path and no mention.
    const path = parent.split('/').map(idForm).filter(Boolean)
    if (path.length) mentions.push({ kind: 'menu', name: [treeOf(placement), ...path].join('/'), where })
    if (after) mentions.push({ kind: 'menu', name: idForm(after), where })
  }
  for (const { item, where, states } of entries) {
    const name = targetOf(item)
    // Built-in entries have no states, so they keep the usual message with the nearest names.
    const message = states.length
      ? `Menu sref '${name}' does not exist in states file. Available states: ${states.join(', ')}`
      : undefined
    if (name) mentions.push({ kind: 'state', name, where, message })
  }
  const texts = entries.flatMap(({ item: { label }, where }) =>
    typeof label === 'string' ? { key: label, where } : [],
  )
  return { known, mentions, texts }
}
