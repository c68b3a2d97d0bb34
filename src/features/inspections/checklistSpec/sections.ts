/*
 * Edits the sections of a checklist template in place and judges whether its questions are
 * complete. Moving and removing touch the references in itemRefs, not the questions themselves.
 * For a save, tidy drops empty sections, takes out references to unanswerable questions and copies
 * the current names into the rest; isUnfinished passes over those same unanswerable questions.
 */
import type { EntityReference } from '@/core/records/types'
import {
  type ChecklistSpec,
  type ChecklistSpecItem,
  type ChecklistSpecSection,
  choiceType,
  type ChoiceWithValue,
} from './checklistSpec'

export type Step = -1 | 1
export const longestChoiceName = 20
export const highestWeight = 1000

/**
 * The inner splice runs first, so the target index counts in the shortened array: moving A in [A,
 * B, C] by 1 leaves [B, C] and inserts at 1, giving [B, A, C]. Past either end nothing moves.
 */
export function moveSection(sections: ChecklistSpecSection[], index: number, step: Step): void {
  if (sections[index + step]) sections.splice(index + step, 0, ...sections.splice(index, 1))
}

/** At either end of its section a question goes on into the neighbouring one. */
export function moveItem(sections: ChecklistSpecSection[], id: string, step: Step): void {
  const isIt = ({ _id }: EntityReference) => _id === id
  const home = sections.findIndex(({ itemRefs }) => itemRefs?.some(isIt))
  // The id must stand in one of the sections, or there is no home to read from.
  const refs = sections[home]!.itemRefs!
  const index = refs.findIndex(isIt)
  const neighbour = sections[home + step]
  if (refs[index + step]) refs.splice(index + step, 0, ...refs.splice(index, 1))
  else if (neighbour) {
    const [moved] = refs.splice(index, 1) as [EntityReference]
    const others = neighbour.itemRefs ?? []
    // Going up it becomes the last of the previous section, going down the first of the next, so
    // it skips no question on the way.
    neighbour.itemRefs = step < 0 ? [...others, moved] : [moved, ...others]
  }
}

export function removeItems(sections: ChecklistSpecSection[], goes: (id: string) => boolean): void {
  for (const section of sections) section.itemRefs = section.itemRefs?.filter(({ _id }) => !goes(_id)) ?? []
}

/** Nobody could answer it, so a save leaves it out. */
export const isUnanswerable = ({ name, fieldDataType: type }: ChecklistSpecItem): boolean =>
  !name || !type || (type._class === choiceType && !type.choicesWithValues?.length)

/** Tidies a template for its save. References to questions that could not be read stay as they are. */
export function tidy(spec: ChecklistSpec, questions: ReadonlyMap<string, ChecklistSpecItem>): void {
  spec.sections = spec.sections?.filter(({ itemRefs }) => itemRefs?.length) ?? []
  removeItems(spec.sections, (id) => questions.has(id) && isUnanswerable(questions.get(id)!))
  for (const reference of spec.sections.flatMap(({ itemRefs = [] }) => itemRefs))
    reference.name = questions.get(reference._id)?.name ?? reference.name
}

const isOutside = (value: number | undefined, min = -Infinity, max = Infinity) =>
  typeof value !== 'number' || value < min || value > max

export const lacksScore = ({ score, excludeFromScoring }: ChoiceWithValue): boolean =>
  !excludeFromScoring && isOutside(score, 0)

/** Whether the editor of a question would refuse one of its fields, if it were open. */
export function isUnfinished(
  question: ChecklistSpecItem,
  { isScored, isExtended }: { isScored: boolean; isExtended: boolean },
): boolean {
  if (isUnanswerable(question)) return false
  const { _class, minValue, maxValue, minLength, maxLength, standardListId, choicesWithValues } =
    question.fieldDataType!
  // A missing maxValue counts as unlimited, a missing minValue as unfinished.
  if (_class === '.NumberFieldDataType')
    return isOutside(minValue) || isOutside(maxValue ?? Infinity, minValue)
  // A maxLength of 0 is compared with 0 instead of minLength, so 5 and 0 pass while 5 and 3 do
  // not.
  if (_class === '.TextFieldDataType')
    return isOutside(minLength, 0) || isOutside(maxLength, maxLength ? minLength : 0)
  if (_class !== choiceType) return !_class
  if (isScored && isOutside(question.itemWeight ?? 1, 0, highestWeight)) return true
  const isFaulty = (choice: ChoiceWithValue) =>
    isOutside(choice.choiceName?.length, 1, longestChoiceName) || (isScored && lacksScore(choice))
  // choicesWithValues is filled here, because a choice question without choices has returned at
  // the top.
  return isExtended && !standardListId && choicesWithValues!.some(isFaulty)
}
