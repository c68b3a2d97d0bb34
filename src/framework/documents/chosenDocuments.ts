import { onScopeDispose, reactive, shallowReactive } from 'vue'
import { offline } from '@/core/http/hooks'
import { newRecordId } from '@/core/recordId'
import { largestFile } from '@/core/uploads/myupload'
import { type FileToSend, type Upload, uploads } from '@/core/uploads/uploads'
import { clock } from '@/ui/clock'
import { tellLeftOut } from '@/ui/files/acceptedFiles'
import { t } from '@/ui/translate'
import type { DocumentDetails } from './newDocument'

/** A file that the user chose, until the server has it. */
export interface ChosenDocument {
  readonly file: File
  /** Shows a picture that is only on this device. */
  readonly preview?: string
  readonly details: DocumentDetails
  sent?: FileToSend
}

/** None before it is sent, and after that was stopped. */
export const uploadOf = ({ sent }: ChosenDocument): Upload | undefined =>
  sent && uploads.list.find(({ file }) => file === sent)

/** The files that can be uploaded. It says which are too large. */
export function withoutLarge(files: readonly File[]): File[] {
  const isLarge = ({ size }: File) => size > largestFile
  tellLeftOut('pop-error', files.filter(isLarge), t('POPUP.FILE_SIZE_EXCEED'))
  return files.filter((file) => !isLarge(file))
}

export function useChosenDocuments() {
  const chosen = shallowReactive<ChosenDocument[]>([])

  const release = ({ preview }: ChosenDocument) => preview && URL.revokeObjectURL(preview)
  onScopeDispose(() => chosen.forEach(release))

  function forget(document: ChosenDocument): void {
    release(document)
    const index = chosen.indexOf(document)
    if (index >= 0) chosen.splice(index, 1)
  }

  return {
    chosen: chosen as readonly ChosenDocument[],
    add(files: readonly File[]): void {
      const documents = files.map((file) =>
        shallowReactive<ChosenDocument>({
          file,
          preview: file.type.startsWith('image/') ? URL.createObjectURL(file) : undefined,
          // With an id of its own a second try after a lost answer makes no second document.
          details: reactive({ _id: newRecordId(), name: file.name, documentDate: clock.now() }),
        }),
      )
      chosen.push(...documents)
      for (const { file } of documents) offline.sealAhead(file)
    },
    forget,
    /** Also stops its upload. */
    remove(document: ChosenDocument): void {
      const upload = uploadOf(document)
      if (upload) uploads.cancel(upload)
      forget(document)
    },
  }
}
