/*
 * Turns the stored data of one enrollment into rows for display. The course is first made into a
 * map from item id to item and step number, which the progress and audit rows then use to add
 * number, type, name and description to their own fields. Quiz rows are derived from finished
 * progress rows, so they keep that order and those fields. Nothing here changes its input: rows
 * are new objects and sorting returns a new array.
 */
import type { EntityReference } from '@/core/records/types'
import { lmsCourseItemDisplayName, lmsCourseItemTypeLabel } from '../course/itemTexts'
import {
  lmsItemClassOf,
  type LmsAuditEvent,
  type LmsCourse,
  type LmsCourseItem,
  type LmsEnrollment,
  type LmsItemProgress,
} from '../course/lmsItemModel'
import { getFlattenedItems } from '../playback/frames'

/** What an administrator sees of one trainee's run through a course. */

type Maybe<Value> = Value | null | undefined

interface PlayedItem {
  item: LmsCourseItem
  /** Its place in the course, counted from 1. */
  order: number
}
export type PlayedItems = ReadonlyMap<string, PlayedItem>

const trimmed = (text: unknown) => String(text ?? '').trim()
/**
 * A blank _id counts as missing, and the result is an empty string if neither id is there.
 */
const idOf = (reference: Maybe<{ _id?: string; id?: string }>) =>
  trimmed(reference?._id) || trimmed(reference?.id)

/** By item id, in the server's numbering where it has one. */
export function playedItemsOf(course: Maybe<LmsCourse>): PlayedItems {
  const { flattenedCourseItems: numbered } = course ?? {}
  // An empty list from the server is treated like a missing one, and the order is then worked out
  // from the sections.
  const items = numbered?.length ? numbered : getFlattenedItems(course)
  return new Map(
    items.flatMap((item, index) => {
      const id = idOf(item)
      // Entries without an id are left out, but the index still counts them, so later steps keep
      // their numbers. If an id occurs twice, the last occurrence wins.
      return item && id ? [[id, { item, order: index + 1 }] as const] : []
    }),
  )
}

export interface StepFields {
  /** Missing for an item that the course no longer has. */
  stepPlaybackOrder?: number
  stepTypeLabel: string
  stepDisplayName: string
  stepDescription: string
}

function stepFieldsOf(itemRef: Maybe<EntityReference>, played: PlayedItems): StepFields {
  // A reference without an id looks up the empty string, which is never a key, and so ends up like
  // an item the course no longer has.
  const { item, order } = played.get(idOf(itemRef)) ?? {}
  // The course's own item takes precedence; the reference stands in for its class and name once
  // the item is gone.
  const itemClass = lmsItemClassOf(item ?? itemRef)
  return {
    stepPlaybackOrder: order,
    stepTypeLabel:
      lmsCourseItemTypeLabel(item ?? { _class: itemClass }).trim() || (itemClass?.split('.').at(-1) ?? ''),
    stepDisplayName: item ? lmsCourseItemDisplayName(item).trim() : trimmed(itemRef?.name),
    stepDescription: trimmed(item?.description) || trimmed(item?.traineeDirections),
  }
}

export type ProgressRow = LmsItemProgress & StepFields

/** In the order of the course; what it no longer has comes last. */
export function progressRows(progresses: readonly LmsItemProgress[], played: PlayedItems): ProgressRow[] {
  // A missing number becomes Infinity and sorts last. Equal places are compared by id first,
  // because Infinity minus Infinity is NaN and would give no order.
  const placeOf = ({ stepPlaybackOrder = Infinity }: StepFields) => stepPlaybackOrder
  return progresses
    .map((progress) => ({ ...progress, ...stepFieldsOf(progress.itemRef, played) }))
    .toSorted((one, other) =>
      placeOf(one) === placeOf(other)
        ? trimmed(one.itemRef?._id).localeCompare(trimmed(other.itemRef?._id))
        : placeOf(one) - placeOf(other),
    )
}

export type AuditRow = LmsAuditEvent & StepFields & { auditPdfDisplayPageOneBased?: number }

/**
 * The page in the key counts from 0, so one is added for display: LMS_PDF_FILE_PAGE=0 gives page
 * 1.
 */
const pdfPage = /^LMS_PDF_FILE_PAGE=(\d+)/

/** The newest first. */
export function auditRows(events: readonly LmsAuditEvent[], played: PlayedItems): AuditRow[] {
  return events
    .map((event) => {
      // A key that is missing or does not match leaves the page undefined, and the event is still
      // listed.
      const [, page] = pdfPage.exec(event.eventKey ?? '') ?? []
      return {
        ...event,
        ...stepFieldsOf(event.itemRef, played),
        auditPdfDisplayPageOneBased: page === undefined ? undefined : Number(page) + 1,
      }
    })
    .toSorted((one, other) => Number(other.creationDate ?? 0) - Number(one.creationDate ?? 0))
}

export type QuizRow = ProgressRow & { quizId: string; quizLabel: string }

export const quizRows = (rows: readonly ProgressRow[]): QuizRow[] =>
  rows.flatMap((row) => {
    const quiz = row.performedQuizRef
    const quizId = idOf(quiz)
    // The label falls back from the name to the unique name and then to the id, so it is never
    // empty in a row that is kept.
    const quizLabel = trimmed(quiz?.name) || trimmed(quiz?.uniqueName) || quizId
    return quizId ? [{ ...row, quizId, quizLabel }] : []
  })

/** "3 / 12"; empty while neither number is known. */
export function completedItemsText({ completedItemCount, totalItemCount }: LmsEnrollment): string {
  // A count of 0 is a known number: 0 of 5 reads "0 / 5", while a single missing number becomes a
  // dash.
  if (completedItemCount == null && totalItemCount == null) return ''
  return `${completedItemCount ?? '—'} / ${totalItemCount ?? '—'}`
}
