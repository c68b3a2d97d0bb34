import { computed, reactive, shallowRef, watch } from 'vue'
import type { CompanyRecord } from '@/core/companies/company'
import { latest } from '@/core/latest'
import { fillIn } from '@/core/records/fillIn'
import { isSameContent } from '@/core/records/mergeRecord'
import { attempt, entityService, go, myalert, page, t, useNavigation } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { confirmSavingInRevision } from '@/framework/records/lifeCycle/laterRevision'
import { demandMerged } from '@/framework/records/lifeCycle/newest'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { useFilledIn } from '@/framework/records/useFilledIn'
import { clock } from '@/ui/clock'
import type { Moment } from '@/ui/dialogs/pause'
import { usePreventivesOf } from '../../preventive/preventiveService'
import { loadFormTemplate } from '../formTemplates'
import { asTyped, isChanged, takeTyped, type Typed, unsentFileOf } from '../tree/editing'
import { linesOf, type TreeElement } from '../tree/elements'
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
import { saveQueue } from './saveQueue'
import { storedForm } from './storedForm'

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

interface SaveRequest {
  /** What was typed in an open element by then; what is typed since waits for the next one. */
  typed?: Typed
  /** When it may ask, unless somebody has pressed for it. */
  atPause?: Moment
}

/** The life of one open form: its fields and tree, saving in place or as a revision, restoring and deleting. */
export function useFilledForm(options: FilledFormOptions) {
  const { opened, place } = options
  const { loaded } = opened
  const fields = reactive(fieldsOf(loaded, place))
  /** As the server has it; none before the first save. */
  const stored = shallowRef(loaded)
  const server = storedForm(stored)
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

  const isUnsaved = computed(
    () => !isSameContent(fields, storedOwn.value) || !!form.value?.hasUnsavedChanges || !!typedInHand(),
  )
  function hasUnsentFiles(): boolean {
    const root = form.value?.selectedElement
    return !!root && linesOf(root).some(unsentFileOf)
  }
  useUnsavedWork(() => isUnsaved.value || hasUnsentFiles(), { isSaving: () => queue.isBusy() })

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

  /** The form as the server has it now, and whether that is a later revision: the page then leads there. */
  async function findNewest(): Promise<{ newest?: FilledForm; isReplaced?: boolean }> {
    const newest = await server.readNewest()
    const isReplaced = !!newest && newest._id !== stored.value?._id
    if (isReplaced) revisions.value = await readRevisions(newest)
    return { newest, isReplaced }
  }

  /** Shows what others have saved since, below what was changed here. Asks where both can't be put together. */
  async function takeOver(newest: FilledForm, typed: Typed): Promise<void> {
    const holder = form.value!
    const { template, selectedElement } = holder
    const merge = () => server.merge(template, getFilledForm(), newest)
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

  /** The page's own fields go along unless one of them can't be sent, which must not hold up the tree. */
  async function send(
    typed = takeTyped(),
    { asRevision, changes, when }: { asRevision?: boolean; changes?: FilledForm; when?: Moment } = {},
  ): Promise<FilledForm> {
    const holder = form.value!
    const { newest, isReplaced } = await findNewest()
    if (isReplaced && !(await confirmSavingInRevision(newest!, when)))
      throw new NotSaved('The revision was replaced meanwhile')
    if (newest && !isSameContent(stored.value, newest)) await takeOver(newest, typed)

    const sent = options.areFieldsValid() ? { ...fields } : fieldsOf(stored.value, place)
    const data = { ...asTyped(typed, () => getFilledForm(sent)), ...changes }
    // Also where the answer is lost: what is cancelled by then may be stored. Nothing is typed in an archived form.
    holder.hasUnsavedChanges = !changes
    // A colleague's new revision needs no other one after it.
    await server.store(data, typed.keep, asRevision && !isReplaced)
    const { uniqueName, nextMandatoryDate } = stored.value!
    const given = { uniqueName, nextMandatoryDate: sent.nextMandatoryDate ?? nextMandatoryDate }
    // What was typed or cancelled while the answer was on its way stays so.
    holder.hasUnsavedChanges = !isSameContent({ ...data, ...storedFields(holder) }, data)
    if (fields.uniqueName === sent.uniqueName) fields.uniqueName = uniqueName
    fields.nextMandatoryDate ??= given.nextMandatoryDate
    storedOwn.value = copyOf({ ...sent, ...given })
    isRevisionHandled = true
    proposeDate = followDate()
    // The answer that is on its way doesn't know what is stored by now.
    if (fields.userSpecifiedCreationDate !== sent.userSpecifiedCreationDate) calculateNextDate()
    return stored.value!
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

  async function createNewRevision(): Promise<FilledForm> {
    async function sendAll(asRevision?: boolean): Promise<FilledForm> {
      await linkInHand()
      return send(takeTyped(typedInHand()), { asRevision })
    }
    let revision = await sendAll(true)
    let isOpened = false
    try {
      // The page goes on to the revision with all that was typed meanwhile.
      while (isUnsaved.value && options.areFieldsValid()) revision = await sendAll()
      const formInputItemFocus = options.inHand()?.code ?? null
      const shown = { isRevisionBeingCreated: 'true', formInputItemFocus, entityId: null }
      isOpened = !isUnsaved.value && !hasUnsentFiles() && (await openRevision(revision, shown, goOn))
    } finally {
      // Whoever is still typing, or whose last words were refused, goes on here, in the new revision.
      if (!isOpened && !isLeft()) {
        revisions.value = undefined
        options.onSaved(revision)
      }
    }
    return revision
  }

  async function demandValidFields(): Promise<void> {
    await following
    if (!form.value || !(await options.checkFields())) throw new NotSaved('The form is not complete')
  }

  const queue = saveQueue(async (waiting: SaveRequest[]): Promise<FilledForm> => {
    function demandWanted(isWanted: boolean): true {
      if (isWanted && waiting.length) return true
      throw new NotSaved('The form was left or deleted')
    }
    await following
    demandWanted(true)
    const known = stored.value
    if (!known) await demandValidFields()
    // The save before has taken all of it along.
    else if (!isUnsaved.value) return known
    const { atPause } = waiting[0]!
    const when = atPause && (async () => demandWanted(await atPause()))
    const asks = !isRevisionHandled && !(await findNewest()).isReplaced
    const answer = asks && (await confirmChangeWithoutRevision(when))
    // One element is open at a time.
    const typed = waiting.splice(0).findLast((request) => request.typed)?.typed
    if (answer === 'revise') return createNewRevision()
    isRevisionHandled = true
    const saved = await send(typed, { when: atPause })
    if (known) void preventives.reload()
    if (!isLeft()) options.onSaved(saved)
    return saved
  })

  function save(element?: TreeElement, atPause?: Moment): Promise<FilledForm> {
    if (form.value) form.value.hasUnsavedChanges = true
    return queue.add({ typed: element?.editing ? takeTyped(element) : undefined, atPause })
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
      if (!isRevisionHandled) await queue.run(async () => {})
      if (isLeft()) return
      if (!(await findNewest()).isReplaced && !(await confirmNewRevision())) return
      await queue.run(createNewRevision)
    },
    async resurrect(): Promise<void> {
      if (!(await findNewest()).isReplaced) await send(undefined, { changes: { archived: false } })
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
      const isDeleted = entityService
        .deleteEntity('form', stored.value, {
          // What is being sent may make a new revision.
          async beforeSending() {
            await queue.end(isDeleted)
            return screen.formId === formId
          },
        })
        .then((result) => result !== false && result?.removed !== false)
      if (await isDeleted) await goOn('forms', {}, { unasked: true, replace: true })
    },
  })
  return screen
}

export type FilledFormScreen = ReturnType<typeof useFilledForm>
