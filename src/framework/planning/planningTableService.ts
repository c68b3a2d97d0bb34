import { reactive } from 'vue'
import { dayOf, isOver } from '@/core/days'
import { readDate } from '@/core/i18n/dates'
import { clock } from '@/ui/clock'

export interface PlannedItem {
  /** Milliseconds since 1970, also as text, or "DD/MM/YYYY". */
  dueDate?: number | string
  completed?: boolean
}

/** What a month of the plan has of an item. */
export interface MonthCell {
  /** The item is due in this month. */
  present?: boolean
}

export type CompletionState = 'Completed' | 'Late' | 'Planned'
export type ItemGroups<Item> = Record<string, Item[]>

/** Where an item says which group it is in: `item[container][name]`. */
type GroupPath = [container: string, name: string]

const colours = { Completed: 'success', Late: 'danger', Planned: 'warning' } as const
const mostRowsWithoutFixedHeader = 6

/** What is due at a moment says that it `hasTime`; anything else has its whole day, at whatever hour that is stored. */
function getCompletionState({ dueDate, completed }: PlannedItem, hasTime = false): CompletionState {
  if (completed) return 'Completed'
  const due = readDate(dueDate, 'DD/MM/YYYY')?.valueOf() ?? Infinity
  const isMoment = hasTime && due !== dayOf(due)
  return (isMoment ? due < clock.now() : isOver(due)) ? 'Late' : 'Planned'
}

function groupNameOf(item: object, [container, name]: GroupPath): string {
  const holder = (item as Record<string, Record<string, unknown> | undefined>)[container]
  return String(holder?.[name] ?? '')
}

const groupOf = <Item extends object>(item: Item, groups: ItemGroups<Item>, path: GroupPath) => {
  const name = groupNameOf(item, path)
  return Object.hasOwn(groups, name) ? groups[name] : undefined
}

/** The rules of tables that plan a company's year. */
export const planningTableService = {
  getCompletionState,

  getCssClassFromCompletionState: (item: PlannedItem, cell: MonthCell) =>
    cell.present ? colours[getCompletionState(item)] : '',

  /** A table that scrolls within itself until it is asked for its full length. */
  setTableSize() {
    const size = reactive({
      tableStyle: 'height:750px',
      tableNormalized: false,
      showWholeTable() {
        size.tableStyle = ''
        size.tableNormalized = true
      },
    })
    return size
  },

  getGroupRowSpan: <Item extends object>(item: Item, groups: ItemGroups<Item>, ...path: GroupPath): number =>
    groupOf(item, groups, path)?.length ?? 0,

  /** The rows: the items, or those of all groups one after the other. */
  getMergedItems: <Item>(items: readonly Item[] | ItemGroups<Item> | undefined): readonly Item[] =>
    Array.isArray(items) ? items : Object.values(items ?? {}).flat(),

  shouldShowFixedHeader: (rows: number): boolean => rows > mostRowsWithoutFixedHeader,

  /** An item whose group isn't there yet makes it. */
  isItemFirstOfGroup<Item extends object>(item: Item, groups: ItemGroups<Item>, ...path: GroupPath): boolean {
    const group = groupOf(item, groups, path) ?? (groups[groupNameOf(item, path)] = [item])
    return group[0] === item
  },
}
