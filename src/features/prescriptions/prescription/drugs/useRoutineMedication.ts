/*
 * Lays the user's unsaved switches over the routine medications that are stored for the employee.
 * Both are looked up by drug key, so lines with the same drug share one answer. The switches wait
 * in a map until the screen saves; this part then inserts or deletes the records and reads the
 * list again.
 */
import { computed, onScopeDispose, reactive } from 'vue'
import { createReference } from '@/core/records/references'
import { readRoutineMedications } from '@/features/health-surveillance'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { NotSaved } from '@/framework/records/entityDetail'
import { entityService, events, page, t, useRead } from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import { drugClass } from '../../stockItem/stockItem'
import { drugKey, type PrescriptionItem } from '../prescription'
import { medicationKey } from './routineMedication'
import type { HostPrescription } from '../useHostPrescription'

const address = 'employee-health-record'
const medicationClass = 'com.halvestor.tulan.model.health.record.EmployeeRoutineMedication'

/**
 * Which of the prescribed drugs the employee takes all the time. What the user changes about that is stored
 * after the prescription.
 */
export function useRoutineMedication({ record, screen }: HostPrescription) {
  const user = page.user!
  const known = useRead(
    () => user.hasPermission('EMPLOYEE_HEALTHRELATEDINFO_LIST') && record.employeeRef?._id,
    readRoutineMedications,
  )
  const medications = computed(() => new Map(known.data?.map((one) => [medicationKey(one), one])))
  /** By drug, so that all lines of one agree. */
  const wishes = reactive(new Map<string, boolean>())

  // A wish of false must win over a stored medication, which ?? allows and || would not.
  const isRoutine = (item: PrescriptionItem): boolean =>
    wishes.get(drugKey(item)) ?? medications.value.has(drugKey(item))

  // The copied line is what prescribeAgain later takes the dosage from.
  const recordOf = (item: PrescriptionItem) => ({
    _class: medicationClass,
    ownerId: record.ownerId,
    companyRef: record.companyRef,
    employeeRef: record.employeeRef,
    creationDate: clock.now(),
    createdByRef: user.createRef(),
    drugRef: item.drugId ? createReference({ _id: item.drugId, name: item.name }, drugClass) : null,
    drugName: item.name ?? item.drugName,
    description: item.description ?? '',
    fromPrescriptionItem: copyOf(item),
  })

  // Turns the stored state round without looking at the wish: what is stored gets deleted, what
  // isn't gets inserted. This relies on switchTo keeping a wish only while it differs from what is
  // stored.
  async function store(item: PrescriptionItem): Promise<void> {
    const medication = medications.value.get(drugKey(item))
    if (!medication) await entityService.insert(address, recordOf(item))
    else if (!(await entityService.deleteEntity(address, medication, { confirmation: '' })))
      throw new NotSaved('The routine medication is still there')
  }

  const changed = () => (record.items ?? []).filter((item) => wishes.has(drugKey(item)))
  onScopeDispose(
    screen.register({
      order: 2,
      name: t('FORMS.HEALTH_RECORD.ROUTINE_MEDICATION'),
      changed: () => changed().length > 0,
      async save() {
        const waiting = changed()
        try {
          for (const item of waiting) {
            // With two lines of one drug the first has already settled the wish. The list is not
            // read again until the loop ends, so the second line would insert the same drug twice.
            if (!wishes.has(drugKey(item))) continue
            await store(item)
            // Dropped one by one after success, so that a save repeated after a failure goes on
            // with the rest.
            wishes.delete(drugKey(item))
          }
        } finally {
          // Also after a failure, since some of the drugs may have been stored by then.
          await known.reload()
          if (waiting.length) events.emit('employee-health-record-changed')
        }
      },
    }),
  )
  onScopeDispose(events.on('employee-health-record-changed', () => void known.reload()))

  return {
    known,
    isRoutine,
    // Waits for the list, because whether switching means deleting or inserting decides which
    // permission counts.
    maySwitch: (item: PrescriptionItem): boolean =>
      !!known.data &&
      user.hasPermission(
        medications.value.has(drugKey(item))
          ? 'EMPLOYEE_HEALTH_RECORD_DELETE'
          : 'EMPLOYEE_HEALTH_RECORD_CREATE',
      ),
    switchTo(item: PrescriptionItem, on: boolean): void {
      // Going back to the stored state leaves no wish: a stored drug switched off and on again is
      // no change to save.
      if (on === medications.value.has(drugKey(item))) wishes.delete(drugKey(item))
      else wishes.set(drugKey(item), on)
      item.addToRoutineMedication = on
    },
  }
}
