import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { latest } from '@/core/latest'
import { fillIn } from '@/core/records/fillIn'
import { isSameContent, mergeRecord } from '@/core/records/mergeRecord'
import { put } from '@/core/records/requests'
import { entityService, myalert, page, t, useNavigation } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
import { confirmSavingInRevision, readLatest } from '@/framework/records/lifeCycle/laterRevision'
import { demandMerged } from '@/framework/records/lifeCycle/newest'
import { isQueuedAnswer } from '@/framework/records/lifeCycle/saving'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { clock } from '@/ui/clock'
import { usePreventivesOf } from '../../preventive/preventiveService'
import { loadFormTemplate } from '../formTemplates'
import type { FilledForm, FormTemplate } from '../tree/form'
import { decorate, type FormHolder, storedFields } from '../tree/formHolder'
import { renewTree } from '../tree/renewTree'
import { fieldsOf, type FormPlace, newFilledForm, successorOf, withFields } from './formRecord'
import { type OpenedForm, readRevisions } from './openForm'
import { confirmChangeWithoutRevision, confirmNewRevision } from './revisionQuestions'

export interface FilledFormOptions {
  opened: OpenedForm
  place: FormPlace
  /** A loaded form is saved in place without a question. */
  isRevisionHandled?: boolean
  readOnly?: boolean
  /** False keeps the form from being sent. */
  checkFields(): Promise<boolean>
  /** The code of the open row, where work goes on in a new revision. */
  rowInHand(): string | undefined
  onSaved(saved: FilledForm): void
}

