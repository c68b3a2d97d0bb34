import { computed, reactive, ref, shallowRef } from 'vue'
import { offline } from '@/core/http/hooks'
import type { FollowUp } from '@/core/records/followUps'
import { uploads } from '@/core/uploads/uploads'
import { isScored, type MethodChoice, uniqueRefs } from '@/features/risk'
import { attachTo } from '@/framework/documents/documents'
import { type EntityDetail, NotSaved } from '@/framework/records/entityDetail'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { isQueuedAnswer } from '@/framework/records/lifeCycle/saving'
import { useStoredPage } from '@/framework/records/useStoredPage'
import {
  attempt,
  confirm,
  entityService,
  type EntityReference,
  inform,
  myalert,
  type RecordScreenProps,
  t,
  useEntityDetail,
  useNavigation,
  useRead,
} from '@/framework/recordScreen'
import { useAttempt } from '@/ui/attempt'
import { ask } from '@/ui/dialogs/dialogs'
import { type Ncr, ncrReference } from '../ncr/ncr'
import ncrSetModule from './module'
import { createNewNonConformity, mostOpenNcrs, type NcrSet, prepareNcrForSaving, startSet } from './ncrSet'
import {
  addEntityHistoryToNcrs,
  deleteWithActions,
  deleteWithoutFindings,
  maySeeFindings,
  readFindings,
  readNcrs,
  readOpenNcrs,
  releaseNcr,
} from './setFindings'
import { getImages } from './setPhotos'

export interface NcrSetProps extends RecordScreenProps {
  nonConformitySet: NcrSet
  nonConformities?: Ncr[]
}

type Next = 'edit' | 'view'

const askAboutFindings = () =>
  ask({
    title: t('ACTIONS.APPROVAL_REQUIRED'),
    message: t('NCR_SET.REMOVE_OR_KEEP_ALERT'),
    buttons: [
      { label: t('ACTIONS.CANCEL'), value: undefined },
      { label: t('NCR_SET.ACTIONS.KEEP_NCRS'), value: 'keep', style: 'primary', destructive: true },
      { label: t('NCR_SET.ACTIONS.REMOVE_NCRS'), value: 'remove', style: 'danger' },
    ],
  })

