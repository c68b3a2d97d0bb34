import { computed, type Ref, shallowRef, toRef, watch } from 'vue'
import { knownUser } from '@/core/page'
import { useRead } from '@/core/read/useRead'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { type EmployeeGroup, employeeGroupClass } from './employeeGroup'
import { employeeGroups } from './employeeGroups'
import { choiceOf, type GroupChoice, isTemplate, readChoices, readChoicesOfCompanies } from './groupChoices'

export interface GroupSettings {
  /** The record that applies to the groups; its tenant's groups are made of templates. */
  entity?: { ownerId?: string } | null
  companies?: readonly TulanRecord[] | null
  /** Only groups that concern the companies, and no templates. */
  onlyCompanies?: boolean
  /** One group at a time; the value is a list all the same. */
  singleSelect?: boolean
}

/** Also the whole record of a group, which older records keep. */
const toReference = (group: Partial<EntityReference>) => createReference(group, employeeGroupClass)

/** What can be chosen and what is; the value holds real groups only. */
export function useGroupSelect(
  value: Ref<EntityReference[] | null | undefined>,
  settings: Readonly<GroupSettings>,
) {
  const ownerId = async () => settings.entity?.ownerId ?? (await knownUser()).ownerIds?.[0]
  const read = useRead(async () =>
    settings.onlyCompanies ? readChoicesOfCompanies(settings.companies ?? []) : readChoices(await ownerId()),
  )
  /** Missing until everything that is offered has arrived. */
  const choices = toRef(read, 'data')

  const groups = shallowRef<EntityReference[]>([])
  watch(
    () => [...(value.value ?? [])],
    (given) => (groups.value = given.map(toReference)),
    { immediate: true, flush: 'sync' },
  )
  function write(changed: EntityReference[]): void {
    // Two answers may come before the host has passed the first change back.
    groups.value = changed
    value.value = changed
  }

  /** Templates of which the server is making groups. */
  const pending = shallowRef<GroupChoice[]>([])
  const making = new WeakMap<GroupChoice, Promise<boolean>>()

  function add(group: EmployeeGroup): void {
    const others = groups.value.filter(({ _id }) => _id !== group._id)
    write([...(settings.singleSelect ? [] : others), toReference(group)])
  }

  /** False when there is no group in the end, though the user still wants it. */
  async function addFromTemplate(template: GroupChoice): Promise<boolean> {
    pending.value = [...(settings.singleSelect ? [] : pending.value), template]
    const group = await employeeGroups.fromTemplate(template, await ownerId()).catch(() => undefined)
    if (!pending.value.includes(template)) return true
    pending.value = pending.value.filter((other) => other !== template)
    // Without a connection the answer is but the template again.
    if (!group?.fromTemplateRef) return false
    // The group may have been there already.
    choices.value = choices.value
      ?.filter(({ _id }) => _id !== group._id)
      .map((choice) => (choice === template ? choiceOf(group) : choice))
    add(group)
    return true
  }

  return {
    read,
    choices,
    pending,
    ownerId,
    add,
    chosen: computed(() => [
      ...(settings.singleSelect && pending.value.length ? [] : groups.value),
      ...pending.value,
    ]),

    choose(choice: GroupChoice): void {
      if (isTemplate(choice)) return void making.set(choice, addFromTemplate(choice))
      // The group and its template are the same people.
      const templateId = choice.fromTemplateRef?._id
      if (templateId) choices.value = choices.value?.filter(({ _id }) => _id !== templateId)
      add(choice)
    },
    /** Waits for the groups that are being made; false when one of them can't be had. */
    async allMade(): Promise<boolean> {
      return (await Promise.all(pending.value.map((template) => making.get(template)))).every(Boolean)
    },
    remove(id: string): void {
      pending.value = pending.value.filter(({ _id }) => _id !== id)
      if (groups.value.some(({ _id }) => _id === id)) write(groups.value.filter(({ _id }) => _id !== id))
    },
  }
}
