import { computed, type ComputedRef, watch } from 'vue'
import { dayOf } from '@/core/days'
import { clearCache } from '@/core/http/myrest'
import type { Read } from '@/core/read/useRead'
import { newRecordId } from '@/core/recordId'
import { isSameContent } from '@/core/records/mergeRecord'
import { entityService, myalert, t, useRead } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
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
  measuredUntil,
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

/**
 * The vital signs that are taken with a health record, stored with it and deleted with it. Of `all` that the employee
 * has, the questionnaire of a new examination also takes those that a colleague enters meanwhile.
 */
export function useExaminationVitals(health: Health, all: Read<HealthVital[]>): ExaminationVitals {
  const { screen } = health
  const record = health.record as Examination
  const linked = useLinkedRecords<HealthVital>({
    health,
    part: 'vitals',
    address: 'health-vital',
    draftName: 'healthVitals',
  })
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
      await linked.readDraft()
      return found
    },
  )

  /** Of the questionnaire: as it was opened, as it is without the user's typing, as it was `before` the last entry. */
  let answers = { atFirst: {} as Answers, given: {} as Answers, before: {} as Answers }
  const entered = new Set<string>()
  let ofColleagues: HealthVital[] = []
  function begin(): void {
    const atFirst = (screen.isNew && health.givenAnswers) || answersIn(record)
    answers = { atFirst, given: atFirst, before: atFirst }
  }
  function answer(): void {
    const vitals = [...rows.value, ...ofColleagues]
    const given = answerWith(record, { vitals, entered, ...answers })
    const filledIn = Object.entries(given).filter(([name, text]) => text !== answers.given[name])
    answers = { ...answers, given, before: { ...answers.before, ...Object.fromEntries(filledIn) } }
  }
  watch(
    () => screen.beingEdited,
    () => {
      entered.clear()
      ofColleagues = []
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

  /** Other than what was measured before the form was begun, which stands in the questionnaire from the start. */
  function takeOfColleagues(): void {
    if (!screen.isNew || !all.data) return
    const begun = record.creationDate ?? Infinity
    // An import may bring in those of earlier years.
    ofColleagues = measuredUntil(record.startTime, all.data).filter(
      ({ creationDate, startTime }) => Number(creationDate) > begun && Number(startTime) >= dayOf(begun),
    )
    for (const { _id } of ofColleagues) entered.add(_id!)
    answer()
  }
  screen.register({
    order: -2,
    name: '',
    changed: () => true,
    async save() {
      const before = answersIn(record)
      if (!screen.isNew || !Object.keys(before).length) return
      clearCache()
      await all.reload()
      takeOfColleagues()
      if (isSameContent(before, answersIn(record))) return
      myalert('pop-warning', t('HEALTH_VITAL.ENTERED_MEANWHILE'))
      throw new NotSaved('The user has not seen the new answers')
    },
  })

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
      takeOfColleagues()
    },
  )
  // Another day of the visit has other earlier ones.
  watch(
    () => health.givenAnswers,
    (atFirst) => {
      if (!screen.isNew || !atFirst) return
      answers = { ...answers, atFirst }
      answer()
    },
  )

  health.onGone(async () => {
    for (const vital of rows.value)
      if (!linked.isNew(vital))
        await entityService.deleteById('health-vital', vital._id, { confirmation: '' })
  })

  let draftIsRead: Promise<void> | undefined
  if (screen.isNew) {
    health.draft?.keep('healthVitalAnswers', () => record.observations && answers)
    draftIsRead = attempt(async () => {
      for (const { _id } of await linked.readDraft()) entered.add(_id!)
      answers = (await health.draft?.readValue<typeof answers>('healthVitalAnswers')) ?? answers
    })
  }

  // A draft may be older than the last vital signs.
  watch(
    () => all.data,
    async () => {
      await draftIsRead
      takeOfColleagues()
    },
  )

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
