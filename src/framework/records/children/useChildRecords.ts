import type { RecordAddress } from '@/catalog'
import { type Read, useRead } from '@/core/read/useRead'
import { approvals } from '@/core/records/approvals'
import type { TulanRecord } from '@/core/records/types'
import type { ViewComponent } from '@/framework/router/stateDef'
import { attempt } from '@/ui/attempt'
import { t } from '@/ui/translate'
import { copyOf } from '../lifeCycle/draft'
import { openRecord } from '../recordDialog'

export interface ChildRecordsOptions<Kind extends TulanRecord> {
  address: RecordAddress
  /** Nothing is read or shown without it. */
  ownerId(): string | undefined | false
  load(ownerId: string): Promise<Kind[]>
  newRecord(): Kind
  /** A record screen, and the key of its dialog's title. */
  form: { title: string; screen: ViewComponent; props(record: Kind): Record<string, unknown> }
  /** Orders the rows after a save. */
  compare?(one: Kind, other: Kind): number
  /** The list is read again after each save and delete. */
  reloads?: boolean
}

/** None of the actions rejects. */
export interface ChildRecords<Kind> {
  readonly read: Read<Kind[]>
  readonly hasOwner: boolean
  add(): Promise<void>
  edit(row: Kind): Promise<void>
  remove(row: Kind): Promise<void>
}

/**
 * The small records that belong to another one and are entered in a dialog; `<child-list>` shows them.
 *
 * @example
 * const costs = useChildRecords<Cost>({
 *   address: 'expenditure',
 *   ownerId: () => incident._id,
 *   load: (id) => entityService.queryList('expenditure', { relatedExpenditureOwningIds: [id] }),
 *   newRecord: () => ({ relatedEntityRef: createReference(incident) }),
 *   form: { title: 'COST.NAME', screen: () => import('./CostForm.vue'), props: (cost) => ({ cost }) },
 * })
 */
export function useChildRecords<Kind extends TulanRecord>(
  options: ChildRecordsOptions<Kind>,
): ChildRecords<Kind> {
  const { form, compare } = options
  const read = useRead(options.ownerId, options.load)

  async function change(changed: (rows: Kind[]) => Kind[]): Promise<void> {
    // One row must not pass for the whole of a list that has not arrived.
    const isKnown = !!read.data
    if (read.data) read.data = changed(read.data)
    if (options.reloads || !isKnown) await read.reload()
  }

  async function open(record: Kind): Promise<void> {
    const saved = await openRecord<Kind>({
      title: t(form.title),
      screen: form.screen,
      props: form.props(copyOf(record)),
      size: 'medium',
      escape: true,
    })
    if (!saved) return
    await change((rows) => {
      const index = rows.findIndex(({ _id }) => _id === saved._id)
      const all = index < 0 ? [...rows, saved] : rows.with(index, { ...rows[index], ...saved })
      return compare ? all.toSorted(compare) : all
    })
  }

  async function remove(row: Kind): Promise<void> {
    const result = await approvals.deleteEntity(options.address, row)
    if (result && result.removed) await change((rows) => rows.filter(({ _id }) => _id !== row._id))
  }

  return {
    read,
    get hasOwner() {
      return !!options.ownerId()
    },
    add: () => attempt(() => open(options.newRecord())),
    edit: (row) => attempt(() => open(row)),
    remove: (row) => attempt(() => remove(row)),
  }
}
