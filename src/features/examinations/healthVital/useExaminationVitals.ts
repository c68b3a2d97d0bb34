import { computed, type ComputedRef, watch } from 'vue'
import type { Read } from '@/core/read/useRead'
import { entityService, useRead } from '@/framework/recordScreen'
import { attempt } from '@/ui/attempt'
import type { Health } from '../healthRecord/health'
import { type LinkedRecords, useLinkedRecords } from '../healthRecord/useLinkedRecords'
import type { Examination } from '../examination/examination'
import { type HealthVital, measuredAt, measuresIn, newestFirst, takeOver } from './healthVital'
import { isOwn } from './healthVitalColumns'

export interface ExaminationVitals extends Pick<LinkedRecords<HealthVital>, 'isNew'> {
  /** The newest first. */
  readonly rows: ComputedRef<HealthVital[]>
  readonly read: Read<HealthVital[]>
  add(vital: HealthVital): void
  replace(vital: HealthVital): void
  /** A stored one goes once the server has deleted it. */
  remove(vital: HealthVital): Promise<void>
}

/** The vital signs that are taken with a health record, stored with it and deleted with it. */
export function useExaminationVitals(health: Health): ExaminationVitals {
  const { screen } = health
  const record = health.record as Examination
  const linked = useLinkedRecords<HealthVital>({ health, part: 'vitals', address: 'health-vital' })
  const rows = computed(() => newestFirst(linked.rows.value.toReversed()))

  // Read once: what is stored with the page's first save is known already.
  const ownerId = screen.isNew ? undefined : record._id
  const read = useRead(
    () => ownerId,
    async (id) => {
      const employeeIds = [health.employee._id]
      const found = await entityService.queryList<HealthVital>('health-vital', {
        employeeIds,
        stemmingEntityRefIds: [id],
      })
      linked.show(found)
      return found
    },
  )

  /** The questionnaire as it was when the form was opened, and when the newest vital was entered. */
  let atFirst = {}
  let before = {}
  const remember = () => void (before = measuresIn(record))
  // Answers that came with another source were not given now.
  watch(
    () => [screen.beingEdited, record.observations],
    () => void (atFirst = before = measuresIn(record)),
    { immediate: true },
  )

  screen.register({
    // The record gets its answers back when it is stored.
    order: -1,
    name: health.part('vitals').name,
    changed: () => true,
    save() {
      const [newest] = rows.value
      if (newest) takeOver(newest, measuresIn(record), before, atFirst)
    },
  })

  // What is taken with a visit has its time, also when that is corrected.
  let visitTime = record.startTime
  const isOfVisit = (vital: HealthVital) =>
    linked.isNew(vital) || (vital.startTime === visitTime && isOwn(vital))
  watch(
    () => record.startTime,
    (startTime) => {
      if (!startTime) return
      if (screen.beingEdited)
        for (const vital of linked.rows.value.filter(isOfVisit)) Object.assign(vital, measuredAt(startTime))
      visitTime = startTime
    },
  )

  health.onGone(async () => {
    for (const vital of rows.value)
      if (!linked.isNew(vital))
        await entityService.deleteById('health-vital', vital._id, { confirmation: '' })
  })

  function add(vital: HealthVital): void {
    linked.add(vital)
    remember()
  }
  if (screen.isNew) {
    health.draft?.keep('healthVitals', () => linked.rows.value.length && linked.rows.value)
    void attempt(async () => {
      for (const vital of (await health.draft?.read<HealthVital[]>('healthVitals')) ?? []) add(vital)
    })
  }

  return {
    rows,
    read,
    add,
    isNew: linked.isNew,
    replace(vital) {
      linked.replace(vital)
      remember()
    },
    async remove(vital) {
      const result = linked.isNew(vital) || (await entityService.deleteEntity('health-vital', vital))
      if (result === true || (result && result.removed)) linked.drop(vital)
    },
  }
}
