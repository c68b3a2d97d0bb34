import { RestFailure } from '@/core/http/myrest'
import { get } from '@/core/records/requests'
import {
  confirm,
  type EntityReference,
  entityService,
  inform,
  openStoredRecordDialog,
  t,
} from '@/framework/recordScreen'
import { type Preventive, preventiveClass } from '../../preventive/preventive'
import { completePreventive, planPreventive } from '../../preventive/preventiveService'
import { checkEditing, endEditing, isChanged, setForGood } from './editing'
import {
  arrayToString,
  getChildByCode,
  hasValue,
  labelOf,
  linesOf,
  rowsOf,
  type TreeElement,
} from './elements'
import type { FilledForm } from './form'
import { decorate } from './formHolder'
import {
  actionFromRow,
  actionIdOf,
  answersOthers,
  type OpenForm,
  originsOf,
  wordingOf,
} from './rowReferences'

/** What was deleted elsewhere must not hold up its row. */
export function unlessGone(failure: unknown): undefined {
  if (!(failure instanceof RestFailure && failure.status === 404)) throw failure
}

/** Other records can refer to a form only once it has an id. */
export async function saveIfNew({ host }: OpenForm): Promise<void> {
  if (!host.formId) await host.save()
}

const referencesIn = (value: unknown) => (Array.isArray(value) ? (value as EntityReference[]) : [])

const linkItemOf = (element: TreeElement) =>
  element.code === 'stemmer' ? element : getChildByCode(element, 'stemmer')

/** The linked records, which know a row by its first field, have to hear of what was changed. */
export function changesLinks(element: TreeElement): boolean {
  const item = linkItemOf(element)
  return !!item && (isChanged(item) || (hasValue(item.value) && isChanged(item.parent!.children[0]!)))
}

/** Tells the records of a row's `stemmer` item that they stem from it, and those taken out that they don't. */
export async function linkRecords(open: OpenForm, element: TreeElement): Promise<void> {
  const item = linkItemOf(element)
  const linked = referencesIn(item?.value)
  const dropped = referencesIn(item?.kept?.value).filter(
    ({ _id }) => !linked.some((other) => other._id === _id),
  )
  if (!linked.length && !dropped.length) return
  await saveIfNew(open)
  const row = item!.parent!
  const origins = originsOf(open, row, { form: open.host.name, row: arrayToString(row.children[0]?.value) })
  for (const record of dropped) await entityService.removeStemmingEntity(origins, record)
  for (const record of linked) await entityService.addStemmingEntity(origins, record)
}

/** Saves the form with what is typed in the element, which is then what Cancel goes back to. */
export async function storeElement(open: OpenForm, element: TreeElement): Promise<void> {
  await linkRecords(open, element)
  await open.host.save(element)
}

/** True when the element has left editing. Rejects when the save fails, with everything still as typed. */
export async function submitEditing(open: OpenForm, element: TreeElement): Promise<boolean> {
  const { editing } = element
  let isFit = checkEditing(element)
  if (element.kind === 'header') {
    if (isFit && element.children.length && isChanged(element)) open.form.hasUnsavedChanges = true
  } else if (isFit || element.kind === 'row') {
    // An unfinished row is stored too, so that nothing typed is lost.
    await storeElement(open, element)
    // It may have been left meanwhile, and even opened anew.
    if (element.editing !== editing) return true
    // Somebody may have typed on.
    isFit = !isChanged(element) && checkEditing(element)
  }
  if (isFit) endEditing(element)
  return isFit
}

/** Sets a mark that counts only once it is stored. */
async function mark(element: TreeElement, flag: 'disabled' | 'completed', on: boolean, save: () => unknown) {
  const before = element[flag]
  element[flag] = on
  try {
    await save()
  } catch (failure) {
    element[flag] = before
    throw failure
  }
}

