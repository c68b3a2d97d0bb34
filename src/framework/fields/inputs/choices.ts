import { labelService } from '../../modules/labels'
import { codeText, t } from '@/ui/translate'

export interface Choice<Value = unknown> {
  /** Tells the choices apart. */
  key: unknown
  value: Value
  label: string
}

/** Calls values by their names: the name of labels that a feature has, or a function. */
export type LabelFilter = string | ((value: never) => string)

/** Objects count as the same when they say the same. */
export const keyOf = (value: unknown): unknown =>
  value !== null && typeof value === 'object' ? JSON.stringify(value) : (value ?? undefined)

export function labelOf(value: unknown, filter?: LabelFilter): string {
  if (typeof filter === 'function') return filter(value as never)
  return filter ? labelService.label(filter, value as string) : t(String(value))
}

/** Entries that bring their own name or label, or plain values. */
export type ChoiceItem = { value: unknown; name?: string; label?: string } | string | number | boolean

function choiceOf(item: ChoiceItem, filter?: LabelFilter): Choice {
  if (typeof item !== 'object') return { key: item, value: item, label: labelOf(item, filter) }
  const { value, name, label = name } = item
  return { key: keyOf(value), value, label: label === undefined ? labelOf(value, filter) : t(label) }
}

export const choicesOf = (items: readonly ChoiceItem[] | undefined, filter?: LabelFilter): Choice[] =>
  (items ?? []).map((item) => choiceOf(item, filter))

/** A value that is not among the choices: it is no longer offered, or a code newer than the client. */
export const nameOfOther = (value: unknown, filter?: LabelFilter): string =>
  filter ? labelOf(value, filter) : codeText(String(value))

/** The names of the chosen values. */
export function chosenNames(
  value: unknown,
  items: readonly ChoiceItem[] | undefined,
  filter?: LabelFilter,
): string {
  const choices = choicesOf(items, filter)
  return [value]
    .flat()
    .map((one) => choices.find(({ key }) => key === keyOf(one))?.label ?? nameOfOther(one, filter))
    .join(', ')
}
