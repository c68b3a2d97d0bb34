import dayjs from 'dayjs'
import { markRaw, reactive } from 'vue'
import { dayHere } from '@/core/days'
import { newRecordId } from '@/core/recordId'
import { mergeRecord } from '@/core/records/mergeRecord'
import { createReference } from '@/core/records/references'
import type { TulanRecord } from '@/core/records/types'
import { checkNumber, checkText } from '@/framework/fields/kinds/texts'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { baseOf } from '@/framework/records/lifeCycle/keptEdit'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'
import {
  type ChecklistSpec,
  type ChecklistSpecItem,
  type ChecklistSpecSection,
  choiceType,
  type ChoiceWithValue,
} from '../checklistSpec/checklistSpec'
import { type Inspection, type InspectionChecklistItem, inspectionItemClass, type Scores } from './inspection'

/** A question on the screen, with its answer and what is attached to that. */
export interface Answer {
  question: ChecklistSpecItem
  item: InspectionChecklistItem
  /** The item as the server has it; missing until it has. */
  stored?: InspectionChecklistItem
  /** What was sent of it without an answer. */
  sent?: InspectionChecklistItem[]
  finding?: TulanRecord
  actions: TulanRecord[]
  photoIds: string[]
  /** Its row has been near the screen, or was asked for. */
  wasReached?: boolean
}

export interface InspectionSection {
  sectionName: string
  sectionDescription?: string
  answers: Answer[]
}

/** What keeps a question from being done. */
export type Lack = 'ANSWER' | 'COMMENT' | 'PHOTO' | 'FINDING' | 'TYPE' | 'LIMITS'

/** A question of another type may still carry the choices that it once had. */
export const choicesOf = ({ fieldDataType }: ChecklistSpecItem): ChoiceWithValue[] =>
  (fieldDataType?._class === choiceType && fieldDataType.choicesWithValues) || []

export const valueOf = ({ item }: Answer) => item.fieldValue?.value ?? ''
export const isAnswered = (answer: Answer): boolean => valueOf(answer) !== ''
export const chosen = (answer: Answer): ChoiceWithValue | undefined =>
  choicesOf(answer.question).find(({ choiceName }) => choiceName === valueOf(answer))

const weightOf = ({ itemWeight = 0 }: ChecklistSpecItem) => (itemWeight > 0 ? itemWeight : 1)

/** A value that is none of the choices keeps the score that it has. */
function rescore(answer: Answer): void {
  const choice = chosen(answer)
  if (!choice) return
  const score = choice.excludeFromScoring ? undefined : (choice.score ?? undefined)
  const weight = weightOf(answer.question)
  Object.assign(answer.item, {
    excludeFromScoring: choice.excludeFromScoring,
    score,
    weight: score === undefined ? undefined : weight,
    weightedScore: score === undefined ? undefined : score * weight,
  })
}

export function setValue(answer: Answer, value?: string | number | null): void {
  answer.item.fieldValue = { ...answer.item.fieldValue, value }
  rescore(answer)
}

/** Older templates may have an upper limit below the lower one: no answer could meet both. */
const upperLimit = (upper?: number | null, lower?: number | null) =>
  (upper ?? -Infinity) < (lower ?? -Infinity) ? undefined : (upper ?? undefined)

/** What is wrong with a number or a text that is outside the question's limits. */
export function limitProblem(answer: Answer): string | undefined {
  const { _class, minValue, maxValue, minLength, maxLength } = answer.question.fieldDataType ?? {}
  if (!isAnswered(answer)) return undefined
  const value = valueOf(answer)
  if (_class === '.NumberFieldDataType')
    return checkNumber(Number(value), { min: minValue ?? undefined, max: upperLimit(maxValue, minValue) })
  return _class === '.TextFieldDataType'
    ? checkText(String(value), {
        minLength: minLength ?? undefined,
        maxlength: upperLimit(maxLength || undefined, minLength),
      })
    : undefined
}

export function lacksOf(answer: Answer): Lack[] {
  if (!answer.question.fieldDataType?._class) return ['TYPE']
  if (!isAnswered(answer)) return ['ANSWER']
  const choice = chosen(answer)
  const lacks: (Lack | false | undefined)[] = [
    !!limitProblem(answer) && 'LIMITS',
    choice?.requiresComment && !answer.item.comment?.trim() && 'COMMENT',
    choice?.requiresPhoto && !answer.photoIds.length && 'PHOTO',
    choice?.requiresFinding && !answer.finding && 'FINDING',
  ]
  return lacks.filter((lack) => !!lack)
}

/** What the server is sent. A question that is not answered yet counts as valid there. */
export const itemToSend = (answer: Answer): InspectionChecklistItem => ({
  ...copyOf({ ...answer.item }),
  isValid: lacksOf(answer).every((lack) => lack === 'ANSWER'),
})

export interface Typed {
  value: string | number
  comment: string
}
export const typedIn = (item?: InspectionChecklistItem): Typed => ({
  value: item?.fieldValue?.value ?? '',
  comment: item?.comment ?? '',
})
const derivedIn = (item: InspectionChecklistItem) => [
  item.weightedScore,
  !!item.excludeFromScoring,
  item.isValid ?? true,
]
const differ = (one: unknown, other: unknown) => JSON.stringify(one) !== JSON.stringify(other)

