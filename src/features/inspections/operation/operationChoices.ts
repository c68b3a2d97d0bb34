/*
 * Turns operations into a flat list of choices for a picker and translates between those choices
 * and the references that records store. `choicesOf` builds the list, `referenceOf` gives what to
 * store for a choice, and `chosenOf` finds the choices for stored references by comparing ids.
 * `describeChoice` words a choice, differently in the list and as a chip.
 */
import type { Described } from '@/framework/fields/picker/pickerItems'
import { t } from '@/ui/translate'
import type { Operation, OperationReference, OperationStep } from './operation'

/** A whole operation, or one of its steps. */
export interface OperationChoice {
  /**
   * Identifies the entry in the picker. It differs from the key by which `chosenOf` compares,
   * which uses the step's own id.
   */
  itemId: string
  operation: Operation
  step?: OperationStep
  /** A chip has no heading above it, so it names its operation itself. */
  isChosen?: boolean
}

/**
 * Sorts a copy by name in the given language and puts each operation directly before its steps,
 * which keep their own order. An operation a with two steps gives a, a0 and a1. A missing name
 * sorts as an empty one.
 */
export function choicesOf(operations: readonly Operation[], locale: string): OperationChoice[] {
  const { compare } = new Intl.Collator(locale)
  return operations
    .toSorted((one, other) => compare(one.name ?? '', other.name ?? ''))
    .flatMap((operation) => [
      { itemId: operation._id!, operation },
      ...(operation.steps ?? []).map((step, place) => ({
        itemId: `${operation._id}${place}`,
        operation,
        step,
      })),
    ])
}

/**
 * The step key is left out entirely for a whole operation, not set to undefined.
 */
export const referenceOf = ({ operation, step }: OperationChoice): OperationReference => ({
  operationRef: operation,
  ...(step && { operationStepRef: step }),
})

/**
 * Joins both ids: operation a with step s2 gives `as2`, the whole operation just `a`. Names play
 * no part, so a renamed operation is still found.
 */
const keyOf = ({ operationRef, operationStepRef }: OperationReference) =>
  `${operationRef?._id}${operationStepRef?._id ?? ''}`

/** The choices that the references stand for; those to a deleted operation or step have none. */
export function chosenOf(
  choices: readonly OperationChoice[],
  references: readonly OperationReference[],
  order: 'listed' | 'chosen',
): OperationChoice[] {
  // If a reference occurs twice, the later place wins, as a later `Map` entry replaces the
  // earlier.
  const places = new Map(references.map((reference, place) => [keyOf(reference), place]))
  const placeOf = (choice: OperationChoice) => places.get(keyOf(referenceOf(choice))) ?? -1
  const chosen = choices.filter((choice) => placeOf(choice) >= 0)
  // `filter` has made a new array, so sorting it in place leaves the caller's choices in their
  // order.
  if (order === 'chosen') chosen.sort((one, other) => placeOf(one) - placeOf(other))
  return chosen.map((choice) => ({ ...choice, isChosen: true }))
}

/**
 * Empty and missing parts drop out along with their separator.
 */
const joined = (separator: string, ...parts: (string | undefined)[]) => parts.filter(Boolean).join(separator)

export const titleOf = ({ operationRef: operation, operationStepRef: step }: OperationReference): string =>
  joined(' - ', joined(': ', operation?.uniqueName, operation?.name), step?.name)

/**
 * A chosen entry carries everything in its title, such as `OP-1: Steel - Weld`. In the list the
 * heading and the subtitle name the operation, so the title of a step has only the number and the
 * step. An operation without steps gets no heading.
 */
export function describeChoice({ itemId: key, operation, step, isChosen }: OperationChoice): Described {
  const { uniqueName = '', name, steps } = operation
  if (isChosen) return { key, title: titleOf({ operationRef: operation, operationStepRef: step }) }
  const group = steps?.length ? t('OPERATION.WITH_STEPS', { uniqueName, operationName: name }) : undefined
  if (!step) return { key, group, title: joined(' : ', uniqueName, name) }
  return {
    key,
    group,
    title: joined(' - ', uniqueName, `${t('OPERATION.STEP')}: ${step.name}`),
    subtitle: name,
  }
}