/** The life of one open form: its fields and tree, saving in place or as a revision, restoring and deleting. */
export function useFilledForm(options: FilledFormOptions) {
  const { opened, place } = options
  const { loaded } = opened
  const fields = reactive(fieldsOf(loaded, place))
  /** As the server has it; none before the first save. */
  const stored = shallowRef(loaded)
  const form = shallowRef<FormHolder>()
  const revisions = shallowRef(opened.revisions)
  const ownerId = loaded?.ownerId ?? place.company?.ownerId
  let isRevisionHandled = !loaded || !!options.isRevisionHandled

  const storedText = ref(JSON.stringify(fields))
  const nameAfter = (template?: FormTemplate) => template && `${template.name ?? ''}-`

  function showTemplate(template: FormTemplate): void {
    fillIn(fields, { name: nameAfter(template) }, { name: nameAfter(form.value?.template) })
    form.value = decorate(template, {
      filledForm: loaded,
      task: place.task,
      company: loaded ? fields.companyRefs[0] : place.company,
      supervisingUserRef: page.user?.createRef(),
      editable: !options.readOnly,
    })
    storedText.value = JSON.stringify(fields)
  }
  if (opened.template) showTemplate(opened.template)

  const loadNewest = latest(loadFormTemplate)
  async function prepareTemplate(id: string): Promise<void> {
    const template = await loadNewest(id)
    if (template && !stored.value) showTemplate(template)
  }

  // Actions and files that are made from rows belong to the first of them.
  watch([form, () => fields.companyRefs], ([holder, companyRefs]) => {
    if (holder && companyRefs.length && !place.task) holder.context.companyRefs = companyRefs
  })

  const preventives = usePreventivesOf(() => page.user?.hasPermission('PREVENTIVE_LIST') && stored.value?._id)
  const preventivesCache = computed(() => new Map(preventives.data?.map((one) => [one._id!, one])))

  const hasFailed = ref(false)
  const isUnsaved = computed(
    () => hasFailed.value || JSON.stringify(fields) !== storedText.value || !!form.value?.hasUnsavedChanges,
  )
  useUnsavedWork(() => isUnsaved.value, { isSaving: () => running.value > 0 })

  function getFilledForm(record = loaded && stored.value): FilledForm {
    const holder = form.value!
    const { _id, originalEntityId, archived } = stored.value ?? {}
    const base = record ? { ...record, archived } : newFilledForm(holder.template, place)
    return withFields({ ...base, ...storedFields(holder), _id, originalEntityId }, fields, ownerId)
  }

  /** The form as the server has it now, and whether that is a later revision: the page then leads there. */
  async function findNewest(): Promise<{ newest?: FilledForm; isReplaced?: boolean }> {
    const known = stored.value
    if (!known?._id) return {}
    const newest = await readLatest('form', known, { wasRead: !isQueuedAnswer(known) })
    const isReplaced = !!newest && newest._id !== known._id
    if (isReplaced) revisions.value = await readRevisions(newest)
    return { newest, isReplaced }
  }

  /** The form as it is sent, with what others have saved since; it shows that too. */
  async function overNewest(changes?: FilledForm): Promise<FilledForm> {
    const holder = form.value!
    const { template, selectedElement } = holder
    const { newest, isReplaced } = await findNewest()
    const known = stored.value
    if (!known || !newest || isSameContent(known, newest)) return { ...getFilledForm(), ...changes }
    if (isReplaced && !(await confirmSavingInRevision(newest)))
      throw new NotSaved('The revision was replaced meanwhile')

    const own = { ...getFilledForm(known), ...changes }
    // Written as the open form writes it, so that only real changes differ.
    const rewritten = (filledForm: FilledForm): FilledForm =>
      withFields(
        { ...filledForm, ...storedFields(decorate(template, { filledForm })) },
        fieldsOf(filledForm, place),
      )
    const merged = await demandMerged(mergeRecord(rewritten(known), own, rewritten(newest)))
    const shown = decorate(template, { filledForm: merged }).selectedElement
    if (selectedElement && shown) renewTree(selectedElement, shown)
    holder.baseElementOverride = merged.baseElementOverride
    holder.context.method = merged.properties?.method
    Object.assign(fields, fieldsOf(merged, place))
    // If the save fails, this is what the form's own changes are told by.
    stored.value = newest
    return merged
  }

  async function send(path: 'form' | 'form/revision', changes?: FilledForm): Promise<FilledForm> {
    const holder = form.value!
    const formId = stored.value?._id
    const data = await overNewest(changes)
    const sent = { ...fields }
    holder.hasUnsavedChanges = false
    // A colleague's new revision needs no other one after it.
    const saved = await (path === 'form' || data._id !== formId
      ? put<FilledForm>('form', { data })
      : entityService.createRevision('form', data))
    const given = {
      uniqueName: saved.uniqueName,
      nextMandatoryDate: sent.nextMandatoryDate ?? saved.nextMandatoryDate,
    }
    // What was typed while the answer was on its way stays, and counts as unsaved.
    if (fields.uniqueName === sent.uniqueName) fields.uniqueName = given.uniqueName
    fields.nextMandatoryDate ??= given.nextMandatoryDate
    storedText.value = JSON.stringify({ ...sent, ...given })
    stored.value = { ...data, ...saved }
    hasFailed.value = false
    isRevisionHandled = true
    proposedDate = undefined
    return stored.value
  }

  const { isLeft, go } = useNavigation()

  /** The row that a link was meant for stays in the address. */
  const openRevision = ({ _id }: FilledForm, params = {}) =>
    go(
      'form-detail',
      { templateId: form.value?.template._id, formId: _id, isRevisionBeingCreated: null, ...params },
      { unasked: true },
    )

  async function createNewRevision(): Promise<FilledForm> {
    const formInputItemFocus = options.rowInHand() ?? null
    const revision = await send('form/revision')
    await openRevision(revision, { isRevisionBeingCreated: 'true', formInputItemFocus, entityId: null })
    return revision
  }

  async function update(changes?: FilledForm): Promise<FilledForm> {
    const before = stored.value
    const saved = await send('form', changes)
    if (before) void preventives.reload()
    if (!isLeft()) options.onSaved(saved)
    return saved
  }

  /** Saves wait for each other: the second must know the id that the first one got. */
  let queue: Promise<unknown> = Promise.resolve()
  const running = ref(0)
  function inTurn(store: () => Promise<FilledForm>): Promise<FilledForm> {
    running.value++
    const turn = queue.then(store)
    queue = turn.catch(() => (hasFailed.value = true)).finally(() => running.value--)
    return turn
  }

  async function demandValidFields(): Promise<void> {
    if (!form.value || !(await options.checkFields())) throw new NotSaved('The form is not complete')
  }

  const save = () =>
    inTurn(async () => {
      await demandValidFields()
      const asks = !isRevisionHandled && !(await findNewest()).isReplaced
      if (asks && (await confirmChangeWithoutRevision()) === 'revise') return createNewRevision()
      isRevisionHandled = true
      return update()
    })

  /** Since the last save. */
  let proposedDate: number | undefined
  const readNextDate = latest((companyId: string, date: number) =>
    entityService.customQuery<Pick<FilledForm, 'nextMandatoryDate'>>(
      'form',
      `next-mandatory-date/${companyId}`,
      date,
    ),
  )

  return reactive({
    fields,
    stored,
    form,
    revisions,
    ownerId,
    preventives,
    preventivesCache,
    isUnsaved,
    isSaving: computed(() => running.value > 0),
    formId: computed(() => stored.value?._id),
    name: computed(() => fields.name),
    uniqueName: computed(() => fields.uniqueName),
    originalEntityId: computed(() => stored.value?.originalEntityId),
    /** The latest revision, where this one was replaced. */
    successor: computed(() => stored.value && successorOf(stored.value, revisions.value ?? [])),
    prepareTemplate,
    getFilledForm,
    save,
    openRevision,

    async revise(): Promise<void> {
      await demandValidFields()
      if ((await findNewest()).isReplaced || (await confirmNewRevision())) await inTurn(createNewRevision)
    },
    async resurrect(): Promise<void> {
      if (!(await findNewest()).isReplaced) await update({ archived: false })
    },
    async listRevisions(): Promise<void> {
      revisions.value = await readRevisions(stored.value!)
    },
    async calculateNextDate(date?: number | null): Promise<void> {
      const companyId = fields.companyRefs[0]?._id
      const answer = companyId && (await readNextDate(companyId, date ?? clock.now()))
      if (!answer) return
      const { nextMandatoryDate } = answer
      fillIn(
        fields,
        { nextMandatoryDate },
        { nextMandatoryDate: proposedDate ?? stored.value?.nextMandatoryDate },
      )
      proposedDate = nextMandatoryDate
    },
    async remove(): Promise<void> {
      const listed = revisions.value?.length
      if (listed && listed !== stored.value?.revisionNumber)
        return myalert('pop-error', t('POPUP.DELETE_RA_REVISION'))
      const result = await entityService.deleteEntity('form', stored.value)
      if (result !== false && result?.removed !== false) await go('forms', {}, { unasked: true })
    },
  })
}

export type FilledFormScreen = ReturnType<typeof useFilledForm>