/** The user has entered something that the server doesn't have. */
export const isChanged = ({ item, stored }: Answer): boolean => differ(typedIn(item), typedIn(stored))

export const needsStoring = (answer: Answer): boolean =>
  !answer.stored || isChanged(answer) || differ(derivedIn(itemToSend(answer)), derivedIn(answer.stored))

/** The server has another answer by now: somebody else works on the same checklist. What was entered here stays. */
export function takeOver(answer: Answer, now: InspectionChecklistItem): void {
  const entered = copyOf({ ...answer.item })
  const stored = answer.stored ?? { ...entered, fieldValue: undefined, comment: undefined }
  const before = baseOf(now, { before: stored, sent: answer.sent })
  Object.assign(answer.item, copyOf(mergeRecord(before, entered, now).record), { _id: now._id })
  Object.assign(answer, { stored: now, sent: undefined })
  rescore(answer)
}

/** Takes back what was entered since the answer was stored. */
export function revert(answer: Answer): void {
  const { fieldValue, comment, score, weight, weightedScore, excludeFromScoring } = answer.stored ?? {}
  Object.assign(
    answer.item,
    copyOf({ fieldValue, comment, score, weight, weightedScore, excludeFromScoring }),
  )
}

const scaffoldNewChecklistItem = (
  question: ChecklistSpecItem,
  inspection: Inspection,
): InspectionChecklistItem => ({
  _id: newRecordId(),
  _class: inspectionItemClass,
  specItemRef: question,
  uniqueName: question.uniqueName,
  inspectionRef: createReference(inspection),
  companyRef: inspection.companyRef,
  ownerId: inspection.ownerId,
  tags: inspection.tags,
})

const numberIn = (name: string) => (/^(0|[1-9]\d*)$/.test(name) ? Number(name) : Number.MAX_SAFE_INTEGER)

/** The template's sections with an answer for each question. Sections of one name are one, and numbers lead. */
export function arrange(
  spec: ChecklistSpec,
  questions: readonly ChecklistSpecItem[],
  inspection: Inspection,
  storedItems: readonly InspectionChecklistItem[] = [],
): InspectionSection[] {
  const questionsById = new Map(questions.map((question) => [question._id, question]))
  const storedByQuestion = new Map(storedItems.map((item) => [item.specItemRef?._id, item]))
  const sectionsByQuestion = new Map<string, ChecklistSpecSection>(
    (spec.sections ?? []).flatMap((section) =>
      (section.itemRefs ?? []).map((ref) => [ref?._id, section] as const),
    ),
  )

  const byName = new Map<string, InspectionSection>()
  for (const [id, { sectionName = '', sectionDescription }] of sectionsByQuestion) {
    const question = questionsById.get(id)
    if (!question) continue
    const stored = storedByQuestion.get(id)
    const item = stored ? copyOf(stored) : scaffoldNewChecklistItem(markRaw(question), inspection)
    const answer: Answer = reactive({ question: markRaw(question), item, stored, actions: [], photoIds: [] })
    rescore(answer)
    const answers = byName.get(sectionName)?.answers ?? []
    answers.push(answer)
    byName.set(sectionName, { sectionName, sectionDescription, answers })
  }

  const sections = [...byName.values()].toSorted((a, b) => numberIn(a.sectionName) - numberIn(b.sectionName))
  for (const [position, { answers }] of sections.entries())
    for (const [index, { item }] of answers.entries()) item.displayIndex = `${position + 1}.${index + 1}`
  return sections
}

const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one, 0)

/** Open questions count in the maximum, excluded answers nowhere. */
export function calculateScore(answers: readonly Answer[]): Scores {
  const counted = answers.filter(({ item }) => !item.excludeFromScoring)
  const score = sum(
    counted.map(
      ({ item, question }) => item.weightedScore ?? (item.score ?? 0) * (item.weight || weightOf(question)),
    ),
  )
  const maxScore = sum(
    counted.map(
      ({ question }) => Math.max(0, ...choicesOf(question).map((one) => one.score ?? 0)) * weightOf(question),
    ),
  )
  return { score, maxScore, percentageScore: maxScore ? Math.round((score * 100) / maxScore) : 0 }
}

const comparable = (name: string) => name.replaceAll('_', '').toLowerCase()

/** The type of a reference is a class, its alias (".Zone") or a code ("ZONE"). */
export function mayInspect(
  { restrictToClasses }: ChecklistSpec,
  { inspectedEntityRef }: Inspection,
): boolean {
  if (!inspectedEntityRef || !restrictToClasses?.length) return true
  const type = inspectedEntityRef.type || inspectedEntityRef._class
  return !!type && restrictToClasses.some((allowed) => comparable(allowed).includes(comparable(type)))
}

export const longestName = 400

/** All that the server needs before something can be attached; the questions may still be open. */
export const isStorable = ({ specRef, name, creationDate }: Inspection): boolean =>
  !!specRef && (name?.length ?? 0) <= longestName && !(creationDate && dayHere(creationDate) > clock.now())

/** The name follows the date until the user gives it another. */
export function nameFor({ name, creationDate }: Inspection): string {
  const ending = t('INSPECTION.DATED')
  if (name && !name.endsWith(ending)) return name
  return `${dayjs(dayHere(creationDate || clock.now())).format('DD-MM-YYYY')} ${ending}`
}
