import { computed, shallowRef, toRaw, watch, type Ref } from 'vue'
import { i18nService } from '@/core/i18n/i18nService'
import { lookups } from '../renderers/lookups'
import type { ValueColumn } from './columns'
import { type Found, indexRows, type Order } from './rowIndex'

interface Source<Row extends object> {
  rows(): readonly Row[] | undefined
  /** The columns whose texts are searched. */
  columns(): ValueColumn<Row>[]
  searched: Ref<string>
  order: Ref<Order<Row> | undefined>
  /** How many rows there are up to the end of the shown page. */
  shownUntil(): number
}

interface List<Row> extends Found {
  rows: readonly Row[]
}

/** The rows of a table as the user searches and orders them. */
export function useTableRows<Row extends object>({
  rows,
  columns,
  searched,
  order,
  shownUntil,
}: Source<Row>) {
  /** What was shown of a list stays until something else can be: rows and places change together. */
  const list = shallowRef<List<Row>>()
  const changes = shallowRef(0)
  let lastUpdate = 0
  let running: Promise<void> | undefined
  /** Rows were edited since they were last arranged. */
  let isEdited = false

  // The rows of a reactive list are read past its proxies, which would cost more than the work itself.
  const index = computed(() => {
    void changes.value
    void rows()?.length
    const collator = new Intl.Collator(i18nService.locale, { numeric: true })
    return indexRows(toRaw(rows() ?? []), columns(), collator)
  })

  async function update(): Promise<void> {
    const id = ++lastUpdate
    isEdited = false
    const given = rows()
    // Others are on their way, perhaps another person's.
    if (!given) return void (list.value = undefined)
    const { all, list: find } = index.value
    if (!searched.value.trim() && !order.value) {
      list.value = { rows: given, places: all, count: all.length }
      return
    }
    for await (const found of find(searched.value, order.value, shownUntil())) {
      if (id !== lastUpdate) return
      list.value = { rows: given, ...found }
    }
  }
  watch([index, searched, order], () => (running = update()), { immediate: true })

  /** To be called when a row was changed in place. It stays where it is until the next search or order. */
  function noteEdit(): void {
    isEdited = true
    index.value.forgetValues()
  }
  // Names that arrive late would take a row away from under the cursor.
  watch(lookups, () => (isEdited ? noteEdit() : changes.value++))

  const rowsAt = (from?: number, to?: number): Row[] => {
    const { rows = [], places = new Uint32Array() } = list.value ?? {}
    return Array.from(places.subarray(from, to), (place) => rows[place]!)
  }

  async function allRows(): Promise<Row[]> {
    let awaited
    do await (awaited = running)
    while (awaited !== running)
    return rowsAt()
  }

  return {
    /** The list that the rows are from. */
    source: computed(() => list.value?.rows),
    /** How many rows there are to be seen; undefined until the first ones are. */
    count: computed(() => list.value?.count),
    rowsAt,
    allRows,
    noteEdit,
  }
}
