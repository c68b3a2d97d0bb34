import { computed, reactive, ref, shallowRef } from 'vue'
import type { RecordAddress } from '@/catalog'
import type { CompanyRecord } from '@/core/companies/company'
import type { RestResult } from '@/core/http/types'
import { newRecordId } from '@/core/recordId'
import { entityService } from '@/core/records/entityService'
import type { TulanRecord } from '@/core/records/types'
import { tenantWord } from '@/core/tenants/tenantWords'
import { myupload } from '@/core/uploads/myupload'
import { confirm } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { useUnsavedWork } from '../records/lifeCycle/unsavedWork'
import type { ImportFault } from './excelErrors'
import { type ExcelImportField, type SentSettings, sentSettings } from './excelImportField'
import { sendRows, sentRows } from './sentRows'
import { rememberSettings, type StoredSettings, storedSettings } from './storedSettings'
import { type ImportSettings, useSheet } from './useSheet'
import type { CellValue } from './workbook/cells'

/** What a trial run found. */
export interface BulkImport<Row> {
  newEntities?: Row[]
  updatedEntities?: Row[]
  removedEntities?: Row[]
  errors?: ImportFault[]
}

export type ImportStep = 'file' | 'columns' | 'check' | 'done'

/** For an import that the server doesn't offer at `<address>/import`. */
export interface ImportRequests<Result> {
  /** The segments that the file is sent to; `targetId` is the chosen company or the owner. */
  trialPath(targetId: string | undefined): (string | undefined)[]
  /** The form field that carries the file; "file" unless given. */
  fileField?: string
  /** Changes the settings that travel with the file. */
  configuration?(usual: SentSettings<ImportSettings>): object
  /** For a trial run that answers in another form. */
  read?(answer: unknown): Result
  /** `targetId` is the one that the file was checked for. */
  store(result: Result, targetId: string | undefined): Promise<Pick<RestResult<unknown>, 'ok' | 'data'>>
}

export interface ImportOptions<Row extends object, Result extends BulkImport<Row>> {
  /** Its settings are remembered under this, as "MACHINERY"; without it they aren't. */
  kind?: string
  /** Where the server imports such records, as "machinery". */
  address?: RecordAddress
  /** Where its records are kept, if that is elsewhere. */
  storedAt?: RecordAddress
  /** Key of what the import is called. */
  title: string
  /** The columns; they may depend on modules, on settings, and on what arrives later. */
  fields(): readonly ExcelImportField[]
  /** Those that it may be for. Left out where records belong to none. */
  companies?(): readonly CompanyRecord[]
  /** Id of what else the records belong to, such as a subcontractor. */
  owner?(): string | undefined
  /** The page's own settings, reactive; they travel with the import. */
  settings?: Partial<ImportSettings>
  /** What is wrong with a cell that the server may take all the same. */
  faultOf?(field: ExcelImportField, value: CellValue): string | undefined
  /** Travels beside the file. */
  additionalFields?(): object | undefined
  /** Records may also be changed or removed by it. */
  updates?: boolean
  /** What is stored of a trial run, where that is more than its records. */
  stored?(result: Result): object
  /** The new record in a row that is more than that. */
  recordIn?(row: Row): TulanRecord
  /** Overrides how a result is found that was stored although its answer was lost. */
  findStored?(result: Result): Promise<unknown>
  requests?: ImportRequests<Result>

  /** The settings of the last import of this kind; the page takes its own from them. */
  onSettings?(settings: StoredSettings): void
  /** Nothing is stored unless it answers with true. */
  mayStore?(result: Result): boolean | Promise<boolean>
  onStored?(answer: unknown): void
  onNotStored?(): void
}

/**
 * The rows of an import, if the server has them all under the ids that they got with the trial run.
 *
 * @example await sendRows(rows, { ...call, findOutcome: () => findImported('employee', rows) })
 */
export async function findImported(
  address: RecordAddress,
  rows: readonly TulanRecord[] = [],
): Promise<TulanRecord[] | undefined> {
  const ids = rows.flatMap(({ _id }) => _id ?? [])
  if (!ids.length) return undefined
  const wanted = { ids, fields: ['_id'], notPaged: true, includeArchiveds: true }
  const stored = await entityService.queryList(address, wanted, { showError: false })
  return stored.length === rows.length ? stored : undefined
}

/** All that a trial run lists, whatever becomes of it. */
const rowsOf = (result: object): object[] =>
  Object.values(result)
    .flat()
    .filter((row) => row instanceof Object)

