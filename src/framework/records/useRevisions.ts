import { computed, reactive } from 'vue'
import type { RecordAddress } from '@/catalog'
import { useRead } from '@/core/read/useRead'
import { entityService } from '@/core/records/entityService'
import { allRevisionsOf, latestOf, numberOf, type Revision } from '@/core/records/revisions'

const idsOf = (revisions: readonly Revision[]) => revisions.flatMap(({ _id }) => _id ?? [])

interface Options<Kind extends Revision, Use> {
  address: RecordAddress
  record: Kind
  isStored(): boolean
  /** What was made with the revisions of these ids; undefined for users who may not know. */
  readUses(ids: string[]): Promise<Use[] | undefined>
  /** When the uses are read, and read again; once unless given. */
  showsUses?(): boolean
}

/**
 * All revisions of the record that a page shows, and what was made with them: a revision in use stays as it
 * is, and an earlier one can come back only while no later one is used.
 *
 * @example
 * const use = useRevisions({ address: 'lms-course', record, isStored: () => !screen.isNew, readUses: readEnrollments })
 */
export function useRevisions<Kind extends Revision, Use>(options: Options<Kind, Use>) {
  const { address, record, isStored, readUses, showsUses = isStored } = options
  const readRevisions = () => entityService.queryList<Kind>(address, allRevisionsOf(record))
  const withOwnId = (all: readonly Kind[] = []) => [...new Set(idsOf([...all, record]))]

  let reading: Promise<Kind[]> | undefined
  let readingUses: Promise<Use[] | undefined> | undefined
  const revisions = useRead(isStored, () => (reading = readRevisions()))
  const uses = useRead(showsUses, () => {
    reading ??= readRevisions()
    return (readingUses = reading.catch((): Kind[] => []).then((all) => readUses(withOwnId(all))))
  })

  return reactive({
    revisions,
    uses,
    latest: computed(() => latestOf((revisions.data as Kind[] | undefined) ?? [])),
    historyOwnerIds: computed(() =>
      revisions.data || revisions.hasFailed ? withOwnId(revisions.data as Kind[] | undefined) : undefined,
    ),
    /** Undefined when they can't be known. */
    knownUses: async (): Promise<Use[] | undefined> => readingUses?.catch(() => undefined),

    async canRollbackToRevision(): Promise<boolean> {
      const all = await readRevisions().catch((): Kind[] => [])
      const later = all.filter((other) => numberOf(other) > numberOf(record))
      const found = later.length ? await readUses(idsOf(later)).catch(() => undefined) : undefined
      return found?.length === 0
    },
  })
}
