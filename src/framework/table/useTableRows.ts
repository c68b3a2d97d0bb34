import { computed, shallowRef, toRaw, watch, type Ref } from 'vue'
import { i18nService } from '@/core/i18n/i18nService'
import { lookups } from '../renderers/lookups'
import type { ValueColumn } from './columns'
import { indexRows, type Order, type Places } from './rowIndex'

interface Source<Row extends object> {
  rows(): readonly Row[] | undefined
  /** The columns whose texts are searched. */
  columns(): ValueColumn<Row>[]
  searched: Ref<string>
  order: Ref<Order<Row> | undefined>
}

/** The rows of a table as the user searches and orders them. */
export function useTableRows<Row extends object>({ rows, columns, searched, order }: Source<Row>) {
  /** Rows and places change together: what was shown stays until the new order is known. */
  const list = shallowRef<{ rows: readonly Row[]; places: Places }>()
  const changes = shallowRef(0)
  let lastUpdate = 0

  // Rows of a reactive list are read past its proxies, which would cost more than the work itself.
  const index = computed(() => {
    void changes.value
    void rows()?.length
    const collator = new Intl.Collator(i18nService.locale, { numeric: true })
    return indexRows(toRaw(rows() ?? []), columns(), collator)
  })

  async function update(): Promise<void> {
    const given = rows()
    if (!given) return
    const { all, list: arrange } = index.value
    const id = ++lastUpdate
    const isPlain = !searched.value.trim() && !order.value
    const places = isPlain ? all : await arrange(searched.value, order.value)
    if (id === lastUpdate) list.value = { rows: given, places }
  }
  watch([index, searched, order], update, { immediate: true })
  watch(lookups, redraw)

  /** To be called when rows were changed in place. */
  function redraw(): void {
    changes.value++
  }

  const rowsAt = (from?: number, to?: number): Row[] => {
    const { rows = [], places = new Uint32Array() } = list.value ?? {}
    return Array.from(places.subarray(from, to), (place) => rows[place]!)
  }

  return {
    /** The list that they are from. */
    source: computed(() => list.value?.rows),
    /** How many rows there are to be seen; undefined until the first ones are. */
    count: computed(() => list.value?.places.length),
    rowsAt,
    redraw,
  }
}
