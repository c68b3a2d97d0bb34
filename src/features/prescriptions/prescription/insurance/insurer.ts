import { entityService } from '@/core/records/entityService'
import { NoRecord } from '@/core/records/requests'
import { labelService } from '@/framework/modules/labels'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { signAndSend } from '../../signing/signAndSend'
import { type InsurerAnswer, medulaService } from './medulaService'
import { type MedulaState, mustBeDeletedThere, type Prescription } from '../prescription'

type Screen = Pick<EntityDetail<Prescription>, 'record' | 'beingEdited'>

/** Takes over what the server has now; of a prescription that is being edited only what the insurer says. */
export async function readPrescriptionAgain({
  record,
  beingEdited,
}: Screen): Promise<MedulaState | undefined> {
  const now = await entityService.findById<Prescription>('prescription', record._id)
  if (!now) throw new NoRecord()
  const { medulaState, medulaPrescriptionId, lastActionDate, medulaTransactions } = now.medulaInfo ?? {}
  const said = { medulaState, medulaPrescriptionId, lastActionDate, medulaTransactions }
  Object.assign(record, beingEdited ? { medulaInfo: { ...record.medulaInfo, ...said } } : now)
  return medulaState
}

/** Nothing when the insurer has done as `wanted`, or what it did instead. */
const outcome =
  (screen: Screen, wanted: MedulaState) =>
  async (answer?: InsurerAnswer | null): Promise<string | undefined> => {
    const state = await readPrescriptionAgain(screen)
    if (state === wanted) return undefined
    return [labelService.label('medulaState', state), answer?.message].filter(Boolean).join(': ')
  }

/** Signs the prescription and sends it to the insurer. True once the insurer has accepted it. */
export const sendToInsurer = async (screen: Screen): Promise<boolean> =>
  !!(await signAndSend({
    label: 'DIRECTIVE.VELSIGN.RSG',
    waiting: 'DIRECTIVE.VELSIGN.IGN',
    send: () => medulaService.sendPrescriptionWithVelSign(screen.record),
    readAgain: outcome(screen, 'SENT_SUCCESSFUL'),
  }))

/** True once the insurer has deleted it. */
export const deleteAtInsurer = async (screen: Screen): Promise<boolean> =>
  !!(await signAndSend({
    label: 'DIRECTIVE.VELSIGN.RSS',
    waiting: 'DIRECTIVE.VELSIGN.DEL',
    send: () => medulaService.deletePrescriptionWithVelSign(screen.record),
    readAgain: outcome(screen, 'DELETED'),
  }))

/** Before the record is deleted: the insurer may keep no prescription that nobody here knows any more. */
export async function isGoneAtInsurer(screen: Screen): Promise<boolean> {
  if (!mustBeDeletedThere(screen.record)) return true
  const agrees = await confirm({
    title: t('HSE_PRESCRIPTION.DELETE_SENT.TITLE'),
    message: t('HSE_PRESCRIPTION.DELETE_SENT.MESSAGE'),
    confirmLabel: t('FORMS.YES'),
    confirmStyle: 'danger',
    cancelLabel: t('FORMS.NO'),
  })
  return agrees && deleteAtInsurer(screen)
}
