import { nextTick } from 'vue'
import { myrest } from '@/core/http/myrest'
import { segmentsOf } from '@/core/records/requests'
import type { TulanRecord } from '@/core/records/types'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { useNavigation } from '../router/router'
import { type ImportFault, presentedFaults } from './excelErrors'
import type { ExcelImportField, SentSettings } from './excelImportField'
import { type BulkImport, useImport } from './useImport'
import type { ImportSettings } from './useSheet'

export interface ObjectImportOptions<Row extends object> {
  /** Key of what the import is called. */
  title: string
  fields(): readonly ExcelImportField[]
  /** Below `tulan`; "-populate" is added for the trial run and "-complete" for storing. */
  path: string
  /** Follows both addresses: the record whose objects these are. */
  ownerId?: string
  /** The form field that carries the file. */
  fileField: string
  /** The new record in a row that is more than that; it gets an id unless it has one. */
  recordIn?(row: Row): TulanRecord
  /** Looks for what the server has made of the rows, when its answer was lost. Nothing unless it has them all. */
  findStored?(rows: readonly Row[]): Promise<unknown>
  /** Key of what is said once all is stored; it gets their `total`. */
  storedText?: string
  /** The state that opens once all is stored. */
  leadsTo: string
}

/** For requests to a server that answers the trial run with `{ objects, errors }`. */
export const objectTrial = {
  configuration: ({
    name: _name,
    ...settings
  }: SentSettings<ImportSettings>): Omit<SentSettings<ImportSettings>, 'name'> => settings,
  read<Row extends object>(answer: unknown): BulkImport<Row> {
    const { objects, errors } = answer as { objects?: Row[]; errors?: ImportFault[] }
    return { newEntities: objects ?? [], errors: presentedFaults(errors) }
  },
}

/**
 * An import whose trial run answers with `{ objects, errors }`, and that stores those objects as a bare list.
 *
 * @example
 * const importing = useObjectImport({ title, fields, path: 'user/user-import', fileField: 'users', leadsTo: 'home' })
 * // <import-page :importing :records :done="title" />
 */
export function useObjectImport<Row extends object>(options: ObjectImportOptions<Row>) {
  const {
    title,
    fields,
    recordIn,
    path,
    ownerId,
    fileField,
    storedText = 'EXCEL_IMPORT.STORED',
    leadsTo,
  } = options
  const { go } = useNavigation()
  const addressOf = (step: string) => [...segmentsOf(`${path}-${step}`), ...(ownerId ? [ownerId] : [])]
  const importing = useImport<Row>({
    title,
    fields,
    recordIn,
    requests: {
      trialPath: () => addressOf('populate'),
      fileField,
      ...objectTrial,
      store: ({ newEntities: data = [] }) =>
        myrest({
          method: 'POST',
          root: 'tulan',
          segments: addressOf('complete'),
          data,
          findOutcome: async () => options.findStored?.(data),
        }),
    },
    // Some of the objects may be stored by now; only another trial run can tell which.
    onNotStored() {
      importing.bulkImport = undefined
      importing.step = 'columns'
    },
    onStored() {
      const total = importing.bulkImport?.newEntities?.length
      // On the next page: this one tells of it too, for as long as it is shown.
      void nextTick(() => go(leadsTo)).then(() =>
        myalert('pop-success', t(storedText, { count: total, total })),
      )
    },
  })
  return importing
}
