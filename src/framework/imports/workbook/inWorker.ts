import { askWorker } from '@/core/askWorker'
import type { CellChange } from './cells'
import type { Workbook } from './workbook'

export interface WorkbookTask {
  file: Blob
  sheet?: number
  changes?: readonly CellChange[]
}

const run = <Answer>(task: WorkbookTask): Promise<Answer> =>
  askWorker(new Worker(new URL('./workbook.worker.ts', import.meta.url), { type: 'module' }), task)

/** Rejects when the file is no workbook. */
export const readFile = (file: Blob, sheet?: number): Promise<Workbook> => run({ file, sheet })

/** The same file with other values in some of its cells. */
export async function changeFile(file: File, sheet: number, changes: readonly CellChange[]): Promise<File> {
  if (!changes.length) return file
  return new File([await run<Blob>({ file, sheet, changes })], file.name, { type: file.type })
}