/** A set's page: its own life cycle, and how findings come into it and leave it. */
export function useNcrSet(props: NcrSetProps, beforeCancel: () => unknown) {
  const { go } = useNavigation()
  const showAsStored = useStoredPage()
  const rows = shallowRef(props.nonConformities ?? [])
  const areSeen = maySeeFindings()
  const canRead = () => areSeen && !offline.isOffline()
  let method: MethodChoice | undefined
  /** How the page goes on after the running save. */
  let next: Next = 'view'
  /** Its creation waits on the device, so the next save creates it again. */
  const isOnlyQueued = (): boolean => !!props.isNew && screen.isQueued
  /** The set, the next finding or one that could not be added is only in this form, so it stays open. */
  const holdsUnsaved = (): boolean => isOnlyQueued() || isFindingBegun() || !!picked.value?.length

  const screen: EntityDetail<NcrSet> = useEntityDetail<NcrSet>({
    module: ncrSetModule,
    record: () => props.nonConformitySet,
    props,
    prepare(set) {
      if (!set._id) startSet(set)
      set.ncrRefs ??= []
      set._offlineEnabled = true
    },
    after: { create: undefined, delete: 'non-conformity-sets' },
    keepsQueuedEntry: true,
    staysInEditMode: () => next === 'edit' || holdsUnsaved(),
    postCancel() {
      // The set has its stored method again.
      method = undefined
      picked.value = []
      startFinding()
    },
    postResurrect: () => attempt(readRows),
    replace: (defaults) => ({
      async performActualSave(isNew) {
        const isCreation = isNew || isOnlyQueued()
        const answer = await defaults.performActualSave(isCreation)
        stayAsStored()
        if (!isCreation || !isQueuedAnswer(answer)) return { ...answer, saved: true }
        method = undefined
        return { ...answer, saved: undefined, riskAssessmentMethod: undefined }
      },
      async cancel() {
        await beforeCancel()
        await defaults.cancel()
      },
      deleteEntity: () => (hasFindings() ? deleteWithFindings() : defaults.deleteEntity()),
    }),
  })
  const set: NcrSet = screen.record
  const { isRunning: inProgress, run } = useAttempt()
  /** As the server or the device has it. */
  let stored = copyOf({ ...set })
  const storedName = ref<string>()

  const newNcr = ref(createNewNonConformity(set))
  const startFinding = (): void => void (newNcr.value = createNewNonConformity(set, method))
  function isFindingBegun(): boolean {
    const ncr = newNcr.value
    const isTyped = !!(ncr.name || ncr.description || ncr.correction) || isScored(ncr.riskScoring)
    return !isListed(ncr) && (isTyped || uploads.hasChosen(ncr))
  }
  const hasFindings = () => (areSeen ? rows.value : (set.ncrRefs ?? [])).length > 0
  const isListed = ({ _id }: Pick<Ncr, '_id'>): boolean => rows.value.some((row) => row._id === _id)

  async function demandValidSet(whileTyping?: boolean): Promise<void> {
    if (!(await screen.checkFields(whileTyping))) throw new NotSaved('The set is incomplete')
  }

  type Findings = NcrSet['ncrRefs']
  /** A failed save leaves the set with the findings that it had. */
  async function storeNow(then: Next, changed: (ncrRefs: Findings) => Findings): Promise<void> {
    const before = set.ncrRefs
    set.ncrRefs = changed(before)
    next = then
    try {
      await screen.save()
      isBehind.value = false
      stored = copyOf({ ...set })
      storedName.value = set.name
    } catch (failure) {
      set.ncrRefs = before
      throw failure
    } finally {
      next = 'view'
    }
  }
  /** On a slow line the user goes on while the set is saved: the next save waits for that one. */
  let lastSave: Promise<unknown> = Promise.resolve()
  function store(then: Next, changed = (ncrRefs: Findings) => ncrRefs): Promise<void> {
    const turn = lastSave.then(() => storeNow(then, changed))
    lastSave = turn.catch(() => {})
    return turn
  }
  async function readRows(): Promise<void> {
    if (areSeen) rows.value = await readFindings(set)
  }
  /** Somebody else may have put findings into the set meanwhile. */
  const showOthersFindings = () => attempt(async () => set.ncrRefs?.every(isListed) || readRows())
  /** A finding is stored, and the set could not be saved with it. */
  const isBehind = ref(false)

  /** The page of a new set stays open for what is entered in it. */
  function stayAsStored(): void {
    if (props.isNew && screen.place === 'page')
      showAsStored('nonConformitySet', { nonConformitySetId: set._id, justSaved: 'true' }, set.name)
  }
  /** A stored set has a page of its own, which opens as this one was left. */
  async function leaveNewPage(): Promise<void> {
    if (!props.isNew || !storedName.value || holdsUnsaved()) return
    const params = { nonConformitySetId: set._id, justSaved: screen.beingEdited ? 'true' : undefined }
    await go('nonConformitySet', params, { replace: true })
  }

  async function pullIn(ncrs: readonly Ncr[], then: Next): Promise<void> {
    const added = ncrs.filter((ncr) => ncr._id && !isListed(ncr))
    await store(then, (ncrRefs) => uniqueRefs(ncrRefs, ncrs.map(ncrReference)))
    rows.value = [...rows.value, ...added]
    await showOthersFindings()
    await Promise.all([
      attempt(async () => attachTo(set, await getImages(added))),
      attempt(() => addEntityHistoryToNcrs(added, set)),
    ])
  }

  const openNcrs = useRead(() => canRead() && set.companyRefs?.[0]?._id, readOpenNcrs)
  const addedAllOpenNcrs = ref(false)

  async function includeAllOpen(): Promise<void> {
    await demandValidSet()
    if (!openNcrs.data) await openNcrs.reload()
    const open = openNcrs.data
    if (!open) return
    const ncrCount = open.length
    const isWanted = await confirm({
      title: t('ACTIONS.APPROVAL_REQUIRED'),
      message: t('NCR.ALERT_ADD_ALL_OPEN_MESSAGE', { ncrCount }),
      confirmLabel: t('ACTIONS.ADD'),
      cancelLabel: t('ACTIONS.CANCEL'),
    })
    if (!isWanted) return
    if (ncrCount > mostOpenNcrs) return inform({ message: t('NCR.EXCEED_MAX_NUMBER_FOR_OPEN', { ncrCount }) })
    await pullIn(open, 'view')
    addedAllOpenNcrs.value = true
    myalert('pop-info', t('NCR.COMPLETED_ADDING_ALL_OPEN'))
    await leaveNewPage()
  }

  async function includeChosen(ids: string[]): Promise<void> {
    await demandValidSet(true)
    const ncrs = await readNcrs(ids)
    await pullIn(ncrs, 'edit')
    const name = ncrs.map((ncr) => ncr.name).join(', ')
    if (name) myalert('pop-success', t('NCR_SET.PULLED_IN', { name }))
  }

  const picked = ref<EntityReference[] | null>()
  async function includeAllPicked(): Promise<void> {
    while (picked.value?.length) {
      const chosen = new Set(picked.value.map(({ _id }) => _id))
      let areIn = false
      await attempt(async () => {
        await includeChosen([...chosen])
        areIn = true
      })
      const others = picked.value.filter(({ _id }) => !chosen.has(_id))
      if (areIn) picked.value = others
      // What has failed is tried again with the next ones, and with the set's own save.
      else if (!others.length) return
    }
  }
  let including: Promise<void> | undefined
  /** More may be picked until the first ones are in: whoever does so stays on this page. */
  const includePicked = () => (including ??= includeAllPicked().finally(() => (including = undefined)))

  const without = (ncr: Ncr) => (ncrRefs: Findings) => ncrRefs?.filter(({ _id }) => _id !== ncr._id)
  const dropRow = (ncr: Ncr): void => void (rows.value = rows.value.filter(({ _id }) => _id !== ncr._id))

  /** An action that was saved after its finding has changed the finding's state. */
  async function refreshRow({ _id }: Ncr): Promise<void> {
    const [stored] = await readNcrs([_id!])
    if (stored) rows.value = rows.value.map((row) => (row._id === _id ? stored : row))
  }

  async function deleteNcr(ncr: Ncr): Promise<void> {
    await demandValidSet()
    if (!(await deleteWithActions(ncr))) return
    dropRow(ncr)
    openNcrs.data = openNcrs.data?.filter(({ _id }) => _id !== ncr._id)
    set.ncrRefs = without(ncr)(set.ncrRefs)
    await store('edit', without(ncr))
  }

  async function detachNcr(ncr: Ncr): Promise<void> {
    await demandValidSet()
    await store('edit', without(ncr))
    await releaseNcr(ncr, set)
    dropRow(ncr)
  }

  async function deleteWithFindings(): Promise<boolean> {
    const choice = await askAboutFindings()
    if (!choice) return false
    const result =
      choice === 'keep'
        ? await deleteWithoutFindings(set)
        : await entityService.deleteEntity(screen.address, set, { confirmation: '' })
    if (choice === 'keep' && result && result.isRequested) {
      set.ncrRefs = []
      rows.value = []
      myalert('pop-info', t('NCR_SET.FINDINGS_TAKEN_OUT'))
    }
    if (!result || !result.removed) return false
    if (choice === 'remove') for (const { _id } of rows.value) uploads.cancelOf(_id!)
    await go('non-conformity-sets', {}, { replace: true })
    return true
  }

  return {
    screen,
    findings: reactive({
      rows,
      areSeen,
      newNcr,
      inProgress,
      isBehind,
      canAddAllOpen: computed(() => !addedAllOpenNcrs.value && openNcrs.data?.length !== 0),
      includeAllOpen: () => run(includeAllOpen),
      picked,
      includePicked: () => run(includePicked),
      deleteNcr: (ncr: Ncr) => run(() => deleteNcr(ncr)),
      detachNcr: (ncr: Ncr) => run(() => detachNcr(ncr)),
      saveAgain: () => run(() => demandValidSet().then(() => store('edit'))),

      chooseMethod(choice: MethodChoice): void {
        method = choice
        set.riskAssessmentMethod = choice.method
      },
      async preSaveNcr(ncr: Ncr): Promise<void> {
        await demandValidSet()
        prepareNcrForSaving(ncr, set)
      },
      /** The set with the finding, as it is saved after it. */
      followUps(ncr: Ncr): FollowUp[] {
        const isCreation = screen.isNew || isOnlyQueued()
        return [
          {
            method: isCreation ? 'POST' : 'PUT',
            root: 'tulan',
            segments: [screen.address],
            data: { ...set, ncrRefs: uniqueRefs(set.ncrRefs, ncrReference(ncr)) },
            ...(!isCreation && { before: stored }),
          },
        ]
      },
      /** The finding is stored whatever becomes of the set, so the next one gets a fresh form. */
      async postSaveNcr(ncr: Ncr): Promise<void> {
        if (!ncr._id) return
        const withFinding = (ncrRefs: Findings) => uniqueRefs(ncrRefs, ncrReference(ncr))
        set.ncrRefs = withFinding(set.ncrRefs)
        if (!isListed(ncr)) rows.value = [...rows.value, ncr]
        try {
          await store(props.isNew || props.justSaved ? 'edit' : 'view', withFinding)
          await showOthersFindings()
        } catch (failure) {
          set.ncrRefs = withFinding(set.ncrRefs)
          isBehind.value = true
          throw failure
        } finally {
          startFinding()
          if (canRead()) void attempt(() => refreshRow(ncr))
        }
      },
    }),
    /** Since it was saved on this page. */
    storedName,
    /** What the page's own Save does. */
    async saveSet(): Promise<void> {
      await includePicked()
      await store(props.isNew ? 'edit' : 'view')
      await showOthersFindings()
      await leaveNewPage()
    },
  }
}

export type SetFindings = ReturnType<typeof useNcrSet>['findings']
