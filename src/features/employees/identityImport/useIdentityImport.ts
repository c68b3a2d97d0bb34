/*
 * Keeps the state of a two-step import for one company. The upload sends one spreadsheet with its
 * column settings and stores the changes and faults that come back; submitting then posts those
 * same rows and goes home when the server accepts them. One running flag guards both steps, so
 * neither starts while the other is under way.
 */
import { reactive, ref, shallowRef } from 'vue'
import { myrest } from '@/core/http/myrest'
import { myupload } from '@/core/uploads/myupload'
import { go, myalert, t } from '@/framework/anyScreen'
import { type ImportFault, presentedFaults } from '@/framework/imports/excelErrors'
import { confProblem, type ExcelConf, sentConf } from '@/framework/imports/letteredColumns'

export interface IdentityChange {
  oldUniqueId?: string
  newUniqueId?: string
  employeeNameSurname?: string
}

interface Trial {
  objects?: IdentityChange[]
  errors?: ImportFault[]
}

/** Replaces identity numbers of a company's employees: a trial upload lists the changes, `submit` makes them. */
export function useIdentityImport(companyId: string) {
  const excelConf = reactive<ExcelConf>({
    sheets: [0],
    dataStartIndex: 2,
    dataEndIndex: -1,
    fields: [
      { fieldName: 'oldUniqueId', index: 'A', name: 'IDENTITY_IMPORT.OLD' },
      { fieldName: 'newUniqueId', index: 'B', name: 'IDENTITY_IMPORT.NEW' },
    ],
  })
  const confError = ref<string>()
  // Undefined means there is no trial to submit; an empty list means a trial was accepted without
  // naming any change.
  const changes = shallowRef<IdentityChange[]>()
  const excelErrors = shallowRef<ImportFault[]>([])
  const running = ref<'upload' | 'submit'>()

  function checkSettings(): boolean {
    confError.value = confProblem(excelConf)
    return !confError.value
  }

  function cancel(): void {
    changes.value = undefined
    excelErrors.value = []
  }

  async function upload(files: File[]): Promise<void> {
    // The settings are checked last, so a call turned away for its number of files leaves
    // confError as it was.
    if (files.length !== 1 || running.value || !checkSettings()) return
    // Rows of the former file must not pass for those of this one.
    cancel()
    running.value = 'upload'
    const { ok, data } = await myupload<Trial>({
      segments: ['employee', 'tckimlik-import-populate', companyId],
      file: files[0]!,
      fieldName: 'importedRows',
      data: { conf: sentConf(excelConf) },
    })
    running.value = undefined
    // A refusal may bring rows and errors too.
    const { objects, errors } = (data ?? {}) as Trial
    // An accepted trial without objects gives an empty list; a refused one without them gives
    // undefined, which keeps submit from running.
    changes.value = objects ?? (ok ? [] : undefined)
    excelErrors.value = presentedFaults(errors)
  }

  async function submit(): Promise<void> {
    const rows = changes.value
    if (!rows || running.value) return
    running.value = 'submit'
    const { ok } = await myrest({
      method: 'POST',
      root: 'tulan',
      segments: ['employee', 'tckimlik-import-complete', companyId],
      data: rows,
    })
    running.value = undefined
    // Runs after a refusal too, so another attempt needs a new upload; rows still holds the list
    // for the count below.
    cancel()
    if (!ok) return
    myalert('pop-success', t('IDENTITY_IMPORT.CHANGED', { total: rows.length }))
    await go('home')
  }

  return reactive({
    excelConf,
    confError,
    changes,
    excelErrors,
    running,
    checkSettings,
    upload,
    submit,
    cancel,
  })
}
