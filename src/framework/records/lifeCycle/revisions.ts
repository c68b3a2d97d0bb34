import { RestFailure } from '@/core/http/myrest'
import { entityService } from '@/core/records/entityService'
import { useNavigation, useState } from '@/framework/router/router'
import { confirm, inform } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { DetailRecord, EntityDetail, EntityDetailOptions, RecordActions } from '../entityDetail'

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

interface Dependencies<Kind> {
  /** False when no redirect is declared for the event. */
  leave(event: 'revision' | 'rollback', record: Kind): Promise<boolean>
  saveWith(fields: Partial<Kind>): Promise<unknown>
  overNewest(send: () => Promise<Kind>): Promise<Kind>
}

/** Records that are not changed once they are in use, but revised. */
export function revisionsOf<Kind extends DetailRecord>(
  screen: EntityDetail<Kind>,
  { questions, latestRevision, postResurrect }: EntityDetailOptions<Kind>,
  { leave, saveWith, overNewest }: Dependencies<Kind>,
): RevisionActions {
  const { address } = screen
  const { go } = useNavigation()
  const texts = { ...defaultQuestions, ...questions }
  const translated = ({ title, message }: (typeof texts)['revision']) => ({
    title: t(title),
    message: t(message),
  })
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
    const { justSaved: _justSaved, ...params } = state.params
    const changed = Object.entries(params).map(([name, value]) => [name, value === from ? to : value])
    await go(
      state.name,
      { ...Object.fromEntries(changed), justSaved: null, beingEdited: beingEdited ? 'true' : null },
      { reload: state.name },
    )
  }

  return {
    mustRevise: () => true,
    async createRevision() {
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
          throw failure
        })
      if (!(await leave('rollback', answer))) await reopen(_id, answer._id, false)
    },
    async confirmAndRollbackToRevision() {
      if (await approved(texts.rollback, 'REVISABLE_ENTITY.ROLLBACK_BUTTON')) await screen.rollbackRevision()
    },
    async gotoLatestRevision() {
      const latest = latestRevision?.() as Kind | undefined
      if (screen.place === 'page') await reopen(screen.record._id, latest?._id, false)
      else if (latest) await leave('rollback', latest)
    },

    async resurrect() {
      await saveWith({ archived: false } as Partial<Kind>)
      await postResurrect?.()
    },
    async revive() {
      if (!screen.isSuperseded) await screen.resurrect()
      else if (await screen.canRollbackToRevision()) await screen.confirmAndRollbackToRevision()
      else await inform(translated(texts.noRollback))
    },
  }
}