/** None when the row has no action, or the action has been deleted. */
async function readAction(row: TreeElement): Promise<Preventive | undefined> {
  const id = actionIdOf(row)
  if (!id) return undefined
  const [listed] = await entityService.queryList<Preventive>('preventive', {
    ids: [id],
    includeTemporaries: true,
    includeArchiveds: true,
  })
  return listed
}

function subjectOf(element: TreeElement): string | undefined {
  const name = element.kind === 'row' ? wordingOf(element)[0] : labelOf(element)
  const total = element.kind === 'header' ? linesOf(element).length : 0
  return name && t(total ? 'FORM_TREE.NAMED_WITH_ROWS' : 'FORM_TREE.NAMED', { name, total })
}

/** Asks first. A row's action goes with it unless other records need it. */
export async function removeElement(open: OpenForm, element: TreeElement): Promise<boolean> {
  const action = element.kind === 'row' ? await readAction(element) : undefined
  const isShared = !!action && answersOthers(open, element, action)
  const aboutAction =
    action && t(isShared ? 'FORM_TREE.ACTION_STAYS' : 'FORM_TREE.ACTION_GOES', { name: action.name })
  const isWanted = await confirm({
    title: t('RISK_ASSESSMENT.REMOVE_ELEMENT.TITLE'),
    message: [subjectOf(element), t('RISK_ASSESSMENT.REMOVE_ELEMENT.DESCRIPTION'), aboutAction]
      .filter(Boolean)
      .join('\n'),
    confirmLabel: t('ACTIONS.DELETE'),
    confirmStyle: 'success',
    cancelLabel: t('ACTIONS.CANCEL'),
    cancelStyle: 'danger',
    destructive: true,
  })
  if (!isWanted) return false
  if (action && !isShared) {
    const options = { bypassApproval: true, confirmation: '' }
    const result = await entityService.deleteById('preventive', action._id, options)
    if (!result) return false
    if (result.removed) setForGood(getChildByCode(element, 'preventive')!, undefined)
    else await inform({ message: t('FORM_TREE.ACTION_NOT_DELETED', { name: action.name }) })
  }
  element.isLeaving = true
  await mark(element, 'disabled', true, () => open.host.save()).finally(() => (element.isLeaving = false))
  return true
}

export const restoreElement = (open: OpenForm, element: TreeElement): Promise<void> =>
  mark(element, 'disabled', false, () => open.host.save())

export const reopenRow = (open: OpenForm, row: TreeElement): Promise<void> =>
  mark(row, 'completed', false, () => storeElement(open, row))

/** Rejects, with the row still open, when its action can't be completed. */
export async function completeElementAndPreventiveIfAny(open: OpenForm, row: TreeElement): Promise<void> {
  const id = actionIdOf(row)
  if (id) await completePreventive(id).catch(unlessGone)
  await mark(row, 'completed', true, () => submitEditing(open, row))
}

/** Completing an action may complete its row on the server, which the next save would undo. */
async function takeOverCompletion({ form, host }: OpenForm, row: TreeElement): Promise<void> {
  const filledForm = await get<FilledForm>(['form', host.formId], { cacheable: false })
  const stored = rowsOf(decorate(form.template, { filledForm }).templateArranged)
  row.completed ||= stored.find(({ code }) => code === row.code)?.completed
}

/** Opens the row's corrective action, or a new one made from the row, and stores the link to it. */
export async function preventiveShow(open: OpenForm, row: TreeElement, isLeft: () => boolean): Promise<void> {
  const item = getChildByCode(row, 'preventive')!
  await saveIfNew(open)
  let action = await readAction(row)
  if (action) {
    const onDeleted = () => (action = undefined)
    const options = { beingEdited: true, onDeleted, isLeft }
    const saved = await openStoredRecordDialog(preventiveClass, action._id!, options)
    if (action && !saved) return
    if (action && !row.completed) await takeOverCompletion(open, row)
  } else {
    const { method } = open.form.context
    action = await planPreventive(actionFromRow(open, row), { method }, isLeft)
    if (!action) return
  }
  setForGood(item, action?._id)
  await storeElement(open, row)
}
