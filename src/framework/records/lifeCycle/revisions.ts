/*
 * Builds the actions that replace a record by a new revision, roll it back or take it out of the
 * archive. Creating a revision first runs followRevision, which moves the form onto a revision
 * made meanwhile by somebody else or rejects, and then sends its request through overNewest. After
 * creating or rolling back, leave may redirect; only when it resolves to false does the page
 * reopen with the id from the answer. The confirming actions go through screen, so they run
 * whatever it holds under those names.
 */
import { RestFailure } from '@/core/http/myrest'
import { entityService } from '@/core/records/entityService'
import { replaceParams, useNavigation, useState } from '@/framework/router/router'
import { confirm, inform } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import {
  type DetailRecord,
  type EntityDetail,
  type EntityDetailOptions,
  NotSaved,
  type RecordActions,
} from '../entityDetail'
import type { Draft } from './draft'
import { confirmOpeningRevision, confirmSavingInRevision, readLatest } from './laterRevision'
import { demandMerged } from './newest'

const defaultQuestions = {
  revision: {
    title: 'REVISABLE_ENTITY.REVISION_CONFIRMATION_TITLE',
    message: 'REVISABLE_ENTITY.REVISION_CONFIRMATION_MESSAGE',
  },
  rollback: {
    title: 'REVISABLE_ENTITY.ROLLBACK_CONFIRMATION_TITLE',
    message: 'REVISABLE_ENTITY.ROLLBACK_CONFIRMATION_MESSAGE',
  },
  noRollback: {
    title: 'REVISABLE_ENTITY.ROLLBACK_NOT_ALLOWED_TITLE',
    message: 'REVISABLE_ENTITY.ROLLBACK_NOT_ALLOWED_MESSAGE',
  },
}

const state = useState()

/** The page's parameters that name the record, for another revision of it. */
const paramsFor = (from: string | undefined, to: string | undefined) =>
  Object.fromEntries(Object.entries(state.params).flatMap(([name, id]) => (id === from ? [[name, to!]] : [])))

type RevisionActions = Pick<
  RecordActions<DetailRecord>,
  | 'mustRevise'
  | 'createRevision'
  | 'confirmAndCreateRevision'
  | 'canRollbackToRevision'
  | 'rollbackRevision'
  | 'confirmAndRollbackToRevision'
  | 'gotoLatestRevision'
  | 'resurrect'
  | 'revive'
>

interface Dependencies<Kind extends object> {
  draft: Draft<Kind>
  /** Something that is stored beside the record has been changed too. */
  hasChangedPart(): boolean
  /** False when no redirect is declared for the event. */
  leave(event: 'revision' | 'rollback', record: Kind): Promise<boolean>
  saveWith(fields: Partial<Kind>): Promise<unknown>
  overNewest(send: () => Promise<Kind>): Promise<Kind>
}

