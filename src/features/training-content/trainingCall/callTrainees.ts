import { post } from '@/core/records/requests'
import { inform, openDialog } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { countsOf, type TrainingCallPreview } from './trainingCall'
import TrainingCallApprovalModal from './TrainingCallApprovalModal.vue'

interface TrainingCall {
  address: 'custom-training-spec' | 'lms-course'
  /** Of the training or the course. */
  id: string
  /** Everybody to whom it applies, unless the author has chosen some. */
  inviteeIds?: readonly string[]
}

/** Asks employees to take an online training, once the author has seen and approved whom that reaches. */
export async function callTrainees({ address, id, inviteeIds = [] }: TrainingCall): Promise<void> {
  const send = async (step: 'preview' | 'perform') => {
    const options = { data: inviteeIds, cacheable: false }
    return (await post<TrainingCallPreview | null>([`${address}/training-call`, step, id], options)) ?? {}
  }
  const readPreview = () => send('preview')
  const preview = await readPreview()
  if (!(await openDialog<boolean>(TrainingCallApprovalModal, { preview, readPreview }))) return
  const result = await send('perform')
  await inform({ message: t('VIDEORESOURCE.TRAINING_CALL_RESULT_ALERT', countsOf(result)) })
}
