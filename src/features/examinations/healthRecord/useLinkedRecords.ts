import { ref, type Ref, watch } from 'vue'
import type { RecordAddress } from '@/catalog'
import { newRecordId } from '@/core/recordId'
import { entityService, storeChanges } from '@/framework/recordScreen'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import type { Health, HealthPart } from './health'
import { type HealthRecord, withOrigin } from './healthRecord'

export interface LinkedRecordsOptions<Row extends HealthRecord> {
  health: Health
  part: HealthPart
  address: RecordAddress
  /** Completes the copy that is sent. */
  toSend?(row: Row): Row
}

/** Records that belong to a health record, such as its tests. */
export interface LinkedRecords<Row extends HealthRecord> {
  readonly rows: Readonly<Ref<Row[]>>
  /** Shows rows that the server has; those of other records are taken over by the next save. */
  show(stored: readonly Row[]): void
  /** Adds a row that is stored with the record around it. */
  add(row: Row): void
  /** Shows other contents of a row, which are stored with the record around it. */
  replace(row: Row): void
  /** Takes a row out of the list; nothing is sent. */
  drop(row: Row): void
  /** The server doesn't have it yet. */
  isNew(row: Row): boolean
}

/**
 * A list whose rows are stored with a health record, one after the other: those that are new, were changed or
 * don't name the record as their origin. A second try repeats none that was stored.
 *
 * @example
 * const vitals = useLinkedRecords<HealthVital>({ health, part: 'vitals', address: 'health-vital' })
 */
export function useLinkedRecords<Row extends HealthRecord>(
  options: LinkedRecordsOptions<Row>,
): LinkedRecords<Row> {
  const { health, part, address, toSend = (row: Row) => row } = options
  const rows = ref([]) as Ref<Row[]>
  /** By id, as the server has them. */
  const stored = new Map<string, string>()
  const isNew = ({ _id }: Row) => !stored.has(_id!)

  const asStored = ({ _id }: Row) => JSON.parse(stored.get(_id!)!) as Row

  async function storeRow(row: Row): Promise<void> {
    const linked = { ...row, stemmingEntityRefs: withOrigin(row, health.createReference()) }
    if (stored.get(row._id!) === JSON.stringify(linked)) return
    const body = toSend(linked)
    const saved = await (isNew(row)
      ? entityService.create(address, body)
      : storeChanges(address, toSend(asStored(row)), body))
    Object.assign(row, saved)
    stored.set(row._id!, JSON.stringify(row))
  }

  health.screen.register({
    ...health.part(part),
    changed: () => true,
    async save() {
      for (const row of rows.value) await storeRow(row)
    },
  })

  const isLinked = ({ stemmingEntityRefs = [] }: Row) =>
    stemmingEntityRefs.some(({ _id }) => _id === health.record._id)
  const isUnsaved = (row: Row) => !isLinked(row) || stored.get(row._id!) !== JSON.stringify(row)
  useUnsavedWork(() => health.screen.beingEdited && rows.value.some(isUnsaved))

  // A cancelled edit leaves what the server has; after a save that is everything.
  watch(
    () => health.screen.beingEdited,
    (isEdited) => {
      if (!isEdited)
        rows.value = rows.value.flatMap((row) => (isNew(row) ? [] : asStored(row))).filter(isLinked)
    },
  )

  return {
    rows,
    isNew,
    show(found) {
      for (const row of found) stored.set(row._id!, JSON.stringify(row))
      const ids = new Set(found.map(({ _id }) => _id))
      rows.value = [...rows.value.filter(({ _id }) => !ids.has(_id)), ...found]
    },
    add(row) {
      // Under an id of its own a row is stored once, also when the answer to it was lost.
      rows.value = [...rows.value, { ...row, _id: row._id ?? newRecordId() }]
    },
    replace(row) {
      rows.value = rows.value.map((one) => (one._id === row._id ? row : one))
    },
    drop(row) {
      rows.value = rows.value.filter(({ _id }) => _id !== row._id)
    },
  }
}
