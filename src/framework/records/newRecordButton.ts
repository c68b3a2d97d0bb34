import { everybody } from '@/catalog/conditions'
import { openNewRecord } from '../router/pageRecords'
import { createButton, type HeaderButton } from '../table/headerButtons'
import { recordModuleOf } from './recordModules'

/**
 * The button of a list that opens the form of a new record, with the module's text, state and right.
 *
 * @example
 * const buttons = [newRecordButton(zoneModule)]
 */
export function newRecordButton(module: object, overrides?: Partial<HeaderButton>): HeaderButton {
  const { newTitle, createRight, states } = recordModuleOf(module)
  return createButton({
    label: newTitle ?? '',
    click: () => openNewRecord(states.new!),
    when: () => !!states.new,
    permission: createRight ?? everybody,
    ...overrides,
  })
}
