import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { CompanyRecord } from '@/core/companies/company'
import { latest } from '@/core/latest'
import { fillIn } from '@/core/records/fillIn'
import { isSameContent, mergeRecord } from '@/core/records/mergeRecord'
import { put } from '@/core/records/requests'
import { attempt, entityService, go, myalert, page, t, useNavigation } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
import { copyOf, isLost } from '@/framework/records/lifeCycle/draft'
import { confirmSavingInRevision, readLatest } from '@/framework/records/lifeCycle/laterRevision'
import { demandMerged } from '@/framework/records/lifeCycle/newest'
import { isQueuedAnswer } from '@/framework/records/lifeCycle/saving'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { useFilledIn } from '@/framework/records/useFilledIn'
import { clock } from '@/ui/clock'
import type { Moment } from '@/ui/dialogs/pause'
import { usePreventivesOf } from '../../preventive/preventiveService'
import { loadFormTemplate } from '../formTemplates'
import { asTyped, isChanged, takeTyped, type Typed } from '../tree/editing'
import type { TreeElement } from '../tree/elements'
import type { FilledForm, FormTemplate } from '../tree/form'
import { chosenFieldsOf, decorate, type FormHolder, proposedElement, storedFields } from '../tree/formHolder'
import { renewTree } from '../tree/renewTree'
import { linkRecords } from '../tree/rowActions'
import { selectElement } from '../tree/rowFields'
import {
  fieldsOf,
  type FormFields,
  type FormPlace,
  newFilledForm,
  successorOf,
  withFields,
} from './formRecord'
import { type OpenedForm, readRevisions } from './openForm'
import { confirmChangeWithoutRevision, confirmNewRevision } from './revisionQuestions'
import { hasArrived } from './sentForm'

export interface FilledFormOptions {
  opened: OpenedForm
  place: FormPlace
  /** A loaded form is saved in place without a question. */
  isRevisionHandled?: boolean
  readOnly?: boolean
  /** Takes over what is typed in the page's own fields, and leads to one that may not be sent. */
  checkFields(): Promise<boolean>
  /** Whether they may be sent as they are. */
  areFieldsValid(): boolean
  /** What is open in the tree. */
  inHand(): TreeElement | undefined
  onSaved(saved: FilledForm): void
}

async function readNextDate({
  companyRefs: [company],
  userSpecifiedCreationDate: date,
}: FormFields): Promise<Partial<FormFields> | undefined> {
  if (!company) return undefined
  const { nextMandatoryDate } = await entityService.customQuery<Pick<FilledForm, 'nextMandatoryDate'>>(
    'form',
    `next-mandatory-date/${company._id}`,
    date ?? clock.now(),
  )
  return { nextMandatoryDate }
}

interface Sent {
  /** What was typed in the tree as the save was asked for; what is typed since waits for the next one. */
  typed?: Typed
  changes?: FilledForm
  /** The page's own fields stay as they are stored. */
  isTreeOnly?: boolean
  /** When it may ask, unless somebody has pressed for it. */
  when?: Moment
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
  /** What a new form is made for. */
  const company = shallowRef(place.company)
  const ownerId = computed(() => loaded?.ownerId ?? company.value?.ownerId)
  let isRevisionHandled = !loaded || !!options.isRevisionHandled

  const storedOwn = shallowRef(copyOf(fields))
  const nameAfter = (template?: FormTemplate) => template && `${template.name ?? ''}-`

