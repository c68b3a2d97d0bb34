import { type EntityReference, entityService, page, type TulanRecord } from '@/framework/recordScreen'
import { useRevisions as useRevisionsOf } from '@/framework/records/useRevisions'
import type { ChecklistSpec } from './checklistSpec'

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
  const use = useRevisionsOf({
    address: 'checklist-spec',
    record: spec,
    isStored,
    readUses: readInspections,
  })
  return Object.assign(use, {
    async mustRevise(): Promise<boolean> {
      const found = await use.knownUses()
      return !found || found.some(({ specRef }) => specRef?._id === spec._id)
    },
  })
}