/** Where the sheet itself says for which company each row is. */
const companyField = (): ExcelImportField => ({
  fieldName: 'company',
  name: tenantWord('COMPANY'),
  description: 'EXCEL_IMPORT.COMPANY_NAME',
})

/**
 * Creates many records from a spreadsheet: the server reads it in a trial run, and stores what the user agrees to.
 *
 * @example
 * const importing = useImport<Zone>({
 *   kind: 'ZONE',
 *   address: 'zone',
 *   title: 'ZONE.IMPORT.TITLE',
 *   companies: () => companies,
 *   fields: () => [{ fieldName: 'name', name: 'LIST.GENERAL.NAME' }],
 * })
 * const records = [editable<Zone, 'text'>('LIST.GENERAL.NAME', 'name', 'text', { required: true })]
 * // <import-page :importing :records done="ZONE.IMPORTED" />
 */
export function useImport<Row extends object = TulanRecord, Result extends BulkImport<Row> = BulkImport<Row>>(
  options: ImportOptions<Row, Result>,
) {
  const step = ref<ImportStep>('file')
  const companyId = ref<string | null>(null)
  const bulkImport = shallowRef<Result>()
  let checkedFor: string | undefined
  const progress = ref(0)
  const isBusy = ref(false)
  const keepsRemoved = ref(false)
  const isEdited = ref(false)
  /** The user has asked for the found records to be stored. */
  const isWanted = ref(false)

  const { settings: own = {}, kind } = options
  const settings = reactive(
    Object.assign(own, { name: '', dataStartIndex: 2, dataEndIndex: -1, sheets: [0], ...own }),
  ) as ImportSettings

  const remembered = shallowRef<StoredSettings>()
  async function loadSettings(): Promise<void> {
    const stored = kind && (await storedSettings(kind))
    if (!stored || bulkImport.value) return
    remembered.value = stored
    options.onSettings?.(stored)
  }
  void loadSettings()

  const companies = computed(() => options.companies?.() ?? [])
  const targetId = computed(
    () =>
      options.owner?.() ??
      companyId.value ??
      (companies.value.length === 1 ? companies.value[0]!._id : undefined),
  )

  const fields = computed(() => {
    const namesCompany = companies.value.length > 1 && !targetId.value
    const all = [...(namesCompany ? [companyField()] : []), ...options.fields()].filter(
      ({ hidden }) => !hidden,
    )
    // Several modules may ask for the same column.
    return all.filter(({ fieldName }, place) => place === all.findIndex((one) => one.fieldName === fieldName))
  })

  const sheet = useSheet({
    fields: () => fields.value,
    settings,
    remembered: () => remembered.value,
  })

  const isFieldEnabled = (fieldName: string): boolean =>
    fields.value.some((field) => field.fieldName === fieldName && sheet.isOn(field))

  const configuration = () =>
    sentSettings({ ...settings, name: settings.name || t(options.title) }, fields.value, sheet.placeOf)

  const segments = (...rest: string[]) => [...options.address!.split('/'), 'import', ...rest]
  const requests: ImportRequests<Result> = options.requests ?? {
    trialPath: (id) => segments('upload', ...(id ? [id] : [])),
    store: (result) =>
      sendRows(rowsOf(result), {
        method: 'POST',
        root: 'tulan',
        segments: segments('bulk'),
        data: { ...(options.stored?.(result) ?? outcome.value), _class: '.BulkImport' },
        async findOutcome() {
          if (options.findStored) return options.findStored(result)
          const newEntities = await findImported(options.storedAt ?? options.address!, result.newEntities)
          return newEntities && { newEntities }
        },
      }),
  }

  async function alone(action: () => Promise<void>): Promise<void> {
    if (isBusy.value) return
    isBusy.value = true
    await action().finally(() => (isBusy.value = false))
  }

  /** Another trial run makes all records anew, and another file has nothing of what was mended in this one. */
  const givesUp = (what: 'LOST_EDITS' | 'SENT_BEFORE', confirmLabel = 'EXCEL_IMPORT.CHECK_AGAIN') =>
    confirm({
      title: t(`EXCEL_IMPORT.${what}.TITLE`),
      message: t(`EXCEL_IMPORT.${what}.MESSAGE`),
      confirmLabel: t(confirmLabel),
      cancelLabel: t('ACTIONS.CANCEL'),
    })

  /** Another file, or another sheet of it. */
  async function open(file: File, index?: number): Promise<void> {
    const isChanged = isEdited.value || sheet.hasMended()
    if (isChanged && !(await givesUp('LOST_EDITS', 'ACTIONS.CONTINUE'))) return
    await sheet.open(file, index)
    isEdited.value = false
  }

  /** The server's faults, and those that only the client sees. */
  function faultsIn({ errors = [] }: Result): ImportFault[] {
    const named = new Set(errors.map(({ rowIndex, cellIndex }) => `${rowIndex} ${cellIndex}`))
    const own = fields.value.flatMap((field) => {
      const place = options.faultOf && sheet.placeOf(field)
      return place === undefined
        ? []
        : sheet.cellsIn(place).flatMap(({ row, column, value }) => {
            const message = options.faultOf!(field, value)
            return message ? { rowIndex: row + 1, cellIndex: column, message } : []
          })
    })
    const more = own.filter(({ rowIndex, cellIndex }) => !named.has(`${rowIndex} ${cellIndex}`))
    return [...errors, ...more].toSorted((one, other) => (one.rowIndex ?? 0) - (other.rowIndex ?? 0))
  }

  /** The trial run. When it fails without naming faults, all stays as it was. */
  const check = () =>
    alone(async () => {
      const wasSent = rowsOf(bulkImport.value ?? {}).some((row) => sentRows.has(row))
      const isAgreed =
        (!wasSent || (await givesUp('SENT_BEFORE'))) && (!isEdited.value || (await givesUp('LOST_EDITS')))
      // What was changed in them, and what isn't stored yet, is in their list alone.
      if (!isAgreed) return void (step.value = 'check')
      progress.value = 0
      const target = targetId.value
      const answer = await myupload<Result>({
        segments: requests.trialPath(target),
        file: await sheet.corrected(),
        fieldName: requests.fileField ?? 'file',
        data: {
          conf: requests.configuration?.(configuration()) ?? configuration(),
          ...options.additionalFields?.(),
        },
        onProgress: (percent) => (progress.value = percent),
      })
      const result: Result | undefined = answer.data
        ? (requests.read?.(answer.data) ?? (answer.data as Result))
        : undefined
      // A refusal may say what is wrong in the sheet.
      if (!result || !(answer.ok || result.errors?.length)) return
      // A second try to store them finds those that the server has.
      const { address, recordIn = address && ((row: TulanRecord) => row) } = options
      if (recordIn) for (const row of result.newEntities ?? []) recordIn(row)._id ??= newRecordId()
      bulkImport.value = options.faultOf ? { ...result, errors: faultsIn(result) } : result
      checkedFor = target
      isEdited.value = isWanted.value = false
      sheet.acceptMended()
      step.value = 'check'
    })

  /** What becomes of the records that the trial run has found. */
  const outcome = computed(() => {
    const {
      newEntities = [],
      updatedEntities = [],
      removedEntities = [],
    }: BulkImport<Row> = bulkImport.value ?? {}
    const removed = keepsRemoved.value ? [] : removedEntities
    return { newEntities, ...(options.updates && { updatedEntities, removedEntities: removed }) }
  })

  /** Stores what the trial run found. */
  const store = () =>
    alone(async () => {
      const result = bulkImport.value!
      if (options.mayStore && !(await options.mayStore(result))) return
      isWanted.value = true
      const answer = await requests.store(result, checkedFor)
      if (!answer.ok) return options.onNotStored?.()
      step.value = 'done'
      options.onStored?.(answer.data)
      void remember()
    })

  async function remember(): Promise<void> {
    const settings = { ...configuration(), headings: sheet.headings }
    if (kind) remembered.value = await rememberSettings(kind, remembered.value, settings)
  }

  /** Columns and settings stay for the next file. */
  function restart(): void {
    bulkImport.value = undefined
    isEdited.value = isWanted.value = false
    sheet.close()
    step.value = 'file'
  }

  const isUnsaved = () => isWanted.value || isEdited.value || sheet.hasMended()
  useUnsavedWork(() => step.value !== 'done' && isUnsaved(), {
    isSaving: () => isBusy.value,
  })

  return reactive({
    step,
    settings,
    companies,
    /** Null while the sheet names the companies itself. */
    companyId,
    fields,
    sheet,
    isFieldEnabled,
    bulkImport,
    outcome,
    /** Of the running upload, in percent. */
    progress,
    isBusy,
    updates: !!options.updates,
    /** Records that the sheet lacks stay as they are. */
    keepsRemoved,
    /** The found records were changed before they are stored. */
    isEdited,
    title: options.title,
    open,
    check,
    store,
    restart,
  })
}

/** As the page shows it, whatever it creates. */
export type Importing = ReturnType<typeof useImport<object>>
