/*
 * Opens a form whose fields write into one shared reactive choice, and reads that choice again
 * when the user saves. The download runs only from there, with either a preset code or a size in
 * millimetres.
 */
import { reactive } from 'vue'
import { openForm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import type { DownloadQuery } from './queries'
import QrLabelChoice from './QrLabelChoice.vue'
import { defaultLabelPreset, findLabelPreset, type LabelChoice, readLabelChoice } from './qrLabelSheetLayout'

/** Asks which labels are printed on, and hands a valid choice to `download`. */
export async function qrLabelSheetChooser(
  path: string,
  presetCode: string | undefined,
  download: (parameters: DownloadQuery) => Promise<void>,
): Promise<void> {
  const start = findLabelPreset(presetCode || defaultLabelPreset(path))
  // An unknown code leaves no preset selected, but the size still starts at 199.6 × 143.5.
  const { widthMm, heightMm } = start ?? findLabelPreset('TW-2002')!
  const choice = reactive<LabelChoice>({ mode: 'tanex', presetCode: start?.code, widthMm, heightMm })
  await openForm({
    title: t('FORMS.QR_LABEL.CHOOSER_TITLE'),
    body: QrLabelChoice,
    props: { choice },
    isQuestion: true,
    saveLabel: t('ACTIONS.QR_LIST'),
    onSave() {
      const sheet = readLabelChoice(choice)
      // An error has no `parameters`, so this gives false and nothing is requested.
      return 'parameters' in sheet && download(sheet.parameters)
    },
  })
}
