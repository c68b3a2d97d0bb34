import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { useRead } from '@/core/read/useRead'
import type { TulanRecord } from '@/core/records/types'
import { type Entry, idOf } from '@/framework/fields/picker/entries'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { isGranted } from '@/framework/table/columns'
import type { EmployeeGroup } from '../employeeGroup'
import { criteria, type ListCriterion, type RangeCriterion, type Scope } from './criteria'

/** The values are edited in the group itself; only the switches and the lists are kept beside it. */
interface Form {
  readonly record: EmployeeGroup
  /** As the server has it. */
  readonly stored: Readonly<EmployeeGroup>
  readonly beingEdited: boolean
}

/** A criterion is switched on where the stored group has it, until the user moves the switch. */
function useSwitch(form: Form, isIn: (group: EmployeeGroup) => boolean) {
  const wasOn = computed(() => isIn(form.stored))
  const moved = shallowRef<boolean>()
  watch(
    () => form.beingEdited,
    () => (moved.value = undefined),
  )
  return {
    isOn: computed({ get: () => moved.value ?? wasOn.value, set: (isOn) => (moved.value = isOn) }),
    /** Only what is switched off here leaves the group: a colleague may have added a criterion meanwhile. */
    isDropped: () => moved.value === false,
    /** The group itself says nothing of it until it is stored. */
    isSwitchedOff: () => wasOn.value && moved.value === false,
  }
}

function rangeState(criterion: RangeCriterion, form: Form) {
  const { record } = form
  const fields = criterion.bounds.map(({ field }) => field)
  const hasValue = ({ query }: EmployeeGroup = record) => fields.some((field) => query?.[field])
  const { isOn, isDropped, isSwitchedOff } = useSwitch(form, hasValue)
  return proxyRefs({
    criterion,
    isOn,
    isSwitchedOff,
    isUsed: computed(() => isOn.value && hasValue()),
    isAvailable: computed(() => isGranted(criterion)),
    write(group: EmployeeGroup): void {
      const { query = {} } = group
      for (const field of fields) if (isDropped() || !query[field]) delete query[field]
      if (criterion.eitherField && !isOn.value && !hasValue(group)) delete query[criterion.eitherField]
    },
  })
}

/** Missing where the group has no such list. */
const idsIn = (group: EmployeeGroup, { field }: ListCriterion): string[] | undefined =>
  field === 'additionalEmployeeIds' ? group[field] : group.query?.[field]

function setIds(group: EmployeeGroup, { field }: ListCriterion, ids: string[]): void {
  if (field === 'additionalEmployeeIds') group[field] = ids
  else (group.query ??= {})[field] = ids
}

function listState(criterion: ListCriterion, form: Form, scope: () => Scope) {
  const { record } = form
  const own = (group = record) => idsIn(group, criterion) ?? []
  const storedIds = computed(() => own(form.stored))
  const { isOn, isDropped, isSwitchedOff } = useSwitch(form, (group) =>
    criterion.onWhenEmpty ? !!idsIn(group, criterion) : own(group).length > 0,
  )

  const mayChoose = computed(() => isGranted({ module: criterion.module, permission: criterion.listRight }))
  const readOf = (source: ListCriterion['list'], when: () => boolean) =>
    useRead(
      () => mayChoose.value && when() && source?.(scope(), storedIds.value),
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
  const chosen = computed(() => (holdsTexts ? own() : own().flatMap((id) => byId.value.get(id) ?? [])))

  /** Values that the user doesn't see, and that stay. Only a list that has arrived can say that one is gone. */
  const unlistedIds = computed(() => {
    const { keepsUnlisted } = criterion
    const keeps = !list.data || keepsUnlisted === 'always' || (keepsUnlisted && scope().mayReachFurther)
    return holdsTexts || !keeps ? [] : own().filter((id) => !byId.value.has(id))
  })
  const ids = computed(() => (isOn.value ? [...chosen.value.map(idOf), ...unlistedIds.value] : []))

  return proxyRefs({
    criterion,
    isOn,
    isSwitchedOff,
    isUsed: computed(() => ids.value.length > 0),
    isAvailable: computed(() => mayChoose.value || (isGranted(criterion) && storedIds.value.length > 0)),
    mayChoose,
    /** The lists that it needs just now. */
    reads: computed(() => {
      if (!criterion.list || !mayChoose.value || (holdsTexts && !form.beingEdited)) return []
      return criterion.offered && form.beingEdited ? [list, offered] : [list]
    }),
    offered: computed(() => (criterion.offered ? offered : list).data ?? []),
    chosen: computed({
      get: (): Entry[] => chosen.value,
      set(entries) {
        setIds(record, criterion, [...entries.map(idOf), ...unlistedIds.value])
        if (criterion.offered || criterion.kind === 'machines') picked.value = entries
      },
    }),
    ids,
    unlisted: computed(() => unlistedIds.value.length),
    write(group: EmployeeGroup): void {
      const stored = isOn.value || isDropped() ? ids.value : own()
      setIds(group, criterion, stored)
      Object.assign(group.query!, criterion.companions?.(stored))
    },
  })
}

export type ListState = ReturnType<typeof listState>
/**
 * One criterion while its group is open. `isUsed`: it is switched on and has a value. `isAvailable`: the user can do
 * something with its switch. `write` puts what is to be stored into a copy of the group.
 */
export type CriterionState = ReturnType<typeof rangeState> | ListState
export const isListState = (state: CriterionState): state is ListState => state.criterion.kind !== 'range'
export const lacksValue = (state: CriterionState): boolean =>
  isListState(state) && !!state.criterion.required && state.isOn && !state.isUsed

/**
 * The switches and lists of a group's criteria, and the group as it is to be stored.
 *
 * @example const editor = useCriteria(screen, () => props.companies)
 */
export function useCriteria(form: Form, companies: () => readonly TulanRecord[]) {
  const { record } = form
  const states: CriterionState[] = []
  const named = (name: string) => states.find(({ criterion }) => criterion.name === name) as ListState

  function scope(): Scope {
    // Undefined while the companies' own state is being made.
    const companyIds = (named('selectCompanies')?.isOn && record.query?.companyIds) || []
    const chosenCompanyIds = companyIds.filter((id) => companies().some(({ _id }) => _id === id))
    return {
      ownerId: record.ownerId,
      companies: companies(),
      chosenCompanyIds,
      mayReachFurther: !companyIds.length || chosenCompanyIds.length < companyIds.length,
    }
  }
  for (const criterion of criteria)
    states.push(criterion.kind === 'range' ? rangeState(criterion, form) : listState(criterion, form, scope))
  useUnsavedWork(() => form.beingEdited && states.some((state) => state.isSwitchedOff()))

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
