import { computed, reactive } from 'vue'
import {
  type EntityReference,
  entityService,
  page,
  type TulanRecord,
  useRead,
} from '@/framework/recordScreen'
import type { ChecklistSpec } from './checklistSpec'

const numberOf = ({ revisionNumber }: ChecklistSpec) => revisionNumber || 1
const idsOf = (specs: readonly ChecklistSpec[]) => specs.map(({ _id }) => _id!)

/** The highest revision that is not archived; the highest of all where every one is. */
export function latestOf(revisions: readonly ChecklistSpec[]): ChecklistSpec | undefined {
  const highestFirst = revisions.toSorted((one, other) => numberOf(other) - numberOf(one))
  return highestFirst.find(({ archived }) => !archived) ?? highestFirst[0]
}

const readRevisions = ({ _id, originalEntityId }: ChecklistSpec) =>
  entityService.queryList<ChecklistSpec>('checklist-spec', {
    withOriginalId: originalEntityId ?? _id,
    includeArchiveds: true,
  })

/** Nothing for users who may not see inspections. */
const readInspections = async (specIds: string[]) =>
  page.user?.hasPermissions({ anyOf: ['INSPECTION_LIST', 'INSPECTION_READ'] })
    ? entityService.queryList<TulanRecord & { specRef?: EntityReference }>(
        'inspection',
        { specIds },
        { showError: false },
      )
    : undefined

/** The revisions of a stored template and the inspections made with them. Unknown use counts as use. */
export function useRevisions(spec: ChecklistSpec, isStored: () => boolean) {
  let reading: Promise<ChecklistSpec[]>
  let inspecting: ReturnType<typeof readInspections> | undefined
  const withOwnId = (specs: readonly ChecklistSpec[] = []) => [...new Set(idsOf([...specs, spec]))]

  const revisions = useRead(isStored, () => (reading = readRevisions(spec)))
  const inspections = useRead(isStored, () => {
    inspecting = reading.catch(() => []).then((all) => readInspections(withOwnId(all)))
    return inspecting
  })

  return reactive({
    revisions,
    inspections,
    latest: computed(() => latestOf(revisions.data ?? [])),
    historyOwnerIds: computed(() =>
      revisions.data || revisions.hasFailed ? withOwnId(revisions.data) : undefined,
    ),

    async mustRevise(): Promise<boolean> {
      const found = await inspecting?.catch(() => undefined)
      return !found || found.some(({ specRef }) => specRef?._id === spec._id)
    },

    async canRollbackToRevision(): Promise<boolean> {
      const all = await readRevisions(spec).catch(() => [])
      const later = all.filter((other) => numberOf(other) > numberOf(spec))
      const found = later.length ? await readInspections(idsOf(later)).catch(() => undefined) : undefined
      return found?.length === 0
    },
  })
}
