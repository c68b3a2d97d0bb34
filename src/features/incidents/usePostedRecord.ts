import { type TulanRecord, useEntityDetail } from '@/framework/recordScreen'
import type { EntityDetail, EntityDetailOptions } from '@/framework/records/entityDetail'

/**
 * The life cycle of an event's costs and evidence, whose changes are posted like new records. What others have saved
 * since stays in those too.
 */
export function usePostedRecord<Kind extends TulanRecord>(
  options: Omit<EntityDetailOptions<Kind>, 'replace'>,
): EntityDetail<Kind> {
  const screen: EntityDetail<Kind> = useEntityDetail<Kind>({
    ...options,
    replace: ({ performActualSave }) => ({
      performActualSave: (isNew) =>
        isNew && screen.record._id
          ? screen.sendRecord(() => performActualSave(true))
          : performActualSave(isNew),
    }),
  })
  return screen
}
