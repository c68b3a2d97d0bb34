/*
 * Attaches a file to an item of an assessment and takes it out again, keeping the stored form in
 * step with the file. An upload calls `saveIfNew` first, sends the file along with references to
 * its owners, and writes the returned id into the item only afterwards. A removal stores the
 * emptied item before it deletes the file, and puts the old value back when the file turns out to
 * remain. Both change the item in place.
 */
import { clientConfig } from '@/core/config'
import { newRecordId } from '@/core/recordId'
import { remove } from '@/core/records/requests'
import type { DeleteResult, TulanRecord } from '@/core/records/types'
import { largestFile, myupload } from '@/core/uploads/myupload'
import { type EntityReference, inform, page, t } from '@/framework/recordScreen'
import { events } from '@/ui/events'
import { setForGood } from './editing'
import type { TreeElement } from './elements'
import { saveIfNew, storeElement, unlessGone } from './rowActions'
import { actionIdOf, type OpenForm } from './rowReferences'

const editedElementOf = (item: TreeElement) => (item.parent?.kind === 'row' ? item.parent : item)

export const fileSrc = (id: string): string =>
  `${clientConfig.restBaseUrl}/tulan/resource/binary-resource/${encodeURIComponent(id)}`

function ownersOf({ form, host }: OpenForm, item: TreeElement): EntityReference[] {
  const isAbroad = page.user?.isModuleEnabled('GLOBAL') && page.user.languageId?.toUpperCase() !== 'TR'
  const name = isAbroad ? 'Risk Assessment' : 'Risk Değerlendirme'
  // Both a later revision and its original become owners. The set leaves one id when they are the
  // same.
  const formIds = [...new Set([host.formId!, host.originalEntityId ?? host.formId!])]
  const actionId = actionIdOf(editedElementOf(item))
  const actionName = actionId && host.preventivesCache.get(actionId)?.name
  return [
    ...formIds.map((_id) => ({ _id, name, type: 'FILLED_FORM' })),
    ...(form.context.taskRef ? [form.context.taskRef] : []),
    ...(actionId ? [{ _id: actionId, name: actionName, type: 'PREVENTIVE_ACTION' }] : []),
  ]
}

/** Uploads a file as the item's value and saves the form. The item keeps one that could not be sent. */
export async function uploadFile(
  open: OpenForm,
  item: TreeElement,
  file: File,
  // The item names the file by this id, also while the file waits on the device.
  _id = newRecordId(),
): Promise<void> {
  const element = editedElementOf(item)
  item.unsent = undefined
  let id: string | undefined
  try {
    await saveIfNew(open)
    const data = {
      _class: '.BinaryResource',
      _id,
      name: `${item.name ? `${item.name}-` : ''}${file.name.split('.')[0]}`,
      ownerEntityRefs: ownersOf(open, item),
      companyRef: open.form.context.companyRefs?.[0],
    }
    const segments = ['resource', 'binary-resource']
    const result = await myupload<TulanRecord>({ segments, fieldName: 'resource', file, data: { data } })
    if (result.ok) id = result.data._id
  } finally {
    // This also runs when the save or the upload throws, and the error still reaches the caller. A
    // file above `largestFile` is not kept for another try.
    if (!id && file.size <= largestFile) item.unsent = { file, _id }
  }
  if (!id) return
  events.emit('DocumentsChanged')
  setForGood(item, id)
  await storeElement(open, element)
}

/** The rows of earlier revisions name the same file, so a later one only leaves it out. */
const isRevision = ({ formId, originalEntityId = formId }: OpenForm['host']) => originalEntityId !== formId

export async function removeFile(open: OpenForm, item: TreeElement): Promise<void> {
  const { value } = item
  async function store(id: unknown): Promise<void> {
    setForGood(item, id)
    await storeElement(open, editedElementOf(item))
  }
  if (isRevision(open.host)) return store(undefined)

  // Tells the catch below whether the emptied item was already stored when the failure came.
  let isTakenOut = false
  try {
    const result = await remove<DeleteResult | null>(['resource/managed-resource', String(value)], {
      // This save may make a new revision.
      async beforeSending() {
        // The store comes first, so that `isRevision` sees the ids that the save left on the host.
        await store(undefined)
        isTakenOut = true
        return !isRevision(open.host)
      },
    }).catch(unlessGone)
    // No result, no `resolution` or a set `removed` all count as gone, and the item stays empty.
    // Otherwise the user is told and the last line stores the old value again.
    if (!result?.resolution || result.removed) return void events.emit('DocumentsChanged')
    await inform({ message: t('BOOTBOX.ALERTS.UNAUTHORIZED_TO_DELETE') })
  } catch (failure) {
    // In a new revision the item stays empty and the failure is dropped, since the earlier rows
    // still name the file.
    if (isTakenOut && isRevision(open.host)) return
    // The old value returns in memory first. If the emptied item had not been stored, the caller
    // gets the error; if it had, the last line has to store the value again.
    setForGood(item, value)
    if (!isTakenOut) throw failure
  }
  // The file is still there.
  await store(value)
}