/** Records that are not changed once they are in use, but revised. */
export function revisionsOf<Kind extends DetailRecord>(
  screen: EntityDetail<Kind>,
  { questions, latestRevision, postResurrect }: EntityDetailOptions<Kind>,
  { draft, hasChangedPart, leave, saveWith, overNewest }: Dependencies<Kind>,
): RevisionActions & { followRevision(): Promise<void> } {
  const { address } = screen
  const { go } = useNavigation()
  // A given question replaces its default as a whole; a missing title or message isn't filled in
  // from the default.
  const texts = { ...defaultQuestions, ...questions }
  const translated = ({ title, message }: (typeof texts)['revision']) => ({
    title: t(title),
    message: t(message),
  })
  // The question is compared by identity at the end: a copy of texts.revision would count as
  // destructive.
  const approved = (question: (typeof texts)['revision'], confirmLabel: string) =>
    confirm({
      ...translated(question),
      confirmLabel: t(confirmLabel),
      confirmStyle: 'success',
      cancelLabel: t('ACTIONS.CANCEL'),
      cancelStyle: 'danger',
      destructive: question !== texts.revision,
    })

  /** Opens the shown page for another revision of its record. */
  async function reopen(from: string | undefined, to: string | undefined, beingEdited: boolean) {
    const shown = { justSaved: null, beingEdited: beingEdited ? 'true' : null }
    // Only parameters equal to the old id change: with { id: 'a', tab: 'x' }, going from 'a' to
    // 'b' gives { id: 'b', tab: 'x' }. The flags come last, to override those of the current
    // address.
    await go(state.name, { ...state.params, ...paramsFor(from, to), ...shown }, { reload: state.name })
  }

  async function open(revision?: Kind): Promise<void> {
    // On a page, a missing revision sets the parameter with the id to undefined; elsewhere nothing
    // happens then.
    if (screen.place === 'page') await reopen(screen.record._id, revision?._id, false)
    else if (revision) await leave('rollback', revision)
  }

  /** Where somebody else has replaced the revision, what was typed goes on in theirs; or else rejects. */
  async function followRevision(): Promise<void> {
    const { _id } = screen.record
    if (screen.isNew || !(await screen.isRevisable())) return
    const latest = await readLatest<Kind>(address, screen.record)
    if (!latest || latest._id === _id) return
    // What is stored beside the record belongs to this revision, and a new state is for what the user has seen.
    const goesAlong = screen.beingEdited && !hasChangedPart()
    // Agreeing here opens the other revision, but the next line still throws, so the caller's
    // action ends.
    if (!goesAlong && (await confirmOpeningRevision(latest))) await open(latest)
    if (!goesAlong || !(await confirmSavingInRevision(latest)))
      throw new NotSaved('The revision was replaced meanwhile')
    // The draft is renewed only once demandMerged has resolved; if that rejects, form and address
    // stay as they were.
    const merged = draft.over(latest)
    if (merged) await demandMerged(merged)
    draft.renew(latest)
    // Uses the id read at the start, since the address still names the old revision.
    if (screen.place === 'page') replaceParams(paramsFor(_id, latest._id))
  }

  return {
    followRevision,

    mustRevise: () => true,
    async createRevision() {
      await followRevision()
      // Read only after followRevision, which may have put another id into the address; reopen
      // replaces just the parameters that equal this one.
      const { _id } = screen.record
      const revision = await overNewest(() => entityService.createRevision(address, screen.record))
      if (!(await leave('revision', revision))) await reopen(_id, revision._id, true)
    },
    async confirmAndCreateRevision() {
      if (await approved(texts.revision, 'ACTIONS.CREATE')) await screen.createRevision()
    },

    canRollbackToRevision: () => true,
    async rollbackRevision() {
      const { _id } = screen.record
      const answer = await entityService
        .rollbackRevision(address, screen.record)
        .catch(async (failure: unknown) => {
          if (failure instanceof RestFailure && failure.isRefusal) await inform(translated(texts.noRollback))
          // Thrown again after a refusal is explained too, so that nothing below runs without an
          // answer.
          throw failure
        })
      if (!(await leave('rollback', answer))) await reopen(_id, answer._id, false)
    },
    async confirmAndRollbackToRevision() {
      if (await approved(texts.rollback, 'REVISABLE_ENTITY.ROLLBACK_BUTTON')) await screen.rollbackRevision()
    },
    async gotoLatestRevision() {
      await open(latestRevision?.() as Kind | undefined)
    },

    async resurrect() {
      await saveWith({ archived: false } as Partial<Kind>)
      await postResurrect?.()
    },
    async revive() {
      // A superseded record is not simply unarchived: it goes through the rollback question, or
      // the user is told that rolling back isn't possible.
      if (!screen.isSuperseded) await screen.resurrect()
      else if (await screen.canRollbackToRevision()) await screen.confirmAndRollbackToRevision()
      else await inform(translated(texts.noRollback))
    },
  }
}
