import { computed, type ComputedRef, watch } from 'vue'
import type { Read } from '@/core/read/useRead'
import { newRecordId } from '@/core/recordId'
import { isSameContent } from '@/core/records/mergeRecord'
import { entityService, useRead } from '@/framework/recordScreen'
import { attempt } from '@/ui/attempt'
import type { Health } from '../healthRecord/health'
import { type LinkedRecords, useLinkedRecords } from '../healthRecord/useLinkedRecords'
import type { Examination } from '../examination/examination'
import {
  type Answers,
  answersIn,
  answerWith,
  type HealthVital,
  measuredAt,
  measuresIn,
  measuresOf,
  newestFirst,
  takeOver,
} from './healthVital'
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

  /** Of the questionnaire: as it was opened, as it is without the user's typing, as it was `before` the last entry. */
  let answers = { atFirst: {} as Answers, given: {} as Answers, before: {} as Answers }
  const entered = new Set<string>()
  function begin(): void {
    const atFirst = answersIn(record)
    answers = { atFirst, given: atFirst, before: atFirst }
  }
  function answer(): void {
    const given = answerWith(record, { vitals: rows.value, entered, ...answers })
    const filledIn = Object.entries(given).filter(([name, text]) => text !== answers.given[name])
    answers = { ...answers, given, before: { ...answers.before, ...Object.fromEntries(filledIn) } }
  }
  watch(
    () => screen.beingEdited,
    () => {
      entered.clear()
      begin()
    },
    { immediate: true },
  )
  watch(
    () => record.observations,
    (observations, earlier) => {
      if (!screen.beingEdited) return
      // Those of another source were not given now; a save brings the same answers back.
      if (!isSameContent(answersIn({ observations }), answersIn({ observations: earlier }))) begin()
      answer()
    },
  )
  function take(vital: HealthVital): void {
    entered.add(vital._id!)
    answer()
    answers.before = answersIn(record)
  }

  screen.register({
    // The record gets its answers back when it is stored.
    order: -1,
    name: health.part('vitals').name,
    changed: () => true,
    save() {
      const [newest] = rows.value
      const { before, given } = answers
      if (newest) takeOver(newest, measuresIn(record), measuresOf(before), measuresOf(given))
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

  if (screen.isNew) {
    health.draft?.keep('healthVitals', () => linked.rows.value.length && linked.rows.value)
    health.draft?.keep('healthVitalAnswers', () => record.observations && answers)
    void attempt(async () => {
      const kept = (await health.draft?.read<HealthVital[]>('healthVitals')) ?? []
      for (const vital of kept) {
        linked.add(vital)
        entered.add(vital._id!)
      }
      answers = (await health.draft?.read<typeof answers>('healthVitalAnswers')) ?? answers
    })
  }

  return {
    rows,
    read,
    isNew: linked.isNew,
    add(vital) {
      const added = { ...vital, _id: newRecordId() }
      linked.add(added)
      take(added)
    },
    replace(vital) {
      linked.replace(vital)
      take(vital)
    },
    async remove(vital) {
      const result = linked.isNew(vital) || (await entityService.deleteEntity('health-vital', vital))
      if (result !== true && !(result && result.removed)) return
      linked.drop(vital)
      answer()
    },
  }
}
