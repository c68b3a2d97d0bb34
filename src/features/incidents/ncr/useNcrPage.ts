/*
 * Connects the full form of a finding to the shared life cycle of `useNcrScreen` and adds what
 * this form does itself. Approval, rejection and completion each take their own way to the server,
 * while other state changes go through the ordinary save. A flag carries an approval over to the
 * save that follows the scoring, and a variable carries the user's answer about open actions from
 * the question to the completion.
 */
import { nextTick, ref } from 'vue'
import type { Company } from '@/core/companies/company'
import { isScored } from '@/features/risk'
import {
  entityService,
  myalert,
  page,
  type RecordScreenProps,
  t,
  useNavigation,
} from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import { type Ncr, type NcrAction, type NcrState, normalizeNcr } from './ncr'
import { askAboutOpenActions, completeNcr } from './ncrCompletion'
import { useNcrScreen } from './useNcrScreen'

export interface NcrPageProps extends RecordScreenProps {
  /** Is edited in place. */
  nonConformity: Ncr
  company?: Company | null
  /** Its corrective actions, which completing it asks about. */
  preventives?: NcrAction[]
  riskScoreMethod?: string
  hideImageUpload?: boolean
  hideFindingDate?: boolean
}

const companyList = ({ companyRef }: Ncr) => ({
  state: 'company.list.ncrs',
  params: { companyId: companyRef?._id },
})

/** The full form's life cycle: saving, approval, rejection, completion and reopening. */
export function useNcrPage(props: NcrPageProps, showScore: () => void) {
  const { go, reload } = useNavigation()
  // True from the moment an approval is held up for lack of a score until the form is saved or
  // cancelled.
  const settingRiskScorePriorToApproval = ref(false)

  // The callbacks below use `screen` before it is assigned in the text, which works because they
  // read it when they run. None of them may be called while `useNcrScreen` is still setting up.
  const screen = useNcrScreen({
    record: () => props.nonConformity,
    props,
    allowEmptyHistoryDescription: true,
    relatedRecords: ['risk', 'preventive', 'incentive', 'meeting', 'workStop'],
    after: {
      create: ({ _id }) => ({
        state: 'nonConformity.main',
        params: { nonConformityId: _id, justSaved: 'true' },
      }),
      cancelNew: companyList,
      delete: 'nonConformities',
    },
    // An approval needs a score, so it is for those who may give one.
    decision: page.user?.hasPermission('NCR_SET_SCORE') ? { approve, reject } : undefined,
    // Makes the save that brings the missing score count as the approval too.
    approves: () => settingRiskScorePriorToApproval.value,
    postSave: forgetApproval,
    postCancel: forgetApproval,
    postReset: () => void (screen.record.creationDate = clock.now()),
    replace: (defaults) => ({
      async save() {
        const saved = await defaults.save()
        // It stays open for what was typed meanwhile.
        if (!screen.beingEdited) await reloadPage()
        return saved
      },
      async cancel() {
        await defaults.cancel()
        await reloadPage()
      },
    }),
  })
  const { record } = screen

  // Runs after a cancel as well, or a later ordinary save would approve the finding unasked.
  function forgetApproval(): void {
    settingRiskScorePriorToApproval.value = false
  }

  async function reloadPage(): Promise<void> {
    // A new finding has no stored page to load again, and a form shown elsewhere must not reload
    // the page around it.
    if (screen.place === 'page' && !props.isNew) await reload()
  }

  /** Shows what the server has made of the finding. */
  async function refresh(): Promise<void> {
    if (screen.place === 'page') return reloadPage()
    const stored = await entityService.findById<Ncr>(screen.address, record._id)
    // Copies into the existing object, because the form and the closures here hold on to it. A
    // field that the answer lacks keeps its old value.
    if (stored) Object.assign(record, normalizeNcr(stored))
  }

  // The state goes into a copy, so `record` isn't given a state that the server may still refuse.
  const store = (state: NcrState): Promise<Ncr> =>
    screen.sendRecord(() => entityService.update<Ncr>(screen.address, { ...record, state }))

  // A scored finding is stored as open at once. An unscored one is opened for editing instead, and
  // the approval is completed by the user's next save.
  async function approve(): Promise<void> {
    if (isScored(record.riskScoring)) return store('Open').then(reloadPage)
    await screen.edit()
    settingRiskScorePriorToApproval.value = true
    myalert('pop-error', t('POPUP.PROVIDE_RISKSCORE'))
    // Waits for the form to be drawn in its editing state before the score is brought into view.
    await nextTick(showScore)
  }

  async function reject(): Promise<void> {
    await screen.changeState('Refused', { save: () => store('Refused') })
    const { state, params } = companyList(record)
    // Not reached when the change of state fails, so the user stays with the finding.
    if (screen.place === 'page') await go(state, params)
  }

  // Set by `preStateChange` and read by `save`, so they have to run in that order. Undefined means
  // that the finding stays open, while an empty array means that it is completed alone.
  let actionsToComplete: NcrAction[] | undefined
  return {
    screen,
    settingRiskScorePriorToApproval,
    refresh,
    /** For the state buttons. The question comes before the state is touched. */
    stateChange: {
      async preStateChange(target: string) {
        if (target !== 'Completed') return true
        actionsToComplete = await askAboutOpenActions(record, props.preventives)
        // An empty array is truthy: answering no to the question still lets the completion go on,
        // with no actions.
        return !!actionsToComplete
      },
      save: (target: string) =>
        target === 'Completed' ? completeNcr(record, actionsToComplete ?? []) : screen.save(),
      // `completeNcr` doesn't update the finding in hand, so its new state has to be fetched.
      onChanged: (target: string) => void (target === 'Completed' && refresh()),
    },
  }
}
