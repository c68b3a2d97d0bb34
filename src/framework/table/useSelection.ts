import { computed, type Ref } from 'vue'
import { rowKey } from './rowKey'

/** The rows that a user ticks; nothing to tick without a list to put them into. */
export function useSelection<Row extends object>(selected: Ref<Row[] | undefined>) {
  const keys = computed(() => new Set(selected.value?.map(rowKey)))
  const isSelected = (row: Row): boolean => keys.value.has(rowKey(row))

  function select(rows: readonly Row[], isOn: boolean): void {
    const changed = new Set(rows.map(rowKey))
    const others = (selected.value ?? []).filter((row) => !changed.has(rowKey(row)))
    selected.value = isOn ? [...others, ...rows] : others
  }
  return { isSelected, select }
}