  /** The part of the template that the form began with, until the user chooses another. */
  let proposed: TreeElement | undefined
  function showTemplate(template: FormTemplate): void {
    fillIn(fields, { name: nameAfter(template) }, { name: nameAfter(form.value?.template) })
    form.value = decorate(template, {
      filledForm: loaded,
      task: place.task,
      company: loaded ? fields.companyRefs[0] : company.value,
      supervisingUserRef: page.user?.createRef(),
      editable: !options.readOnly,
    })
    proposed = form.value.selectedElement
    storedOwn.value = copyOf(fields)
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

  const isEdited = computed(
    () => !isSameContent(fields, storedOwn.value) || !!form.value?.hasUnsavedChanges || !!typedInHand(),
  )
  const isUnsaved = computed(() => isEdited.value || running.value > 0)
  /** All is stored, and the page of the new revision on its way: only what is typed since keeps this one. */
  let isRevisionOpening = false
  useUnsavedWork(() => (isRevisionOpening ? isEdited : isUnsaved).value, {
    isSaving: () => running.value > 0,
  })

  function typedInHand(): TreeElement | undefined {
    const element = options.inHand()
    // One that is being removed has nothing left to store.
    return element && !element.isLeaving && isChanged(element) ? element : undefined
  }

  function getFilledForm(own: FormFields = fields): FilledForm {
    const holder = form.value!
    const base = stored.value ?? newFilledForm(holder.template, { ...place, company: company.value })
    return withFields({ ...base, ...storedFields(holder) }, own, ownerId.value)
  }

  /** What was sent without an answer: the server may have it. `keep` is for what was typed in the tree. */
  let unanswered: { data: FilledForm; keep(): void } | undefined
  /** The form as the server has it now, and whether that is a later revision: the page then leads there. */
  async function findNewest(): Promise<{ newest?: FilledForm; isReplaced?: boolean }> {
    const known = stored.value
    if (isBeingDeleted) throw new NotSaved('The form is being deleted')
    if (!known?._id) return {}
    const newest = await readLatest('form', known, { wasRead: !isQueuedAnswer(known) })
    if (newest && unanswered && hasArrived(known, unanswered.data, newest)) {
      stored.value = { ...known, ...unanswered.data }
      unanswered.keep()
    }
    const isReplaced = !!newest && newest._id !== known._id
    if (isReplaced) revisions.value = await readRevisions(newest)
    return { newest, isReplaced }
  }

  /** Shows what others have saved since, below what was changed here. Asks where both can't be put together. */
  async function takeOver(known: FilledForm, newest: FilledForm, typed: Typed): Promise<void> {
    const holder = form.value!
    const { template, selectedElement } = holder
    // Written as the open form writes it, so that only real changes differ.
    const rewritten = (filledForm: FilledForm): FilledForm =>
      withFields(
        { ...filledForm, ...storedFields(decorate(template, { filledForm })) },
        fieldsOf(filledForm, place),
      )
    const merge = () => mergeRecord(rewritten(known), getFilledForm(), rewritten(newest))
    await demandMerged(asTyped(typed, merge))
    const { record: merged } = merge()
    const shown = decorate(template, { filledForm: merged }).selectedElement
    if (selectedElement && shown) typed.renew(() => renewTree(selectedElement, shown))
    holder.origFilledForm = newest
    holder.baseElementOverride = merged.baseElementOverride
    holder.baseElementOverrideChildren = chosenFieldsOf(merged)
    holder.context.method = merged.properties?.method
    Object.assign(fields, fieldsOf(merged, place))
    // If the save fails, this is what the form's own changes are told by.
    stored.value = newest
  }

  async function send(
    path: 'form' | 'form/revision',
    { typed = takeTyped(), changes, isTreeOnly, when }: Sent = {},
  ): Promise<FilledForm> {
    const holder = form.value!
    const formId = stored.value?._id
    const { newest, isReplaced } = await findNewest()
    const known = stored.value
    if (isReplaced && !(await confirmSavingInRevision(newest!, when)))
      throw new NotSaved('The revision was replaced meanwhile')
    if (known && newest && !isSameContent(known, newest)) await takeOver(known, newest, typed)

    const sent = isTreeOnly ? fieldsOf(stored.value, place) : { ...fields }
    const data = { ...asTyped(typed, () => getFilledForm(sent)), ...changes }
    holder.hasUnsavedChanges = false
    unanswered = { data, keep: typed.keep }
    // A colleague's new revision needs no other one after it.
    const saved = await (
      path === 'form' || data._id !== formId
        ? put<FilledForm>('form', { data })
        : entityService.createRevision('form', data)
    ).catch((failure: unknown) => {
      if (!isLost(failure)) unanswered = undefined
      throw failure
    })
    const given = {
      uniqueName: saved.uniqueName,
      nextMandatoryDate: sent.nextMandatoryDate ?? saved.nextMandatoryDate,
    }
    // What was typed while the answer was on its way stays, and counts as unsaved.
    typed.keep()
    unanswered = undefined
    // What was cancelled meanwhile is stored, until the next save.
    holder.hasUnsavedChanges ||= !isSameContent(storedFields(holder).data, data.data)
    if (fields.uniqueName === sent.uniqueName) fields.uniqueName = given.uniqueName
    fields.nextMandatoryDate ??= given.nextMandatoryDate
    storedOwn.value = copyOf({ ...sent, ...given })
    stored.value = { ...data, ...saved }
    isRevisionHandled = true
    proposeDate = followDate()
    // The answer that is on its way doesn't know what is stored by now.
    if (fields.userSpecifiedCreationDate !== sent.userSpecifiedCreationDate) calculateNextDate()
    return stored.value
  }

  const { isLeft, go: goOn } = useNavigation()

  /** The row that a link was meant for stays in the address. `lead` is for what nobody has pressed for. */
  const openRevision = ({ _id }: FilledForm, params = {}, lead = go) =>
    lead('form-detail', {
      templateId: form.value?.template._id,
      formId: _id,
      isRevisionBeingCreated: null,
      ...params,
    })

  /** A row that is stored with the whole form tells its linked records as by its own save. */
  async function linkInHand(): Promise<void> {
    const element = typedInHand()
    if (element) await linkRecords({ form: form.value!, host: screen }, element)
  }

  async function sendAll(path: 'form' | 'form/revision', isTreeOnly?: boolean): Promise<FilledForm> {
    await linkInHand()
    return send(path, { typed: takeTyped(typedInHand()), isTreeOnly })
  }

  async function createNewRevision(isTreeOnly?: boolean): Promise<FilledForm> {
    let revision = await sendAll('form/revision', isTreeOnly)
    let isOpened = false
    try {
      // The page goes on to the revision with all that was typed meanwhile.
      while (isEdited.value && options.areFieldsValid()) revision = await sendAll('form')
      const formInputItemFocus = options.inHand()?.code ?? null
      const shown = { isRevisionBeingCreated: 'true', formInputItemFocus, entityId: null }
      isRevisionOpening = true
      isOpened = !isEdited.value && (await openRevision(revision, shown, goOn))
    } finally {
      isRevisionOpening = false
      // Whoever is still typing, or whose last words were refused, goes on here, in the new revision.
      if (!isOpened && !isLeft()) {
        revisions.value = undefined
        options.onSaved(revision)
      }
    }
    return revision
  }

  async function update(what?: Sent): Promise<FilledForm> {
    const before = stored.value
    const saved = await send('form', what)
    if (before) void preventives.reload()
    if (!isLeft()) options.onSaved(saved)
    return saved
  }

  /** Saves wait for each other: the second must know the id that the first one got. */
  let queue: Promise<unknown> = Promise.resolve()
  const running = ref(0)
  function inTurn(store: () => Promise<FilledForm>): Promise<FilledForm> {
    running.value++
    const turn = queue.then(() => following).then(store)
    queue = turn
      .catch(() => void (form.value && (form.value.hasUnsavedChanges = true)))
      .finally(() => running.value--)
    return queue.then(() => turn)
  }

  async function demandValidFields(): Promise<void> {
    await following
    if (!form.value || !(await options.checkFields())) throw new NotSaved('The form is not complete')
  }

  /** The question that nobody has pressed for waits until the user pauses. */
  const isResting = ref(false)
  /** The user has agreed to it: what isn't on its way by then is no longer sent. */
  let isBeingDeleted = false
  const resting = (atPause: Moment) => async (): Promise<boolean> => {
    isResting.value = true
    return (await atPause().finally(() => (isResting.value = false))) && !isBeingDeleted
  }

  /** The page's own fields go along unless one of them can't be sent, which must not hold up the tree. */
  function save(element?: TreeElement, atPause?: Moment): Promise<FilledForm> {
    const typed = takeTyped(element)
    const when = atPause && resting(atPause)
    return inTurn(async () => {
      if (!stored.value) await demandValidFields()
      const isTreeOnly = !options.areFieldsValid()
      const asks = !isRevisionHandled && !(await findNewest()).isReplaced
      const answer = asks && (await confirmChangeWithoutRevision(when))
      if (answer === 'revise') return createNewRevision(isTreeOnly)
      if (asks && when && (isLeft() || isBeingDeleted))
        throw new NotSaved('The form was left before the question')
      isRevisionHandled = true
      return update({ typed, isTreeOnly, when })
    })
  }

  /** What is still being read because of a field. Saves wait for it. */
  let following: Promise<unknown> = Promise.resolve()
  function follow(action: () => Promise<unknown>): void {
    following = Promise.all([following, attempt(action)])
  }

  /** From one save to the next. */
  const followDate = () =>
    useFilledIn<FormFields>({
      record: fields,
      // A save that fails may have taken over a colleague's.
      get stored() {
        return fieldsOf(stored.value, place)
      },
      isNew: !stored.value,
      beingEdited: true,
      needs() {},
    })
  let proposeDate = followDate()
  const calculateNextDate = () => follow(() => proposeDate(readNextDate))

  /** The company that a new form is for by now, once the one before was taken out. */
  function otherCompany(): string | undefined {
    const { companyRefs } = fields
    const isOther = !stored.value && companyRefs.every(({ _id }) => _id !== company.value?._id)
    return isOther ? companyRefs[0]?._id : undefined
  }
  watch(otherCompany, (id) => {
    if (!id || place.task) return
    if (fields.nextMandatoryDate) calculateNextDate()
    follow(async () => {
      const found = await entityService.findById<CompanyRecord>('company', id)
      if (!found || otherCompany() !== id) return
      company.value = found
      const holder = form.value
      if (!holder || holder.selectedElement !== proposed) return
      // What was entered stays, and so does its template.
      if (typedInHand() || holder.hasUnsavedChanges) return void (holder.autoSelected = false)
      selectElement(holder, proposedElement(holder.template, holder.templateArranged, found))
      proposed = holder.selectedElement
    })
  })

  const screen = reactive({
    fields,
    stored,
    form,
    revisions,
    ownerId,
    preventives,
    preventivesCache,
    isUnsaved,
    isSaving: computed(() => running.value > 0 && !isResting.value),
    formId: computed(() => stored.value?._id),
    name: computed(() => fields.name),
    uniqueName: computed(() => fields.uniqueName),
    originalEntityId: computed(() => stored.value?.originalEntityId),
    /** The latest revision, where this one was replaced. */
    successor: computed(() => stored.value && successorOf(stored.value, revisions.value ?? [])),
    prepareTemplate,
    /** The form as it is seen. */
    getFilledForm: () => asTyped(takeTyped(typedInHand()), getFilledForm),
    checkFields: options.checkFields,
    save,
    /** Nothing that is seen may be left out. */
    async saveAll(): Promise<FilledForm> {
      await demandValidFields()
      await linkInHand()
      return save(typedInHand())
    },
    openRevision,

    async revise(): Promise<void> {
      await demandValidFields()
      // A save that waits until it may ask asks the same.
      if (!isRevisionHandled) await queue
      if (isLeft()) return
      if (!(await findNewest()).isReplaced && !(await confirmNewRevision())) return
      await inTurn(() => createNewRevision())
    },
    async resurrect(): Promise<void> {
      if (!(await findNewest()).isReplaced) await update({ changes: { archived: false } })
    },
    async listRevisions(): Promise<void> {
      revisions.value = await readRevisions(stored.value!)
    },
    calculateNextDate,
    async remove(): Promise<void> {
      const { formId } = screen
      const listed = revisions.value?.length
      if (listed && listed !== stored.value?.revisionNumber)
        return myalert('pop-error', t('POPUP.DELETE_RA_REVISION'))
      // What is being sent may make a new revision. What still waits to ask about one goes with the form.
      async function beforeSending(): Promise<boolean> {
        isBeingDeleted = true
        await queue
        return screen.formId === formId
      }
      const result = await entityService
        .deleteEntity('form', stored.value, { beforeSending })
        .finally(() => (isBeingDeleted = false))
      isBeingDeleted = result !== false && result?.removed !== false
      if (isBeingDeleted) await goOn('forms', {}, { unasked: true, replace: true })
    },
  })
  return screen
}

export type FilledFormScreen = ReturnType<typeof useFilledForm>
