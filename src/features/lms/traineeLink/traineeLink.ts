/*
 * Makes a link with which one employee can take a course, for a limited time. shareWithTrainee
 * leads through it: a form for the choice, createTraineeLink on saving, a dialog that shows the
 * link, and then the invitation. createTraineeLink tells the author about each failure itself and
 * gives undefined, so its callers only check whether there is a link.
 */
import { RestFailure } from '@/core/http/myrest'
import { post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { callTrainees } from '@/features/training-content'
import type { FoundRecord } from '@/framework/fields/picker/nameSearch'
import { inform, openForm, t } from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import { openDialog } from '@/ui/dialogs/dialogs'
import type { LmsCourse } from '../course/lmsItemModel'
import TraineeChoice from './TraineeChoice.vue'
import TraineeLinkDialog from './TraineeLinkDialog.vue'

export type Trainee = Omit<FoundRecord, 'type'> & Partial<EntityReference> & { id?: string; ownerId?: string }

export interface TraineeLink {
  redirectUrl?: string
  /** Its short code. */
  generatedUrl?: string
}

const validDays = 30

/** The same time of day, whatever happens to the clocks until then. */
export function endOfLink(now: number): number {
  // Counts calendar days in local time instead of adding milliseconds, which would shift the hour
  // when the clocks change. A day past the end of the month rolls over: 15 March gives day 45,
  // which is 14 April.
  const end = new Date(now)
  end.setDate(end.getDate() + validDays)
  return end.getTime()
}

/** What the server says about a failure, in any of the forms that it has for this. */
function reasonOf(failure: unknown): string {
  const data = (failure instanceof RestFailure ? failure.data : undefined) as
    | Record<string, unknown>
    | undefined
  // The first name with a non-empty value wins, and it is used only if it is text. The result
  // begins with a space because it is appended to a message.
  const reason = ['message', 'localizedMessage', 'Def', 'msg'].map((name) => data?.[name]).find(Boolean)
  return typeof reason === 'string' ? ` ${reason}` : ''
}

/** Nothing when no link was made, which the author has been told. */
export async function createTraineeLink(
  course: LmsCourse,
  trainee: Trainee | undefined,
): Promise<TraineeLink | undefined> {
  // Shows the message and resolves to undefined, so that each refusal can be returned directly.
  const refuse = async (message: string) => void (await inform({ message }))
  const employeeId = trainee?._id ?? trainee?.id
  if (!employeeId) return refuse(t('LMS_COURSE.TRAINING_LINK.PICK_EMPLOYEE'))
  // Compared only when both owners are known; a trainee without one gets the owner of the course
  // below.
  if (course.ownerId && trainee?.ownerId && course.ownerId !== trainee.ownerId)
    return refuse(t('LMS_COURSE.TRAINING_LINK.OWNER_MISMATCH'))
  const data = {
    _class: '.ExpiringIdToken',
    tokenType: 'EMPLOYEE_TRAINING',
    object: employeeId,
    ownerId: trainee?.ownerId ?? course.ownerId,
    validUntil: endOfLink(clock.now()),
  }
  try {
    const path = ['lms-course', course._id, 'trainee-tokened-share-url'] as const
    // The general error message is switched off because the catch below tells the failure with its
    // reason.
    const link = await post<TraineeLink | null>(path, { data, cacheable: false, showError: false })
    // An answer without an address to open is of no use and counts as a failure.
    if (link?.redirectUrl) return link
    return await refuse(t('LMS_COURSE.TRAINING_LINK.REQUEST_FAILED'))
  } catch (failure) {
    return refuse(t('LMS_COURSE.TRAINING_LINK.REQUEST_FAILED') + reasonOf(failure))
  }
}

/** Makes a link for one employee, and offers to send it. */
export async function shareWithTrainee(course: LmsCourse): Promise<void> {
  // The form's body gets this same object, and the choice is read from it on saving.
  const choice: { trainee?: Trainee } = {}
  let link: TraineeLink | undefined
  await openForm({
    title: t('LMS_COURSE.TRAINING_LINK.MODAL_TITLE'),
    body: TraineeChoice,
    props: { choice, excludedClasses: course._class ? [course._class] : [] },
    saveLabel: t('LMS_COURSE.TRAINING_LINK.CREATE'),
    closeLabel: t('LMS_COURSE.TRAINING_LINK.CANCEL'),
    // Keeps the link for the steps after the form, and reports success only if there is one.
    onSave: async () => !!(link = await createTraineeLink(course, choice.trainee)),
  })
  if (!link || !(await openDialog<boolean>(TraineeLinkDialog, { link }))) return
  // One of the two ids is there, since createTraineeLink gives no link without it.
  const inviteeIds = [(choice.trainee!._id ?? choice.trainee!.id)!]
  await callTrainees({ address: 'lms-course', id: course._id!, inviteeIds })
}
