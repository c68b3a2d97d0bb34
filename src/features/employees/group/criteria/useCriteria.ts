import { computed, ref, shallowRef, watch } from 'vue'
import { type Read, useRead } from '@/core/read/useRead'
import type { TulanRecord } from '@/core/records/types'
import { type Entry, idOf } from '@/framework/fields/picker/entries'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { isGranted } from '@/framework/table/columns'
import type { EmployeeGroup } from '../employeeGroup'
import {
  criteria,
  type Criterion,
  idsIn,
  type ListCriterion,
  type RangeCriterion,
  type Scope,
  setIds,
} from './criteria'

/** The values are edited in the group itself; only the switches and the lists are kept beside it. */
interface Form {
  readonly record: EmployeeGroup
  readonly beingEdited: boolean
}

interface State<Kind extends Criterion> {
  readonly criterion: Kind
  isOn: boolean
  /** Switched on, and with a value. */
  readonly isUsed: boolean
  /** False where the user could do nothing with its switch. */
  readonly isAvailable: boolean
  /** Sets the switch from the group. */
  restore(): void
  /**
   * Puts what is to be stored into a copy of the group. What nobody has switched off here stays: a colleague may
   * have added it meanwhile.
   */
  write(group: EmployeeGroup): void
}

export type RangeState = State<RangeCriterion>

export interface ListState extends State<ListCriterion> {
  readonly mayChoose: boolean
  /** The lists that it needs just now. */
  readonly reads: Read<readonly Entry[]>[]
  readonly offered: readonly Entry[]
  chosen: Entry[]
  /** What would be stored. */
  readonly ids: string[]
  /** How many of them the user doesn't see. */
  readonly unlisted: number
}

export type CriterionState = RangeState | ListState
export const isListState = (state: CriterionState): state is ListState => state.criterion.kind !== 'range'
export const lacksValue = (state: CriterionState): boolean =>
  isListState(state) && !!state.criterion.required && state.isOn && !state.isUsed

function rangeState(criterion: RangeCriterion, { record }: Form): RangeState {
  const fields = criterion.bounds.map(({ field }) => field)
  const hasValue = (query = record.query) => fields.some((field) => query?.[field])
  const isOn = ref(false)
  let isSwitched = false
  return {
    criterion,
    get isAvailable() {
      return isGranted(criterion)
    },
    get isOn() {
      return isOn.value
    },
    set isOn(value) {
      isOn.value = value
      isSwitched = true
    },
    get isUsed() {
      return isOn.value && hasValue()
    },
    restore() {
      isOn.value = hasValue()
      isSwitched = false
    },
    write({ query = {} }) {
      const isDropped = isSwitched && !isOn.value
      for (const field of fields) if (isDropped || !query[field]) delete query[field]
      if (criterion.eitherField && !isOn.value && !hasValue(query)) delete query[criterion.eitherField]
    },
  }
}

interface Surroundings {
  scope(): Omit<Scope, 'storedIds'>
  mayHaveHiddenCompanies(): boolean
}

