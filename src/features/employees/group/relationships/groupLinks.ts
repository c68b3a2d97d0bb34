import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { byGroups } from '../../coverage/strategy'
import {
  type CustomEmployeeGroupBasedRequirementStrategy,
  type EmployeeGroup,
  employeeGroupClass,
} from '../employeeGroup'

interface StrategyHolder {
  requirementStrategy?: CustomEmployeeGroupBasedRequirementStrategy
}

/** A record that may apply to groups; a risk keeps its strategy one level down. */
export interface StrategyOwner extends TulanRecord, StrategyHolder {
  type?: string
  riskAffected?: StrategyHolder
  actualType?: string
}

const holderOf = (record: StrategyOwner): StrategyHolder =>
  record.riskAffected?.requirementStrategy ? record.riskAffected : record

export const listsGroup = (record: StrategyOwner, { _id }: EmployeeGroup): boolean =>
  !!holderOf(record).requirementStrategy?.dynamicGroupRefs?.some((group) => group._id === _id)

/** The server leaves an empty list of groups out. */
export function appliesToGroups(record: StrategyOwner): boolean {
  const strategy = holderOf(record).requirementStrategy
  return !!strategy?.dynamicGroupRefs || !!strategy?._class?.endsWith(byGroups)
}

/** A copy of the record that lists the group, or doesn't. */
export function withLink<Kind extends StrategyOwner>(
  record: Kind,
  group: EmployeeGroup,
  isLinked: boolean,
): Kind {
  const copy = copyOf(record)
  const strategy = (holderOf(copy).requirementStrategy ??= { _class: byGroups })
  const others = (strategy.dynamicGroupRefs ?? []).filter(({ _id }) => _id !== group._id)
  strategy.dynamicGroupRefs = isLinked ? [...others, createReference(group, employeeGroupClass)] : others
  return copy
}

/** The records to send for the wanted links, by record id: first those that gain the group, then those that lose it. */
export function changedRecords(
  records: readonly StrategyOwner[],
  wanted: ReadonlyMap<string | undefined, boolean>,
  group: EmployeeGroup,
): StrategyOwner[] {
  const changedTo = (isLinked: boolean) =>
    records
      .filter((record) => wanted.get(record._id) === isLinked && listsGroup(record, group) !== isLinked)
      .map((record) => withLink(record, group, isLinked))
  const removals = changedTo(false).map((record) => ({ ...record, actualType: record._class ?? record.type }))
  return [...changedTo(true), ...removals]
}
