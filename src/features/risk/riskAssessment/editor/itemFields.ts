/*
 * Maps the value type of a tree item to two things: the settings of the field that edits it and
 * the text that shows its value. Both work from a table with a fallback, so a type without an
 * entry still gets a textarea from `fieldOf` and its literal value from `shownValue`.
 */
import { dateUnits } from '@/framework/fields/dates/dateUnits'
import { t } from '@/ui/translate'
import { getLiteralValue, type TreeElement } from '../tree/elements'
import type { ValueType } from '../tree/form'

const answers = (yes: string, no: string) => [
  { value: true, label: yes },
  { value: false, label: no },
]
const yesOrNo = answers('FORMS.YES', 'FORMS.NO')

const fieldsByType: Partial<Record<ValueType, object>> = {
  INTEGER: { kind: 'number', step: 1 },
  FLOAT: { kind: 'number' },
  BOOLEAN: { kind: 'buttons', buttonItems: yesOrNo },
  EXISTS: { kind: 'buttons', buttonItems: answers('FORM_TREE.PRESENT', 'FORM_TREE.ABSENT') },
  BOOLEAN_NA: {
    kind: 'buttons',
    buttonItems: [...yesOrNo, { value: 'na', label: 'FORM_TREE.NOT_APPLICABLE' }],
  },
  DATE: { kind: 'dateonly' },
  TIME: { kind: 'timePicker' },
  TIMESTAMP: { kind: 'dateTime' },
}

/** What a hazard can lead to. */
const linkedClasses = ['ncr.NonConformity', 'nearmiss.NearMiss', 'incident.Incident', 'risk.Risk'].map(
  (name) => `com.halvestor.tulan.model.${name}`,
)

/** The kind and settings of the form field for an item. */
export function fieldOf({ valueType = 'TEXT', multipleValues, code }: TreeElement): object {
  // References are handled before the table because their kind depends on the item as well as on
  // its type. The code `stemmer` takes several entities even without `multipleValues`.
  if (valueType === 'ENTITY_REF')
    return {
      kind: multipleValues || code === 'stemmer' ? 'nameLikeEntityMultiple' : 'nameLikeEntity',
      includeClassesToSearchEntityLike: linkedClasses,
    }
  // A missing type counts as TEXT, which has no entry and so ends as the textarea. `cols` is
  // spread over by the entry, so an entry may set its own width.
  return { cols: 6, ...(fieldsByType[valueType] ?? { kind: 'textarea', rows: 2, autoGrow: true }) }
}

export const isFileItem = ({ valueType }: TreeElement): boolean =>
  valueType === 'FILE' || valueType === 'IMAGE'

const units = { DATE: 'day', TIME: 'time', TIMESTAMP: 'minute' } as const

export function shownValue(item: TreeElement): string {
  // A file item without a value goes on to the literal value below.
  if (isFileItem(item) && item.value) return t('FORM_TREE.ATTACHED')
  // The cast lets types outside the table be looked up; they give undefined. The test is for a
  // number and not for a truthy value, so a timestamp of 0 is still shown as a date.
  const unit = units[item.valueType as keyof typeof units]
  return unit && typeof item.value === 'number' ? dateUnits[unit].show(item.value) : getLiteralValue(item)
}