function listState(criterion: ListCriterion, form: Form, around: Surroundings): ListState {
  const { record } = form
  const isOn = ref(false)
  let isSwitched = false
  const storedIds = shallowRef<string[]>([])
  function restore(): void {
    const ids = idsIn(record, criterion)
    storedIds.value = [...(ids ?? [])]
    isOn.value = criterion.onWhenEmpty ? !!ids : !!ids?.length
    isSwitched = false
  }
  restore()

  const mayChoose = () => isGranted({ module: criterion.module, permission: criterion.listRight })
  const readOf = (source: ListCriterion['list'], when: () => boolean) =>
    useRead(
      () => mayChoose() && when() && source?.({ ...around.scope(), storedIds: storedIds.value }),
      ({ read }) => read(),
    )
  const list = readOf(criterion.list, () => true)
  const offered = readOf(criterion.offered, () => form.beingEdited && isOn.value)

  /** What was chosen stays so when other things are offered. */
  const picked = shallowRef<Entry[]>([])
  const byId = computed(
    () => new Map([...(list.data ?? []), ...picked.value].map((entry) => [idOf(entry), entry])),
  )
  const holdsTexts = criterion.kind === 'texts' || criterion.kind === 'typed'
  const own = () => idsIn(record, criterion) ?? []
  const chosen = computed(() => (holdsTexts ? own() : own().flatMap((id) => byId.value.get(id) ?? [])))

  /** Only a list that has arrived can say that something is gone. */
  const unlistedIds = computed(() => {
    const { keepsUnlisted } = criterion
    const keeps =
      !list.data || keepsUnlisted === 'always' || (keepsUnlisted && around.mayHaveHiddenCompanies())
    return holdsTexts || !keeps ? [] : own().filter((id) => !byId.value.has(id))
  })
  const ids = computed(() => (isOn.value ? [...chosen.value.map(idOf), ...unlistedIds.value] : []))

  return {
    criterion,
    restore,
    get isAvailable() {
      return mayChoose() || (isGranted(criterion) && storedIds.value.length > 0)
    },
    get mayChoose() {
      return mayChoose()
    },
    get isOn() {
      return isOn.value
    },
    set isOn(value) {
      isOn.value = value
      isSwitched = true
    },
    get isUsed() {
      return ids.value.length > 0
    },
    get reads() {
      if (!criterion.list || !mayChoose() || (holdsTexts && !form.beingEdited)) return []
      return criterion.offered && form.beingEdited ? [list, offered] : [list]
    },
    get offered() {
      return (criterion.offered ? offered : list).data ?? []
    },
    get chosen() {
      return chosen.value
    },
    set chosen(entries) {
      setIds(record, criterion, [...entries.map(idOf), ...unlistedIds.value])
      if (criterion.offered || criterion.kind === 'machines') picked.value = entries
    },
    get ids() {
      return ids.value
    },
    get unlisted() {
      return unlistedIds.value.length
    },
    write(group) {
      const stored = isOn.value || isSwitched ? ids.value : own()
      setIds(group, criterion, stored)
      Object.assign(group.query!, criterion.companions?.(stored))
    },
  }
}

/**
 * The switches and lists of a group's criteria, and the group as it is to be stored.
 *
 * @example const editor = useCriteria(screen, () => props.companies)
 */
export function useCriteria(form: Form, companies: () => readonly TulanRecord[]) {
  const { record } = form
  const states: CriterionState[] = []
  const named = (name: string) => states.find(({ criterion }) => criterion.name === name) as ListState

  // Undefined while the companies' own state is being made.
  const companyIds = () => (named('selectCompanies')?.isOn ? (record.query?.companyIds ?? []) : [])
  const isListed = (id: string) => companies().some(({ _id }) => _id === id)
  const around: Surroundings = {
    scope: () => ({
      ownerId: record.ownerId,
      companies: companies(),
      chosenCompanyIds: companyIds().filter(isListed),
    }),
    // A group about all companies can reach further than the user's own.
    mayHaveHiddenCompanies: () => !companyIds().length || !companyIds().every(isListed),
  }
  for (const criterion of criteria)
    states.push(criterion.kind === 'range' ? rangeState(criterion, form) : listState(criterion, form, around))

  // Editing ends with the saved group, or with the one from before.
  watch(
    () => form.beingEdited,
    () => states.forEach((state) => state.restore()),
    { immediate: true },
  )

  return {
    states,
    named,
    /** Key of what keeps the group from being saved. */
    get problem(): string | undefined {
      if (states.some(lacksValue)) return 'EMPLOYEE.GROUP.NOBODY_PICKED'
      const selects = states.some(({ criterion, isUsed }) => isUsed && criterion.section !== 'added')
      return selects || record.query?.gender ? undefined : 'EMPLOYEE.GROUP.NO_CRITERION'
    },
    /** The form stays as it was filled in. */
    groupToStore(): EmployeeGroup {
      const isPicked = named('chooseEmployees').isUsed
      const group: EmployeeGroup = { ...record, query: isPicked ? {} : copyOf({ ...record.query }) }
      for (const state of states)
        if (!(isPicked && state.isOn && state.criterion.notWithPicked)) state.write(group)
      group.chronicDiseaseMainGroup = group.query!.icd10DiagnosisCodeItemIds?.[0]
      return group
    },
  }
}

export type CriteriaEditor = ReturnType<typeof useCriteria>
