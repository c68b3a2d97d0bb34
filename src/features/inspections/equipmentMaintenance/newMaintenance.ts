/*
 * Fills a new inspection with the machine's owner, company and reference and hands it to the
 * inspection page in a dialog. Nothing is stored here; the caller gets what the dialog resolves
 * with.
 */
import { createReference } from '@/core/records/references'
import { openRecord } from '@/framework/records/recordDialog'
import { t } from '@/ui/translate'
import type { Machinery } from '../machinery/machinery'
import type { EquipmentMaintenance } from './equipmentMaintenance'

/** Records a periodic inspection of the machine in a dialog; resolves with it, or with nothing. */
export function openNewMaintenance(machine: Machinery): Promise<EquipmentMaintenance | undefined> {
  const equipmentMaintenance: EquipmentMaintenance = {
    type: 'equipmentMaintenance',
    ownerId: machine.ownerId,
    companyRef: machine.companyRef,
    stemmingEntityRefs: [createReference(machine, machine._class)],
  }
  return openRecord({
    title: t('EQUIPMENT_MAINTENANCE.NEW'),
    // Imported on opening, so callers do not load the page in advance.
    screen: () => import('./EquipmentMaintenancePage.vue'),
    props: { equipmentMaintenance },
    escape: true,
  })
}
