import { ref, type Ref, watch } from 'vue'
import type { RecordAddress } from '@/catalog'
import { offline } from '@/core/http/hooks'
import { once } from '@/core/once'
import { newRecordId } from '@/core/recordId'
import { otherwise } from '@/core/records/requests'
import { entityService, storeChanges } from '@/framework/recordScreen'
import { copyOf, sendKept } from '@/framework/records/lifeCycle/draft'
import { editAgain, type KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import type { Health, HealthPart } from './health'
import { type HealthRecord, withOrigin } from './healthRecord'

export interface LinkedRecordsOptions<Row extends HealthRecord> {
  health: Health
  part: HealthPart
  address: RecordAddress
  /** Completes the copy that is sent. */
  toSend?(row: Row): Row
  /** Their name in the draft of the page. */
  draftName?: string
}

/** Records that belong to a health record, such as its tests. */
export interface LinkedRecords<Row extends HealthRecord> {
  readonly rows: Readonly<Ref<Row[]>>
  /** Shows rows that the server has; those of other records are taken over by the next save. */
  show(stored: readonly Row[]): void
  /** Shows what has become of rows since they were read, unless they were changed here. */
  refresh(stored: readonly Row[]): void
  /** Adds a row that is stored with the record around it. */
  add(row: Row): void
  /** Shows other contents of a row, which are stored with the record around it. */
  replace(row: Row): void
  /** Takes a row out of the list; nothing is sent. */
  drop(row: Row): void
  /** Takes over what is another record's, as the server has it now; missing if it was deleted meanwhile. */
  link(row: Row): Promise<Row | undefined>
  /** Takes a row out; the next save takes a stored one out of the record's. */
  unlink(row: Row): void
  /** The server doesn't have it yet. */
  isNew(row: Row): boolean
  /** Adds what the draft has that the user goes on with. Those that the server has are to be shown before. */
  readDraft(): Promise<Row[]>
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
  const { health, part, address, toSend = (row: Row) => row, draftName = '' } = options
  const rows = ref([]) as Ref<Row[]>
  /** By id, as the server has them. */
  const stored = new Map<string, string>()
  const isNew = ({ _id }: Row) => !stored.has(_id!)
  /** By id, as they were sent without an answer. */
  const sent = new Map<string, Row[]>()
  /** Taken out, while the server still has them with the record. */
  const unlinked = ref([]) as Ref<Row[]>

  const asStored = ({ _id }: Row) => JSON.parse(stored.get(_id!)!) as Row

  /** Somebody may have changed it since it was read, such as entered the result of a test. */
  const newestOf = async ({ _id }: Row) =>
    (await entityService.queryList<Row>(address, { ids: [_id!] })).find((found) => found._id === _id)

  async function release(row: Row): Promise<void> {
    const newest = await newestOf(row)
    const others = newest?.stemmingEntityRefs?.filter(({ _id }) => _id !== health.record._id)
    // Records change hands by POST.
    if (newest) await entityService.create(address, { ...newest, stemmingEntityRefs: others })
    unlinked.value = unlinked.value.filter(({ _id }) => _id !== row._id)
  }

  async function storeRow(row: Row): Promise<void> {
    const linked = { ...row, stemmingEntityRefs: withOrigin(row, health.createReference()) }
    const body = toSend(linked)
    // What a nurse has entered is completed together with the record.
    const isCompleted = linked.state === 'AWAITING_COMPLETION' && body.state === 'COMPLETED'
    const isStored = (one: Row) => stored.get(row._id!) === JSON.stringify(one)
    const tries = sent.get(row._id!) ?? []
    if (isStored(linked) && !isCompleted && !tries.length) return
    // A colleague may have deleted it, which is no reason to keep the record open. What was changed here stays.
    const isKnown = isNew(row) || (await newestOf(row).catch(otherwise(row))) || offline.isOffline()
    if (!isKnown && isStored(row)) return drop(row)
    if (!isKnown) stored.delete(row._id!)
    sent.set(row._id!, tries)
    const saved = await sendKept(tries, row, () => {
      if (isNew(row)) return entityService.create(address, body)
      const before = asStored(row)
      return storeChanges(address, { ...toSend(before), state: before.state }, body)
    })
    sent.delete(row._id!)
    Object.assign(row, saved)
    stored.set(row._id!, JSON.stringify(row))
  }

  health.screen.register({
    ...health.part(part),
    changed: () => true,
    async save() {
      for (const row of unlinked.value) await release(row)
      for (const row of rows.value) await storeRow(row)
    },
  })

  const isLinked = ({ stemmingEntityRefs = [] }: Row) =>
    stemmingEntityRefs.some(({ _id }) => _id === health.record._id)
  const isUnsaved = (row: Row) => !isLinked(row) || stored.get(row._id!) !== JSON.stringify(row)
  useUnsavedWork(() => health.screen.beingEdited && (unlinked.value.length > 0 || rows.value.some(isUnsaved)))

  // A cancelled edit leaves what the server has; after a save that is everything.
  watch(
    () => health.screen.beingEdited,
    (isEdited) => {
      if (isEdited) return
      const known = [...rows.value, ...unlinked.value]
      rows.value = known.flatMap((row) => (isNew(row) ? [] : asStored(row))).filter(isLinked)
      unlinked.value = []
    },
  )

  function show(found: readonly Row[]): void {
    for (const row of found) stored.set(row._id!, JSON.stringify(row))
    const ids = new Set(found.map(({ _id }) => _id))
    const others = (all: Row[]) => all.filter(({ _id }) => !ids.has(_id))
    rows.value = [...others(rows.value), ...found]
    unlinked.value = others(unlinked.value)
  }
  function drop(row: Row): void {
    rows.value = rows.value.filter(({ _id }) => _id !== row._id)
  }
  function add(row: Row): void {
    // Under an id of its own a row is stored once, also when the answer to it was lost.
    rows.value = [...rows.value, { ...row, _id: row._id ?? newRecordId() }]
  }
  function replace(row: Row): void {
    rows.value = rows.value.map((one) => (one._id === row._id ? row : one))
  }

  const editOf = (row: Row): KeptEdit<Row> => ({
    before: isNew(row) ? ({} as Row) : asStored(row),
    edited: row,
    sent: sent.get(row._id!),
    isNew: isNew(row),
  })
  if (draftName)
    health.draft?.keep(draftName, () => {
      // A row that belonged to another record is not linked to this one yet.
      const isUnsent = rows.value.some((row) => !isNew(row) && !isLinked(row) && !sent.get(row._id!)?.length)
      return rows.value.length
        ? { part, address, edits: rows.value.map(editOf), isUnsent }
        : isDraftRead && null
    })
  let isDraftRead = false
  const readDraft = once(async () => {
    const kept = (await health.draft?.read<Row>(draftName)) ?? []
    const ids = kept.flatMap(({ edited }) => edited._id ?? [])
    const found = ids.length ? await entityService.queryList<Row>(address, { ids }) : []
    show(found)
    for (const edit of kept) {
      const newest = found.find(({ _id }) => _id === edit.edited._id)
      if (newest) {
        const row = copyOf(newest)
        health.draft!.layOver(edit, () => editAgain(row, edit))
        replace(row)
      } else if (edit.isNew) add(edit.edited)
    }
    isDraftRead = true
    return kept.map(({ edited }) => edited)
  })

  return {
    rows,
    isNew,
    show,
    refresh(found) {
      const untouched = new Set(rows.value.filter((row) => !isUnsaved(row)).map(({ _id }) => _id))
      show(found.filter(({ _id }) => untouched.has(_id)))
    },
    add,
    replace,
    drop,
    readDraft,
    async link(row) {
      const newest = await newestOf(row)
      if (newest) show([newest])
      return newest
    },
    unlink(row) {
      drop(row)
      if (!isNew(row) && isLinked(asStored(row))) unlinked.value = [...unlinked.value, row]
    },
  }
}
